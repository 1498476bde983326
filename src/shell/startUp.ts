/*
 * Connects the store to what works beside the screens: logging, the socket, the cache, other tabs
 * and notifications. The calls follow one another without waiting, and no way to undo them is
 * kept, so a second run would start from nothing that tells it of the first.
 */
import { attachMissingNames } from '@/chats/missingNames';
import { attachUnmuted } from '@/chats/unread/unmuted';
import { initClientLog } from '@/lib/clientLog';
import { setupNotificationCleanup } from '@/notifications/cleanup';
import { setupForegroundPresentation } from '@/notifications/presentation';
import { attachOtherTabs } from '@/session/otherTabs';
import type { AppStore } from '@/store/types';
import { attachForegroundResync } from '@/sync/foregroundResync';
import { attachPersistCache } from '@/sync/persistCache';
import { attachSocketBridge } from '@/sync/socketBridge';
import { attachUntouched } from '@/sync/untouched';

import { installErrorGuard } from './errorGuard';

/** Ties everything that lives as long as the process to the store; runs once, before anything is drawn. */
export const startUp = (store: AppStore) => {
  // Passes a function, not the token, so that each call reads the one in the store at that moment,
  // also after a sign-in or a logout.
  initClientLog(() => store.getState().auth.jwt);
  installErrorGuard();
  attachSocketBridge(store);
  attachUntouched(store);
  attachPersistCache(store);
  attachMissingNames(store);
  attachUnmuted(store);
  attachOtherTabs(store);
  attachForegroundResync(store);
  setupNotificationCleanup(store);
  setupForegroundPresentation(store);
};
