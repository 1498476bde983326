import { useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { Pressable } from '@/platform/Pressable';
import { whenShown } from '@/platform/whenShown';
import { BAND_BLUR, FrostedButton, FrostedSurface, type IconName } from '@/ui/controls';
import { theme } from '@/ui/theme';

/** The gap over the header, and the height of its buttons. */
const TOP = 4;
const HEIGHT = 44;
const GAP = theme.space.xs;
/** What answers a finger there. Further to the left it would cover the edge of what stands before it. */
const AROUND_BUTTON = { top: 10, right: 10, bottom: 10, left: GAP };

/** How far down the header reaches in its screen, and what takes its height: large text makes it higher. */
export const useHeaderBottom = () => {
  const { top } = useSafeAreaInsets();
  const [height, setHeight] = useState(HEIGHT);
  return [top + TOP + height, setHeight] as const;
};

export interface HeaderAction {
  name: IconName;
  label: string;
  onPress: () => void;
}

interface HeaderFrameProps {
  embedded: boolean;
  onBack?: () => void;
  /** Opens what there is to know about the chat. */
  onOpenInfo?: () => void;
  /** Of the title, when its texts don't say what a press does. */
  infoLabel?: string;
  /** Beside the title. */
  buttons?: HeaderAction[];
  /** Without the gap over it. A browser doesn't tell when that changes, as it does under a minimised call. */
  onHeight: (height: number) => void;
  /** Whose chat it is. */
  children: ReactNode;
}

/** Floats above the messages. */
export function HeaderFrame({ embedded, onBack, onOpenInfo, ...props }: HeaderFrameProps) {
  const { top, left, right } = useSafeAreaInsets();
  const heading = (
    <FrostedSurface style={styles.pill} contentStyle={styles.heading}>
      {props.children}
    </FrostedSurface>
  );
  return (
    <FrostedSurface
      intensity={BAND_BLUR}
      fade="bottom"
      style={styles.header}
      contentStyle={styles.band}
    >
      <View
        pointerEvents="box-none"
        onLayout={whenShown(({ height }) => props.onHeight(height))}
        style={[styles.row, { marginTop: top + TOP, marginLeft: left, marginRight: right }]}
      >
        {onBack && (
          <FrostedButton
            name={embedded ? 'arrow-left' : 'chevron-left'}
            iconSize={28}
            accessibilityLabel="Назад"
            onPress={onBack}
          />
        )}
        {onOpenInfo ? (
          <Pressable
            role="button"
            accessibilityLabel={props.infoLabel}
            onPress={onOpenInfo}
            style={({ pressed }) => [styles.title, pressed && styles.pressed]}
          >
            {heading}
          </Pressable>
        ) : (
          // A button in it would count as disabled together with a disabled one around it.
          <View style={styles.title}>{heading}</View>
        )}
        {props.buttons?.map(({ name, label, onPress }) => (
          <FrostedButton
            key={name}
            name={name}
            accessibilityLabel={label}
            onPress={onPress}
            hitSlop={AROUND_BUTTON}
          />
        ))}
      </View>
    </FrostedSurface>
  );
}

const styles = StyleSheet.create({
  header: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    pointerEvents: 'box-none',
    // The room around the buttons that answers a finger would make the page wider than the window.
    overflow: 'hidden',
  },
  band: { paddingBottom: 4, pointerEvents: 'box-none' },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: GAP,
    paddingHorizontal: theme.space.sm,
  },
  title: { flex: 1 },
  pressed: { opacity: 0.6 },
  pill: { borderRadius: HEIGHT / 2 },
  // The picture lies in the round end, as far from each side.
  heading: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: HEIGHT,
    paddingVertical: 3,
    paddingStart: 4,
    paddingEnd: theme.space.sm,
  },
});
