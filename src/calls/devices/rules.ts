/** What the phone does by itself during a call. */
import type { CallMedia, CallRecord } from '../types';

type Phase = CallRecord['phase'] | null;

export const keepScreenAwake = (phase: Phase) => phase !== null && phase !== 'ended';

export const keepKeyboardDown = (phase: Phase, surfaceShown: boolean, minimized: boolean) =>
  phase !== null && surfaceShown && !minimized;

/** At the ear the screen goes dark, so that no cheek presses anything. */
export const proximityScreenOff = (phase: Phase, speakerOn: boolean, media: CallMedia = 'audio') =>
  phase === 'active' && !speakerOn && media !== 'video';
