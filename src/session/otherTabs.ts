import { AppState } from 'react-native';

import { Messenger } from '@/lib/messenger';
import { onStoredByOtherTab } from '@/platform/storage/otherTabs';
import type { AppStore } from '@/store/types';

import { logout } from './logout';
import { isTakenOver } from './token';

/** Ends the session once another tab has ended it, or somebody else has signed in there. */
export const attachOtherTabs = ({ dispatch }: AppStore) => {
  const check = async () => {
    if (await isTakenOver()) await dispatch(logout());
  };
  onStoredByOtherTab(() => void check());
  // A tab that slept has heard of nothing.
  Messenger.on('connect', () => void check());
  AppState.addEventListener('change', (state) => {
    if (state === 'active') void check();
  });
};
