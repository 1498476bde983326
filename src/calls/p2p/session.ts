/**
 * The one direct link of the app, from an answered call to its end or to the media server. Only the call screens
 * use it; what comes with the first screen knows `signals.ts` alone.
 */
import { captureCallDiag } from '@/lib/clientLog';
import { createListeners } from '@/lib/listeners';
import { pause } from '@/lib/pause';
import { request } from '@/lib/request';
import type { AppThunk, RootState } from '@/store/types';

import { describeError, type P2pSignalEnvelope } from './envelope';
import { createP2pSession, type P2pFallbackReason, type P2pSession } from './peer';
import { hasLink, openLink, sayBye, stopP2pSession } from './signals';
import { isDirect, ongoingCall, sendableMedia } from '../callRecord';
import { errorOf } from '../control/reply';
import { askForMedia } from '../control/stateSync';
import { callsActions } from '../slice';
import type { CallRecord, CameraFacing, OwnMedia } from '../types';

export interface P2pMediaSnapshot {
  callId: string | null;
  /** The user's camera; null while it is off. Another one whenever the camera has been opened anew. */
  local: MediaStream | null;
  remote: MediaStream | null;
  /** Pictures arrive from the other side. Without them its place in the view is empty. */
  remoteHasVideo: boolean;
  connected: boolean;
  facing: CameraFacing;
}

export const NO_MEDIA: P2pMediaSnapshot = {
  callId: null,
  local: null,
  remote: null,
  remoteHasVideo: false,
  connected: false,
  facing: 'user',
};

/** A call whose link takes longer goes over to the media server, whatever holds it up. */
const WATCHDOG_MS = 25_000;
const RESEND_MS = 2000;

const media = createListeners();
let snapshot = NO_MEDIA;
let link: { callId: string; session: P2pSession } | null = null;

export const subscribeP2pMedia = media.subscribe;
export const getP2pMediaSnapshot = () => snapshot;

const show = (next: P2pMediaSnapshot) => {
  snapshot = next;
  media.tell();
};

const linkOf = (callId: string) => (link?.callId === callId ? link.session : null);

/** The current call, while it goes directly from device to device. */
const directCall = ({ calls: { current } }: RootState, callId: string) =>
  current?.callId === callId && isDirect(current) ? current : null;

/** Starts the link of the current call when it is due; harmless when repeated. */
export const ensureP2pSession =
  (callId: string): AppThunk =>
  (dispatch, getState) => {
    const call = directCall(getState(), callId);
    if (call?.phase !== 'active' || hasLink(callId)) return;
    const fallBack = (reason: P2pFallbackReason, detail?: string) => {
      // Not left to the store, which takes nothing more after a logout: no microphone may stay open.
      giveUpLink(callId, reason);
      dispatch(fellBack(callId, reason, detail));
    };
    if (call.callerId === null) return fallBack('error', 'no callerId in call state');
    const isCaller = call.callerId === getState().auth.userId;
    const choose = (choice: Partial<OwnMedia>) => dispatch(chosen(callId, choice));
    const showVideo = () => dispatch(callsActions.becameVideo({ callId }));
    try {
      openLink(callId, () => startLink({ call, isCaller, choose, showVideo, fallBack }));
    } catch (error) {
      fallBack('error', `create: ${describeError(error)}`);
    }
  };

interface Start {
  call: CallRecord;
  isCaller: boolean;
  choose: (choice: Partial<OwnMedia>) => void;
  showVideo: () => void;
  fallBack: (reason: P2pFallbackReason, detail?: string) => void;
}

