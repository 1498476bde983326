import { useSyncExternalStore } from 'react';

import { createListeners } from '@/lib/listeners';
import { loadFonts } from '@/platform/start/loadFonts';
import { iconFonts } from '@/ui/controls';

let isReady = false;
const { subscribe, tell } = createListeners();

/** Begins before anything is drawn. Without them the app is still of use, so it never fails. */
export const loadIconFonts = async () => {
  await loadFonts(iconFonts).catch(() => {});
  isReady = true;
  tell();
};

/** No screen shows without its icons, unless they can't be had. */
export const useIconsReady = () => useSyncExternalStore(subscribe, () => isReady);
