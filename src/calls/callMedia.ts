/**
 * The media of the current call: its way to the others, and where it is heard. They begin with the answer, which a
 * locked phone may get minutes before it shows the call, and end with the call, whatever is on the screen meanwhile.
 */
import type { Room } from 'livekit-client';
import { useSyncExternalStore } from 'react';

import { insist } from '@/lib/keepTrying';
import { createListeners } from '@/lib/listeners';
import type { AppStore } from '@/store/types';

import { isDirect, ongoingCall } from './callRecord';
import { hangupCall } from './control/leaving';
import { startCallSound } from './devices/callSound';
import { ensureP2pSession, getP2pMediaSnapshot, subscribeP2pMedia } from './p2p/session';
import { callRoomOptions, loadRoomClient, roomClient } from './room/client';
import { stayInRoom } from './room/stayInRoom';
import { watchPeer } from './room/watchPeer';
import type { CallRecord } from './types';

let served: { callId: string; end: () => void } | null = null;
let room: Room | null = null;
const rooms = createListeners();

const showRoom = (next: Room | null) => {
  room = next;
  rooms.tell();
};

/** The current call's room on the media server; null until there is one. */
export const useCallRoom = () => useSyncExternalStore(rooms.subscribe, () => room);

/** Joins as soon as the media server's client is there. Returns how to leave. */
const enterRoom = (store: AppStore, { callId, chatType }: CallRecord) => {
  let isOver = false;
  const stops: (() => void)[] = [];
  const enter = async () => {
    await loadRoomClient();
    if (isOver) return;
    const entered = new (roomClient().Room)(callRoomOptions);
    stops.push(stayInRoom(entered, store, callId), () => showRoom(null));
    const hangUp = () => void store.dispatch(hangupCall(callId));
    if (chatType !== 'group') stops.push(watchPeer(entered, hangUp));
    showRoom(entered);
  };
  void insist('call room', enter, () => !isOver);
  return () => {
    isOver = true;
    stops.forEach((stop) => stop());
  };
};

const wayOf = (call: CallRecord) => (isDirect(call) ? 'direct' : call.grant && 'room');

/** Starts the media of the current call once it is answered; harmless when repeated. */
export const ensureCallMedia = (store: AppStore, callId: string) => {
  const activeCall = () => {
    const call = ongoingCall(store.getState(), callId);
    return call?.phase === 'active' ? call : null;
  };
  if (served?.callId === callId || !activeCall()) return;
  served?.end();
  const sound = startCallSound(callId);
  let way: ReturnType<typeof wayOf> = null;
  let leave = () => {};
  let played = '';
  let isOver = false;

  const follow = () => {
    if (isOver) return;
    const call = activeCall();
    if (!call) return end();
    const next = wayOf(call);
    const start = [call.media, next, getP2pMediaSnapshot().connected].join();
    if (start !== played) {
      played = start;
      sound.play(call.media);
    }
    if (next === way) return;
    way = next;
    leave();
    leave = next === 'room' ? enterRoom(store, call) : () => {};
    // Last, as it may come to nothing at once.
    if (next === 'direct') store.dispatch(ensureP2pSession(callId));
  };
  const end = () => {
    isOver = true;
    served = null;
    stops.forEach((stop) => stop());
    leave();
    sound.end();
  };
  const stops = [store.subscribe(follow), subscribeP2pMedia(follow)];
  served = { callId, end };
  follow();
};