const startLink = ({ call, isCaller, choose, showVideo, fallBack }: Start) => {
  const { callId, iceServers } = call;
  const change = (news: Partial<P2pMediaSnapshot>) => show({ ...snapshot, callId, ...news });
  let isOver = false;

  const session = createP2pSession({
    ...sendableMedia(call),
    role: isCaller ? 'offer' : 'answer',
    iceServers: iceServers ?? [],
    sendSignal: (envelope) => deliver(callId, envelope, () => !isOver),
    onRemoteStream(remote, remoteHasVideo) {
      if (remoteHasVideo) showVideo();
      change({ remote, remoteHasVideo });
    },
    onConnected(connected) {
      if (connected) {
        clearTimeout(watchdog);
        captureCallDiag('info', `p2pConnected:${callId}`, { callId });
      }
      change({ connected });
    },
    onCamera(local, facing) {
      choose({ camOn: local !== null, facing });
      if (local) showVideo();
      change({ local, facing });
    },
    onFailed: fallBack,
  });
  const watchdog = setTimeout(() => fallBack('stalled'), WATCHDOG_MS);
  link = { callId, session };

  return {
    take: session.ingest,
    end() {
      isOver = true;
      link = null;
      clearTimeout(watchdog);
      session.close(false);
      if (snapshot.callId !== null) show(NO_MEDIA);
    },
  };
};

/** As long as somebody waits for it, it goes out again until the server has handed it on. */
const deliver = async (callId: string, payload: P2pSignalEnvelope, isWanted: () => boolean) => {
  while (errorOf(await request('callP2pSignal', { callId, payload })) && isWanted()) {
    await pause(RESEND_MS);
    if (!isWanted()) return;
  }
};

/** The other side follows to the media server, unless it has gone first. */
const giveUpLink = (callId: string, reason: P2pFallbackReason) => {
  const session = linkOf(callId);
  const isTold = reason === 'peer-bye';
  if (session) session.close(!isTold);
  else if (!isTold) sayBye(callId);
  stopP2pSession(callId);
};

const fellBack =
  (callId: string, reason: P2pFallbackReason, detail: string | null = null): AppThunk =>
  (dispatch, getState) => {
    if (!directCall(getState(), callId)) return;
    captureCallDiag('warn', `p2pFallback:${callId}:${reason}`, { callId, reason, detail });
    dispatch(callsActions.p2pFellBack({ callId, reason }));
    void dispatch(askForMedia(callId));
  };

/** The call's record keeps it: a link that starts later goes by it, and so does the media server's part. */
const chosen = (callId: string, choice: Partial<OwnMedia>) =>
  callsActions.ownMediaChosen({ callId, ...choice });

export const p2pSetMicEnabled =
  (on: boolean): AppThunk =>
  (dispatch, getState) => {
    const { current } = getState().calls;
    if (!current) return;
    dispatch(chosen(current.callId, { micOn: on }));
    linkOf(current.callId)?.setMicEnabled(on);
  };

/** Tells whether the call now sends video. Before there is a link, the camera opens with it. */
export const p2pEnableVideo =
  (callId: string): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const session = linkOf(callId);
    if (session) {
      const isOn = await session.enableVideo();
      const hasMoved = ongoingCall(getState(), callId) && !directCall(getState(), callId);
      if (isOn || !hasMoved) return isOn;
      // The link was given up while the camera opened: it opens for the media server.
    } else if (!directCall(getState(), callId)) return false;
    dispatch(chosen(callId, { camOn: true }));
    return true;
  };

/** A screen of the app shows the call: now the camera may open. The media server's part follows by itself. */
export const showCall =
  (callId: string): AppThunk =>
  (dispatch, getState) => {
    const call = ongoingCall(getState(), callId);
    if (!call?.cameraWaits) return;
    dispatch(callsActions.seen({ callId }));
    if (call.ownMedia.camOn) void linkOf(callId)?.enableVideo();
  };

export const p2pDisableVideo =
  (callId: string): AppThunk =>
  (dispatch) => {
    dispatch(chosen(callId, { camOn: false }));
    linkOf(callId)?.disableVideo();
  };

/** Between the front and the back camera. */
export const p2pSwitchCamera = () => link?.session.switchCamera();
