/**
 * Where the user is. What navigates, closes, joins or selects something after a wait asks for it:
 *
 *   const isStillHere = markPlace();
 *   const found = await dispatch(resolveHandle(handle));
 *   if (found && isStillHere()) router.push(…);
 */
import { useNavigationContainerRef } from 'expo-router';
import { useLayoutEffect } from 'react';

import { shownInPane } from './paneSelection';

interface Screens {
  index?: number;
  routes: readonly { key?: string; name: string; state?: Screens }[];
}

let screensNow: () => Screens | undefined = () => undefined;

/** For the root of the app, above all screens. */
export const useKnownPlace = () => {
  const navigation = useNavigationContainerRef();
  useLayoutEffect(() => {
    screensNow = () => navigation.current?.getRootState();
  }, [navigation]);
};

/** The screen on top. Where that is the tabs, what the pane beside them shows, if anything. */
const placeNow = () => {
  let key: string | undefined;
  for (let screens = screensNow(); screens;) {
    const { routes, index = routes.length - 1 }: Screens = screens;
    const pane = routes[index].name === '(tabs)' && shownInPane();
    if (pane) return pane;
    ({ key, state: screens } = routes[index]);
  }
  return key;
};

export const markPlace = () => {
  const place = placeNow();
  return () => placeNow() === place;
};
