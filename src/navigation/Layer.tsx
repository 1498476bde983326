import { useNavigation } from 'expo-router';
import {
  NavigationProvider,
  NavigationRouteContext,
  useRoute,
  type NavigationProp,
  type ParamListBase,
} from 'expo-router/react-navigation';
import { useEffect, useLayoutEffect, useMemo, useRef, useState, type ReactNode } from 'react';
import { StyleSheet, type StyleProp, type View, type ViewStyle } from 'react-native';

import { createListeners } from '@/lib/listeners';
import { TransitionView } from '@/platform/TransitionView';
import { dismissKeyboardWithin } from '@/platform/typing/keyboard';

type Navigation = NavigationProp<ParamListBase>;
type Listen = (type: string, run: (event: unknown) => void) => () => void;

/** What a layer tells its views: they are in front while the layer is, and the screen around it. */
const createFocus = () => {
  const heard = { focus: createListeners(), blur: createListeners() };
  let isOnTop = true;
  return {
    set: (next: boolean) => void (isOnTop = next),
    tell: () => heard[isOnTop ? 'focus' : 'blur'].tell(),
    within(navigation: Navigation): Navigation {
      const listen = navigation.addListener as Listen;
      const addListener: Listen = (type, run) => {
        if (type !== 'focus' && type !== 'blur') return listen(type, run);
        const endings = [
          heard[type].subscribe(() => navigation.isFocused() && run({ type })),
          listen(type, (event) => isOnTop && run(event)),
        ];
        return () => endings.forEach((end) => end());
      };
      return {
        ...navigation,
        isFocused: () => isOnTop && navigation.isFocused(),
        addListener: addListener as Navigation['addListener'],
      };
    },
  };
};

interface LayerProps {
  isOnTop: boolean;
  /** May say how it comes back into sight. */
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/**
 * One of several views that share a place within a screen. What others cover stays as it is, and to its views it
 * is a screen that another one covers.
 */
export function Layer({ isOnTop, style, children }: LayerProps) {
  const screen = useNavigation<Navigation>();
  const route = useRoute();
  const [focus] = useState(createFocus);
  const navigation = useMemo(() => focus.within(screen), [focus, screen]);
  const view = useRef<View>(null);
  useLayoutEffect(() => {
    focus.set(isOnTop);
    if (!isOnTop) dismissKeyboardWithin(view.current);
  }, [focus, isOnTop]);
  useEffect(() => focus.tell(), [focus, isOnTop]);

  return (
    <TransitionView
      ref={view}
      importantForAccessibility={isOnTop ? 'auto' : 'no-hide-descendants'}
      collapsable={false}
      style={[style, isOnTop ? styles.inSight : styles.covered]}
    >
      {/* Under another route than the one in front nothing is in front. */}
      <NavigationProvider route={isOnTop ? route : COVERED} navigation={navigation}>
        <NavigationRouteContext value={route}>{children}</NavigationRouteContext>
      </NavigationProvider>
    </TransitionView>
  );
}

const COVERED = { key: 'covered', name: 'covered' };

const styles = StyleSheet.create({
  inSight: { opacity: 1 },
  // It keeps its size, and with it the reader's place. Only browsers know the rest; without it, the Tab key would
  // still find the buttons, some of which have a `visibility` of their own.
  covered: {
    opacity: 0,
    pointerEvents: 'none',
    visibility: 'hidden',
    interactivity: 'inert',
  } as ViewStyle,
});
