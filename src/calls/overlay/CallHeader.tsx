import { useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { Avatar } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import type { CallClock } from './callClock';
import { statusLine } from './callTexts';
import type { CallNames } from './useCallNames';
import { PictureShade } from '../stage/PictureShade';
import type { CallRecord } from '../types';

interface CallHeaderProps {
  call: CallRecord;
  names: CallNames;
  clock: CallClock;
  /** There is a picture below that needs the room. */
  isCompact: boolean;
}

/** With whom, and how the call stands. */
export function CallHeader({ call, names, clock, isCompact }: CallHeaderProps) {
  const { top, left, right } = useSafeAreaInsets();
  const time = useSyncExternalStore(clock.subscribe, clock.get);
  const status = statusLine(call, names.caller, time);
  const place = {
    paddingTop: top + theme.space.xl,
    paddingLeft: left + theme.space.xl,
    paddingRight: right + theme.space.xl,
  };
  // The people of a group have their pictures below it, on a dark ground.
  const isOnPicture = call.chatType !== 'group' || call.phase === 'outgoing';
  if (isCompact) {
    return (
      <View style={[styles.header, place, styles.compact]}>
        {isOnPicture && <PictureShade at="top" height={place.paddingTop + TEXT_HEIGHT} />}
        <Text variant="title" weight="bold" color="onMedia" numberOfLines={1} style={styles.text}>
          {names.title}
        </Text>
        {status !== '' && (
          <Text variant="caption" color="onMedia" numberOfLines={1} style={styles.text}>
            {status}
          </Text>
        )}
      </View>
    );
  }
  return (
    <View style={[styles.header, place]}>
      <Avatar uri={names.avatar} name={names.title} size={112} onAccent />
      <Text variant="h" weight="bold" color="onAccent" numberOfLines={2} style={styles.title}>
        {names.title}
      </Text>
      {status !== '' && (
        <Text color="onAccentMuted" numberOfLines={2} style={styles.text}>
          {status}
        </Text>
      )}
    </View>
  );
}

/** Of the name with the line below it. */
const TEXT_HEIGHT = 40;

const styles = StyleSheet.create({
  header: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    alignItems: 'center',
    // A tap on it brings the call's controls back, as anywhere else.
    pointerEvents: 'none',
  },
  compact: { gap: 2 },
  title: { marginTop: theme.space.lg, marginBottom: theme.space.xs, textAlign: 'center' },
  text: { textAlign: 'center', fontVariant: ['tabular-nums'] },
});
