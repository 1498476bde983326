/*
 * Draws the buttons that a swiped row uncovers: pin, mute and, where the chat allows it, delete.
 * The panel takes the same offset as the row, so the two move together. Each button calls its
 * handler and also closes the row.
 */
import { StyleSheet } from 'react-native';

import type { RowOffset } from '@/platform/lists/rowTouch';
import { SlidingView } from '@/platform/lists/SlidingView';
import { Pressable } from '@/platform/Pressable';
import { Icon, type IconName } from '@/ui/controls';
import { Text, useTypeScale } from '@/ui/text';
import { theme, useTheme, type ThemeColorName } from '@/ui/theme';

const BUTTON_WIDTH = 76;

export interface ChatActions {
  /**
   * This and `pinned` tell the present state; the buttons offer the opposite.
   */
  muted: boolean;
  pinned: boolean;
  onTogglePin: () => void;
  onToggleMute: () => void;
  /** Absent for chats that can't be deleted. */
  onDelete?: () => void;
}

/**
 * 228 with the delete button and 152 without it. The row uses this as the furthest it can be
 * dragged, so it must agree with the buttons that are drawn.
 */
export const rowActionsWidth = (canDelete: boolean) => BUTTON_WIDTH * (canDelete ? 3 : 2);

interface RowActionsPanelProps extends ChatActions {
  /** Where the row stands, below zero to the left. */
  offset: RowOffset;
  close: () => void;
}

export function RowActionsPanel(props: RowActionsPanelProps) {
  const { muted, pinned, onTogglePin, onToggleMute, onDelete, offset, close } = props;
  const width = rowActionsWidth(!!onDelete);

  const pin = () => {
    onTogglePin();
    close();
  };
  const mute = () => {
    onToggleMute();
    close();
  };
  // Here the row is sent back first, so it is already closing when `onDelete` runs.
  const remove = () => {
    close();
    onDelete?.();
  };
  // The panel rests just beyond the right edge. With three buttons, an offset of -228 brings it
  // wholly into view.
  return (
    <SlidingView offset={offset} style={[styles.panel, { width, right: -width }]}>
      <Action
        icon="bookmark"
        label={pinned ? 'Открепить' : 'Закрепить'}
        color="accent"
        onPress={pin}
      />
      <Action
        icon={muted ? 'bell' : 'bell-off'}
        label={muted ? 'Звук' : 'Без звука'}
        color="accentBlueFill"
        onPress={mute}
      />
      {onDelete && <Action icon="trash" label="Удалить" color="danger" onPress={remove} />}
    </SlidingView>
  );
}

interface ActionProps {
  icon: IconName;
  label: string;
  color: ThemeColorName;
  onPress: () => void;
}

/**
 * The caption takes the smaller of the two sizes: a scale that asks for 16 where the theme has 12
 * gets 12, while a smaller scale still counts.
 */
function Action({ icon, label, color, onPress }: ActionProps) {
  const { color: colors } = useTheme();
  // The buttons don't grow with the text size, so neither do their captions.
  const fontSize = Math.min(useTypeScale().caption, theme.font.size.caption);
  return (
    <Pressable
      role="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={[styles.action, { backgroundColor: colors[color] }]}
    >
      <Icon name={icon} size={22} color="onAccent" />
      <Text color="onAccent" numberOfLines={1} allowFontScaling={false} style={{ fontSize }}>
        {label}
      </Text>
    </Pressable>
  );
}

/**
 * Made once from the fixed sizes of `theme`. Colours are missing here because `Action` takes them
 * from `useTheme` when it renders.
 */
const styles = StyleSheet.create({
  // It comes in with the row's edge.
  panel: { position: 'absolute', top: 0, bottom: 0, flexDirection: 'row' },
  action: {
    width: BUTTON_WIDTH,
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.space.xs,
  },
});
