/*
 * Samples at a fixed interval what the device has sent and republishes the local tracks when
 * sending has stalled. Each sample goes through observePublish into a shared state, from which
 * publishNotice derives the notice for the user and dueForRepair decides about a repair. Room
 * events change the same variables between samples: a loss marks the room as out, a return clears
 * that and starts the observation over.
 */
import type { Room } from 'livekit-client';
import { useEffect, useState } from 'react';

import { captureCallDiag } from '@/lib/clientLog';
import { warnBg } from '@/lib/warnBg';

import type { CallMedia } from '../../types';
import { listenToRoom, roomClient, useRoom } from '../client';
import {
  dueForRepair,
  INITIAL_PUBLISH_WATCH,
  observePublish,
  PUBLISH_SAMPLE_MS,
  publishNotice,
} from './publishWatch';
import { collectPublisherStats, readCumulative } from './statistics';

type OnNotice = (notice: string | null) => void;

/** Repairs what no longer leaves the device. Returns how to stop. */
const watchPublishing = (room: Room, callId: string, media: CallMedia, onNotice: OnNotice) => {
  const { RoomEvent } = roomClient();
  const { localParticipant } = room;
  // The reset in back uses this same object again, so observePublish has to return a new state and
  // not change this one.
  let state = INITIAL_PUBLISH_WATCH;
  // Kept when the room comes back, so dueForRepair still knows of a repair from before the break.
  let lastRepairAt: number | null = null;
  // Samples go on while tracks are republished; this keeps them from starting a second repair on
  // top of the first.
  let isRepairing = false;
  let isOut = false;
  let isOver = false;

  const tell = () => onNotice(publishNotice(state, isOut));

  const repair = async (at: number) => {
    isRepairing = true;
    lastRepairAt = at;
    const context = { callId, media, bytesSent: state.lastBytes };
    captureCallDiag('warn', `publishStalled:${callId}`, context);
    try {
      await localParticipant.republishAllTracks(undefined, true);
    } catch (error) {
      warnBg('publish repair failed', error);
      // Half-way, nothing is published any more, and nobody would notice. Joining anew brings it back.
      if (!isOver) void room.disconnect();
    }
    // Reached after a failure too, since the catch doesn't throw again. Otherwise one failed
    // repair would rule out all later ones.
    isRepairing = false;
  };

  const sample = async () => {
    const entries = await collectPublisherStats(room);
    // The watch may have ended while the statistics were collected; the old call must not set a
    // notice any more.
    if (isOver) return;
    const at = Date.now();
    const { bytesSent } = readCumulative(entries);
    state = observePublish(state, {
      bytesSent,
      publishing: localParticipant.isMicrophoneEnabled,
      at,
    });
    // Short breaks that nobody hears aren't told of.
    if (room.state === 'signalReconnecting') isOut = true;
    // A signalReconnecting break counts only if a sample falls into it. From then on isOut stays
    // true until back clears it.
    tell();
    if (!isRepairing && dueForRepair({ state, reconnecting: isOut, lastRepairAt, at })) {
      void repair(at);
    }
  };

  const lost = () => {
    isOut = true;
    tell();
  };
  const back = () => {
    isOut = false;
    // Forgets the readings from before the break, so the next sample isn't judged by what the old
    // connection had sent.
    state = INITIAL_PUBLISH_WATCH;
    tell();
  };
  const stopListening = listenToRoom(
    room,
    [RoomEvent.Reconnecting, lost],
    [RoomEvent.Disconnected, lost],
    [RoomEvent.Reconnected, back],
    [RoomEvent.Connected, back],
  );
  const timer = setInterval(() => void sample(), PUBLISH_SAMPLE_MS);
  return () => {
    isOver = true;
    clearInterval(timer);
    stopListening();
  };
};

/** What the user should know about being heard, or null. */
export const usePublishWatch = (callId: string, media: CallMedia) => {
  const room = useRoom();
  const [notice, setNotice] = useState<string | null>(null);
  useEffect(() => watchPublishing(room, callId, media, setNotice), [room, callId, media]);
  return notice;
};
