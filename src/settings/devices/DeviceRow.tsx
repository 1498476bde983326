/*
 * Shows one signed-in device as an icon, a title and a caption, with a button to end its session.
 * The texts come from `titleOf` and `captionOf`, plain functions of the session that work without
 * rendering. The row asks nothing and sends nothing itself: a press goes to `onEnd`, and the
 * parent decides what follows.
 */
import { StyleSheet, View } from 'react-native';

import { IconTile } from '@/ui/cards';
import { IconButton, type IconName } from '@/ui/controls';
import { formatLastSeen } from '@/ui/format/time';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import type { DeviceSession } from './requests';

interface Platform {
  label: string;
  icon: IconName;
}

const PLATFORMS = new Map<string, Platform>([
  ['ios', { label: 'iPhone', icon: 'smartphone' }],
  ['android', { label: 'Android', icon: 'smartphone' }],
  ['web', { label: 'Браузер', icon: 'monitor' }],
]);

/**
 * Platforms outside the map, the empty string among them, get the general label and icon.
 */
const platformOf = ({ platform }: DeviceSession): Platform =>
  PLATFORMS.get(platform) ?? { label: 'Устройство', icon: 'help-circle' };

/**
 * Drops empty parts before joining: 'iPhone' and '' give 'iPhone', with no dangling dot.
 */
const joined = (...parts: string[]) => parts.filter(Boolean).join(' · ');

export const titleOf = (session: DeviceSession) =>
  joined(platformOf(session).label, session.version) +
  (session.current ? '  (это устройство)' : '');

/**
 * `lastSeen` is in milliseconds and the formatter takes whole seconds, so 1999 becomes 1. The
 * current device skips the time altogether.
 */
export const captionOf = ({ current, lastSeen, ip }: DeviceSession) =>
  joined(current ? 'активно сейчас' : formatLastSeen(Math.floor(lastSeen / 1000)), ip);

interface DeviceRowProps {
  session: DeviceSession;
  divided: boolean;
  disabled: boolean;
  onEnd: () => void;
}

/**
 * The current device gets no end button, so this row can't be used to sign out the device in hand.
 */
export function DeviceRow({ session, divided, disabled, onEnd }: DeviceRowProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.row}>
      <IconTile icon={platformOf(session).icon} />
      <View style={[styles.content, divided && styles.divided]}>
        <View style={styles.texts}>
          <Text>{titleOf(session)}</Text>
          <Text variant="caption" muted>
            {captionOf(session)}
          </Text>
        </View>
        {!session.current && (
          <IconButton
            name="x-circle"
            color="danger"
            accessibilityLabel="Завершить сеанс"
            disabled={disabled}
            onPress={onEnd}
          />
        )}
      </View>
    </View>
  );
}

const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: space.md, paddingStart: space.lg },
    content: {
      flex: 1,
      minHeight: 64,
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.md,
      paddingVertical: space.md,
      paddingEnd: space.md,
    },
    divided: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: color.border },
    texts: { flex: 1, gap: 2 },
  });
