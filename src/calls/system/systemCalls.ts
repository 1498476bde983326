/** Ties the calls on the phone's own call screen to those of the app, for as long as the process lives. */
import { warnBg } from '@/lib/warnBg';
import { loadCallScreen } from '@/platform/calls/callScreen';
import type { AppStore } from '@/store/types';

import { Redial } from './redial';
import { ScreenSync } from './ScreenSync';

let sync: ScreenSync | undefined;

/** A push has called the ring off. */
export const cancelRing = (callId: string) => sync?.cancelRing(callId);

/** Fails without a call screen: then the app's calls ring and go on by themselves. */
export const tieCalls = async (store: AppStore) => {
  const screen = await loadCallScreen();
  const phones = new Map<number, string>();
  const redial = new Redial(store, phones);
  let { userId } = store.getState().auth;
  store.subscribe(() => {
    const next = store.getState().auth.userId;
    if (next !== userId) redial.forget();
    userId = next;
  });
  sync = new ScreenSync(store, screen, phones, (intent) => {
    redial.follow(intent).catch((error) => warnBg('systemCall.intentRedial', error));
  });
  await sync.start();
  screen.registerForRings();
};
