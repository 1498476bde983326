/** Ties the calls on the phone's own call screen to those of the app, for as long as the process lives. */
import type { AppStore } from '@/store/types';

type StopListening = () => void;

const nothingToStop: StopListening = () => undefined;

export const initSystemCalls = (store: AppStore) => {};

/** The phone got another address for rings. */
export const onVoipTokenUpdated = (listener: () => void): StopListening => nothingToStop;

/** Whether the phone's call screen is going to ring by itself; answers at once, so a view may ask while drawing. */
export const isVoipRingReady = () => false;

/** Tells after each change whether the phone's loudspeaker is on, whoever has switched it. */
export const onSystemAudioRouteChanged = (listener: (speakerOn: boolean) => void): StopListening =>
  nothingToStop;
