/** Ways to the signed-in screens from elsewhere, and out of a group of screens. */
import { router } from 'expo-router';

import { areTabsThere, whenTabsAreThere } from './paneSelection';
import type { Address } from './types';

export const TABS = '/(app)/(tabs)';

/** The router has to finish the step before: a stack that isn't there yet takes no screen. */
const afterStep = () => new Promise<void>((go) => setTimeout(go));

export const pushNext = (route: Address) => void afterStep().then(() => router.push(route));

/** Opens a screen from which back leads to the chats, or to what was open before a link came. */
export const openAboveTabs = (route: Address) => {
  // A link's notice lies above what was open.
  if (areTabsThere() || router.canDismiss()) router.dismissAll();
  if (!areTabsThere()) router.replace(TABS);
  whenTabsAreThere(() => pushNext(route));
};

/** Goes back to the first screen. What is only replaced, a browser's back button would lead to again. */
export const closeAll = async () => {
  // At most a link's notice, the screens above the tabs, and a tab that isn't the first.
  for (let layers = 3; layers && router.canGoBack(); layers--) {
    if (router.canDismiss()) router.dismissAll();
    else router.back();
    await afterStep();
  }
};
