import { useEffect, useState, type ComponentType } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { lazyModule, whenIdle } from '@/ui/lazyModule';
import { useTheme } from '@/ui/theme';

import type * as allScreens from './screens';

type Screens = typeof allScreens;

/** What comes sooner needs no sign that it is on its way. */
const PATIENCE_MS = 400;

const screens = lazyModule<Screens>(() => import('./screens'));

/** Once the first screen stands: whatever the user opens then is there at once. */
export const loadScreens = () => {
  whenIdle(async () => {
    await screens.load();
    // On the phone its modules run when somebody asks for it: better now than under the finger.
    void screens.get()?.ConversationView;
  });
};

/** A view of `screens.ts`, which isn't part of what the app has to read before it can show the first screen. */
export const lazyScreen = <Name extends keyof Screens>(name: Name) => {
  function LazyScreen(props: object) {
    // Before the first look, or the phone would show an empty screen for a moment.
    if (!screens.get()) void screens.load();
    const Screen = screens.useExport(name) as ComponentType<object> | undefined;
    return Screen ? <Screen {...props} /> : <Awaited />;
  }
  return LazyScreen as unknown as Screens[Name];
};

/** The same for what lies above the screens, and has nothing to show until something happens there. */
export const lazyOverlay = screens.view;

function Awaited() {
  const { color } = useTheme();
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <View style={[styles.screen, { backgroundColor: color.bg }]}>
      {isLate && <ActivityIndicator color={color.accent} />}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center' },
});
