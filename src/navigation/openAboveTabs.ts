import { router } from 'expo-router';

import { whenTabsAreThere } from './paneSelection';
import type { Address } from './types';

export const TABS = '/(app)/(tabs)';

/** Pushes only after the router has finished the step before: a stack that isn't there yet takes no screen. */
export const pushNext = (route: Address) => void setTimeout(() => router.push(route));

/** Enters the app at a screen from which back leads to the chats. */
export const openAboveTabs = (route: Address) => {
  router.replace(TABS);
  whenTabsAreThere(() => pushNext(route));
};
