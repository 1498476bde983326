/** Ties the calls on the phone's own call screen to those of the app, for as long as the process lives. */
import { warnBg } from '@/lib/warnBg';
import { hasVoipToken, loadCallScreen } from '@/platform/calls/callScreen';
import type { CallScreen } from '@/platform/calls/callScreen.types';
import type { AppStore } from '@/store/types';

import { onRingCancelled } from './pushes/cancelledRings';
import { Redial } from './redial';
import { ScreenSync } from './ScreenSync';

const SPEAKER = 'builtInSpeaker';

let isStarted = false;

/** Without a call screen the app's calls ring and go on by themselves. */
export const initSystemCalls = (store: AppStore) => {
  if (isStarted) return;
  isStarted = true;
  tieCalls(store).catch((error) => warnBg('systemCall.init', error));
};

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
  const sync = new ScreenSync(store, screen, phones, (intent) => {
    redial.follow(intent).catch((error) => warnBg('systemCall.intentRedial', error));
  });
  onRingCancelled((callId) => sync.cancelRing(callId));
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

/** Whether the phone's call screen is going to ring by itself; answers at once, so a view may ask while drawing. */
export const isVoipRingReady = hasVoipToken;

/** Tells after each change whether the phone's loudspeaker is on, whoever has switched it. */
export const onSystemAudioRouteChanged = (listener: (speakerOn: boolean) => void) =>
  listenTo('systemCall.onSystemAudioRouteChanged', (screen) =>
    screen.onAudioRouteChanged(({ currentRoute }) =>
      listener(currentRoute.outputs.some(({ portType }) => portType === SPEAKER)),
    ),
  );
