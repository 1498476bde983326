import type { Participant, RemoteTrack, Room, Track, TrackPublication } from 'livekit-client';
import { AppState } from 'react-native';

import { isEqual } from '@/lib/isEqual';
import { warnBg } from '@/lib/warnBg';
import { selectIsConnected } from '@/store/connectionSlice';
import type { AppStore } from '@/store/types';

import { ongoingCall, sendableMedia } from '../callRecord';
import { getTrackFacing, listenToRoom, onCameraFacingChanged, roomClient } from './client';
import { createPublisher } from './publishing';
import { removedFromCall } from '../control/leaving';
import { setCallMediaVideo } from '../control/moderation';
import { syncCallState } from '../control/stateSync';
import { callsActions } from '../slice';

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 15_000;

/**
 * Joins the call's room, joins it again whenever it is lost, and keeps the user's microphone and camera in it as
 * they last chose. A newer grant touches nothing until the next join. Returns how to leave.
 */
export const stayInRoom = (
  room: Room,
  { dispatch, getState, subscribe }: AppStore,
  callId: string,
) => {
  const { DisconnectReason, RoomEvent } = roomClient();
  const call = () => ongoingCall(getState(), callId);
  const wanted = () => {
    const current = call();
    return current ? sendableMedia(current) : undefined;
  };
  let isOver = false;
  let isJoining = false;
  let pauseMs = FIRST_PAUSE_MS;
  let stopWaiting = () => {};

  const publisher = createPublisher(room, {
    wants: wanted,
    onSwitchedOff: (off) => dispatch(callsActions.ownMediaChosen({ callId, ...off })),
    onCameraSent: () => {
      if (call()?.media === 'audio') void dispatch(setCallMediaVideo(callId));
      dispatch(callsActions.becameVideo({ callId }));
    },
  });

  const wait = () =>
    new Promise<void>((resolve) => {
      const timer = setTimeout(resolve, pauseMs);
      stopWaiting = () => {
        clearTimeout(timer);
        resolve();
      };
    });

  /** What kept this device out may be over. */
  const hurry = () => {
    pauseMs = FIRST_PAUSE_MS;
    stopWaiting();
  };

  const connect = async () => {
    const grant = call()?.grant;
    if (!grant) return;
    try {
      await room.connect(grant.url, grant.token);
    } catch (error) {
      warnBg('call room', error);
    }
    if (isOver) void room.disconnect();
  };

  /** Except for the first time with a fresh grant: the old one may be the reason, or the call is over. */
  const join = async (hasFreshGrant: boolean) => {
    if (isJoining) return;
    isJoining = true;
    const isOut = () => !isOver && room.state !== 'connected';
    for (pauseMs = FIRST_PAUSE_MS; isOut(); pauseMs = Math.min(2 * pauseMs, LONGEST_PAUSE_MS)) {
      if (hasFreshGrant || (await dispatch(syncCallState(callId)))) await connect();
      hasFreshGrant = false;
      if (isOut()) await wait();
    }
    isJoining = false;
  };

  const lost = (reason?: number) => {
    publisher.lost();
    // This user has joined from elsewhere; two that throw each other out would never stop.
    if (reason === DisconnectReason.DUPLICATE_IDENTITY) dispatch(removedFromCall(callId));
    else void join(false);
  };
  const muted = ({ source }: TrackPublication, { isLocal }: Participant) => {
    if (isLocal) publisher.muted(source);
  };
  // Whoever was away when the call turned into a video call has heard nothing of it.
  const subscribed = ({ source }: RemoteTrack) => {
    if (source === 'camera') dispatch(callsActions.becameVideo({ callId }));
  };
  const stopListening = listenToRoom(
    room,
    [RoomEvent.SignalConnected, publisher.joined],
    [RoomEvent.Reconnected, publisher.rejoined],
    [RoomEvent.LocalTrackPublished, publisher.published],
    [RoomEvent.Disconnected, lost],
    [RoomEvent.TrackMuted, muted],
    [RoomEvent.TrackSubscribed, subscribed],
  );

  let chosen = wanted();
  let wasConnected = selectIsConnected(getState());
  const unsubscribe = subscribe(() => {
    const isConnected = selectIsConnected(getState());
    if (isConnected && !wasConnected) hurry();
    wasConnected = isConnected;
    const now = wanted();
    if (!isEqual(now, chosen)) publisher.settle();
    chosen = now;
  });
  const stopFacing = onCameraFacingChanged(() => {
    const camera = room.localParticipant.getTrackPublication('camera' as Track.Source)?.track;
    if (camera) dispatch(callsActions.ownMediaChosen({ callId, facing: getTrackFacing(camera) }));
  });
  const foreground = AppState.addEventListener('change', (state) => {
    if (state !== 'active') return;
    hurry();
    void publisher.resume();
  });

  void join(true);

  return () => {
    isOver = true;
    unsubscribe();
    stopFacing();
    foreground.remove();
    stopListening();
    publisher.end();
    stopWaiting();
    void room.disconnect();
  };
};
