/*
 * Draws a round button with its caption below, coloured by its tone. While the owner says that it
 * is busy, it takes no further presses and hands its icon over to BusyIcon. That one keeps the
 * same icon at first and turns into a spinner only when the wait gets long. The busy state belongs
 * to the owner, who has to end it as well.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { Icon, type IconName } from '@/ui/controls';
import { Text } from '@/ui/text';
import { useTheme } from '@/ui/theme';
import { useHasPassed } from '@/ui/useHasPassed';

interface CallButtonProps {
  icon: IconName;
  label: string;
  tone: 'accept' | 'reject' | 'neutral';
  /** Pressed, and it takes a while. */
  busy?: boolean;
  onPress: () => void;
}

const ICON_SIZE = 28;
const PATIENCE_MS = 300;

/**
 * Names of theme colours, looked up at each render, so that they follow the theme. A new tone
 * needs an entry here.
 */
const GROUNDS = { accept: 'callAccept', reject: 'danger', neutral: 'onMediaTrack' } as const;

export function CallButton({ icon, label, tone, busy = false, onPress }: CallButtonProps) {
  const { color } = useTheme();
  return (
    <Pressable
      role="button"
      accessibilityLabel={label}
      aria-busy={busy}
      disabled={busy}
      onPress={onPress}
      style={styles.button}
    >
      {({ pressed }) => (
        <>
          <View
            style={[
              styles.circle,
              { backgroundColor: color[GROUNDS[tone]] },
              pressed && styles.pressed,
            ]}
          >
            {busy ? (
              <BusyIcon name={icon} />
            ) : (
              <Icon name={icon} size={ICON_SIZE} color="onAccent" />
            )}
          </View>
          <Text variant="caption" color="onAccent" numberOfLines={1}>
            {label}
          </Text>
        </>
      )}
    </Pressable>
  );
}

/** Mostly it is over at once, and a spinner would only flash. */
function BusyIcon({ name }: { name: IconName }) {
  const { color } = useTheme();
  // BusyIcon is mounted only while the button is busy, so each wait is timed afresh and nothing
  // carries over from the last one.
  const isLate = useHasPassed(PATIENCE_MS);
  if (isLate) return <ActivityIndicator color={color.onAccent} />;
  return <Icon name={name} size={ICON_SIZE} color="onAccent" />;
}

const styles = StyleSheet.create({
  button: { alignItems: 'center', gap: 8 },
  circle: {
    width: 68,
    height: 68,
    borderRadius: 34,
    alignItems: 'center',
    justifyContent: 'center',
  },
  pressed: { opacity: 0.7 },
});
