import { StyleSheet } from 'react-native';
import Animated, { useAnimatedStyle, type SharedValue } from 'react-native-reanimated';

import { Pressable } from '@/platform/Pressable';
import { Icon, type IconName } from '@/ui/controls';
import { Text, useTypeScale } from '@/ui/text';
import { theme, useTheme, type ThemeColorName } from '@/ui/theme';

import { rowActionsPanelShift } from './rowActionsPanelShift';

const BUTTON_WIDTH = 76;

export interface ChatActions {
  muted: boolean;
  pinned: boolean;
  onTogglePin: () => void;
  onToggleMute: () => void;
  /** Absent for chats that can't be deleted. */
  onDelete?: () => void;
}

export const rowActionsWidth = (canDelete: boolean) => BUTTON_WIDTH * (canDelete ? 3 : 2);

interface RowActionsPanelProps extends ChatActions {
  /** Where the row stands, below zero to the left. */
  offset: SharedValue<number>;
  close: () => void;
}

export function RowActionsPanel(props: RowActionsPanelProps) {
  const { muted, pinned, onTogglePin, onToggleMute, onDelete, offset, close } = props;
  const width = rowActionsWidth(!!onDelete);
  const shift = useAnimatedStyle(() => ({
    transform: [{ translateX: rowActionsPanelShift(offset.get(), width) }],
  }));

  const pin = () => {
    onTogglePin();
    close();
  };
  const mute = () => {
    onToggleMute();
    close();
  };
  const remove = () => {
    close();
    onDelete?.();
  };
  return (
    <Animated.View style={[styles.panel, shift]}>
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
    </Animated.View>
  );
}

interface ActionProps {
  icon: IconName;
  label: string;
  color: ThemeColorName;
  onPress: () => void;
}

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

const styles = StyleSheet.create({
  panel: { position: 'absolute', top: 0, bottom: 0, right: 0, flexDirection: 'row' },
  action: {
    width: BUTTON_WIDTH,
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.space.xs,
  },
});
