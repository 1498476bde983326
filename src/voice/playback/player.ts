/** What plays clips. So far it only keeps the state of the one that is held. */
import type { AppThunk } from '@/store/types';

import { audioPlaybackActions } from './slice';

/** Pauses or resumes. Nothing may sound while the user records. */
export const toggleHeldClip = (): AppThunk => (dispatch, getState) => {
  const { nowPlaying, recording } = getState().audioPlayback;
  if (!nowPlaying || recording) return;
  const isOn = nowPlaying.phase === 'playing' || nowPlaying.phase === 'loading';
  dispatch(audioPlaybackActions.voicePhase(isOn ? 'paused' : 'playing'));
};

export const stopClip = (): AppThunk => (dispatch) => {
  dispatch(audioPlaybackActions.voiceCleared());
};

const NOTHING = { currentTime: 0, duration: 0 };

/** Of the held clip, in seconds. */
export const useClipProgress = () => NOTHING;
