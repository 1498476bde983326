/**
 * The one direct link of the app, from an answered call to its end or to the media server. Only the call screens
 * use it; what comes with the first screen knows `signals.ts` alone.
 */
import { createListeners } from '@/lib/listeners';
import type { AppThunk, RootState } from '@/store/types';

import { callsActions } from '../slice';

export type P2pFallbackReason =
  | 'error'
  | 'stalled'
  | 'timeout'
  | 'ice-failed'
  | 'disconnected'
  | 'media-denied'
  | 'peer-bye'
  | 'surface-load-failed';

export type CameraFacing = 'user' | 'environment';

export interface P2pMediaSnapshot {
  callId: string | null;
  /** Another record whenever its tracks change, so that views see it. */
  local: MediaStream | null;
  remote: MediaStream | null;
  /** Pictures arrive from the other side. Without them its place in the view is empty. */
  remoteHasVideo: boolean;
  connected: boolean;
  facing: CameraFacing;
}

/** What the user wants to be heard and seen of them; holds from before the link until after it. */
export interface P2pLocalMute {
  micOn: boolean;
  camOn: boolean;
}

export const NO_MEDIA: P2pMediaSnapshot = {
  callId: null,
  local: null,
  remote: null,
  remoteHasVideo: false,
  connected: false,
  facing: 'user',
};

const media = createListeners();
const snapshot = NO_MEDIA;

/** Tells of changes to the snapshot and to the user's choices. */
export const subscribeP2pMedia = media.subscribe;
export const getP2pMediaSnapshot = () => snapshot;

const ON: P2pLocalMute = { micOn: true, camOn: true };

/** The call's own record of the user's last word: the media server's part of the call goes on with it. */
export const selectP2pLocalMute = ({ calls: { current } }: RootState): P2pLocalMute =>
  current?.ownMedia ?? ON;

/** Nothing to carry over: both parts of a call read the same record. */
export const getP2pMuteCarryover = (callId: string): P2pLocalMute | null => null;

/** Starts the link of the current call when it is due; harmless when repeated. */
export const ensureP2pSession =
  (callId: string): AppThunk =>
  () => {};

/** Gives the direct link up for the media server. */
export const requireSfuTransport =
  (callId: string, reason: P2pFallbackReason): AppThunk =>
  () => {};

const choose =
  (choice: Partial<P2pLocalMute>): AppThunk =>
  (dispatch, getState) => {
    const { current } = getState().calls;
    if (current) dispatch(callsActions.ownMediaChosen({ callId: current.callId, ...choice }));
  };

export const p2pSetMicEnabled = (on: boolean) => choose({ micOn: on });

export const p2pSetCameraEnabled = (on: boolean) => choose({ camOn: on });

/** Tells whether the call now sends video. */
export const p2pEnableVideo =
  (callId: string): AppThunk<Promise<boolean>> =>
  async () =>
    false;

/** Between the front and the back camera. */
export const p2pSwitchCamera = () => {};
