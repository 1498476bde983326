import { useSyncExternalStore, type ComponentType } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { createListeners } from '@/lib/listeners';
import { warnBg } from '@/lib/warnBg';
import { hasAllCode, reloadIfReplaced, untilOnline } from '@/platform/start/pageBuild';
import { whenIdle } from '@/platform/whenIdle';
import { useTheme } from '@/ui/theme';
import { useHasPassed } from '@/ui/useHasPassed';

import type * as allScreens from './screens';

type Screens = typeof allScreens;

const FIRST_WAIT_MS = 500;
const LONGEST_WAIT_MS = 8000;
/** What comes sooner needs no sign that it is on its way. */
const PATIENCE_MS = 400;

let screens: Screens | undefined;
let isLoading = false;
const { subscribe, tell } = createListeners();

const loaded = (module: Screens) => {
  screens = module;
  tell();
};

/**
 * Tries until it has them: the line may be cut. Nothing else should be loaded in this way: what two such
 * scripts share comes with the first screen.
 */
const load = async () => {
  if (screens || isLoading) return;
  isLoading = true;
  for (let wait = FIRST_WAIT_MS; ; wait = Math.min(wait * 2, LONGEST_WAIT_MS)) {
    try {
      const module: Promise<Screens> & { _result?: unknown } = import('./screens');
      // The phone has all code at hand, and the bundler's runtime says so without a wait.
      const atOnce = module._result as Screens | Promise<Screens> | undefined;
      return loaded(atOnce && !('then' in atOnce) ? atOnce : await module);
    } catch (error) {
      warnBg('lazyScreen', error);
      await reloadIfReplaced();
      await untilOnline(wait);
    }
  }
};

/** Once the first screen stands: whatever the user opens then is there at once. */
export const loadScreens = () => {
  whenIdle(async () => {
    await load();
    // On the phone its modules run when somebody asks for it: better now than under the finger.
    void screens?.ConversationView;
  });
};

/** For what isn't a view. The phone runs it at once; a page has nothing to load for it before its first screen. */
export const onceLoaded = (run: (screens: Screens) => void) => {
  if (hasAllCode) void load();
  if (screens) return run(screens);
  const stop = subscribe(() => {
    stop();
    if (screens) run(screens);
  });
};

/** A view of `screens.ts`, which isn't part of what the app has to read before it can show the first screen. */
export const lazyScreen = <Name extends keyof Screens>(name: Name) => {
  function LazyScreen(props: object) {
    // Before the first look, or the phone would show an empty screen for a moment.
    if (!screens) void load();
    const loaded = useSyncExternalStore(subscribe, () => screens?.[name]);
    const Screen = loaded as ComponentType<object> | undefined;
    return Screen ? <Screen {...props} /> : <Awaited />;
  }
  return LazyScreen as unknown as Screens[Name];
};

/**
 * The same for what lies above the screens, and has nothing to show until something happens there. What is drawn only
 * when somebody asks for it names what to show until then.
 */
export const lazyOverlay = <Name extends keyof Screens>(name: Name, meanwhile?: Screens[Name]) => {
  const Meanwhile = meanwhile as ComponentType<object> | undefined;
  function LazyOverlay(props: object) {
    if (Meanwhile && !screens) void load();
    const loaded = useSyncExternalStore(subscribe, () => screens?.[name]);
    const Overlay = (loaded as ComponentType<object> | undefined) ?? Meanwhile;
    return Overlay && <Overlay {...props} />;
  }
  return LazyOverlay as unknown as Screens[Name];
};

function Awaited() {
  const { color } = useTheme();
  const isLate = useHasPassed(PATIENCE_MS);
  return (
    <View style={[styles.screen, { backgroundColor: color.bg }]}>
      {isLate && <ActivityIndicator color={color.accent} />}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center' },
});
