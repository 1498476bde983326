/** Ties the calls on the phone's own call screen to those of the app, for as long as the process lives. */
import { warnBg } from '@/lib/warnBg';
import { loadCallScreen } from '@/platform/calls/callScreen';
import type { CallScreen } from '@/platform/calls/callScreen.types';
import type { AppStore } from '@/store/types';

import { Redial } from './redial';
import { ScreenSync } from './ScreenSync';

const SPEAKER = 'builtInSpeaker';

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

/** Asks the call screen to tell of something, once it is there. */
const listenTo = (tag: string, subscribe: (screen: CallScreen) => () => void) => {
  let hasStopped = false;
  let stop: (() => void) | undefined;
  loadCallScreen().then(
    (screen) => {
      if (!hasStopped) stop = subscribe(screen);
    },
    (error) => warnBg(tag, error),
  );
  return () => {
    hasStopped = true;
    stop?.();
  };
};

/** The phone got another address for rings. */
export const onVoipTokenUpdated = (listener: () => void) =>
  listenTo('systemCall.tokenCallback', (screen) => screen.onVoipTokenUpdated(listener));

/** Tells after each change whether the phone's loudspeaker is on, whoever has switched it. */
export const onSystemAudioRouteChanged = (listener: (speakerOn: boolean) => void) =>
  listenTo('systemCall.onSystemAudioRouteChanged', (screen) =>
    screen.onAudioRouteChanged(({ currentRoute }) =>
      listener(currentRoute.outputs.some(({ portType }) => portType === SPEAKER)),
    ),
  );
