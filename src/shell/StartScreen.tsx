/*
 * Starts the session by dispatching `bootstrap` when it mounts, and meanwhile shows how the
 * connection is doing. The component keeps no state of its own: the status comes from the store,
 * picks the text, and decides between a spinner and a dot.
 */
import { useEffect } from 'react';
import { ActivityIndicator, Image, StyleSheet, View } from 'react-native';

import { bootstrap } from '@/session/bootstrap';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { Text } from '@/ui/text';
import { useTheme } from '@/ui/theme';

/**
 * Needs an entry for each status the store can hold. Two pairs share their words, so going from
 * `idle` to `connecting`, for example, changes nothing on the screen.
 */
const CONNECTION = {
  idle: 'Подключаемся…',
  connecting: 'Подключаемся…',
  connected: 'Есть связь с сервером',
  disconnected: 'Нет связи — подключаемся…',
  error: 'Нет связи — подключаемся…',
};

/** What a visitor sees until the screens for signing in are there. */
export function StartScreen() {
  const theme = useTheme();
  const dispatch = useAppDispatch();
  const status = useAppSelector((state) => state.connection.status);
  const connected = status === 'connected';

  // `void` drops what dispatch returns, since React would take a returned value for the effect's
  // cleanup function.
  useEffect(() => void dispatch(bootstrap()), [dispatch]);

  return (
    <View style={[styles.screen, { backgroundColor: theme.color.bg }]}>
      <Image source={require('../../assets/splash.png')} style={styles.mark} />
      <Text variant="h" weight="bold" size={32} color="accent">
        Зелори
      </Text>
      <View style={styles.connection} accessibilityLiveRegion="polite">
        {connected ? (
          <View style={[styles.dot, { backgroundColor: theme.color.online }]} />
        ) : (
          <ActivityIndicator size="small" color={theme.color.textMuted} />
        )}
        <Text muted>{CONNECTION[status]}</Text>
      </View>
    </View>
  );
}

/**
 * The row with the status has a fixed height, so nothing shifts when the spinner gives way to the
 * smaller dot. A radius of 4 on a side of 8 makes that dot round.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  mark: { width: 120, height: 120, marginBottom: 8 },
  connection: { flexDirection: 'row', alignItems: 'center', gap: 8, height: 24, marginTop: 16 },
  dot: { width: 8, height: 8, borderRadius: 4 },
});
