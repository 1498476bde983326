/*
 * Logs how the connection of a call fares and keeps the quality of the user's own connection as
 * React state. One effect starts two independent observers on the room: one turns quality events
 * into state and warnings, the other samples statistics on a timer and logs each sample against
 * the one before. Both return a stop function that the effect's cleanup calls, so a change of
 * room, call, media or sysUi ends both and starts them afresh.
 */
import type { ConnectionQuality, Participant, Room } from 'livekit-client';
import { useEffect, useState } from 'react';

import { captureCallDiag } from '@/lib/clientLog';

import type { CallMedia } from '../../types';
import { listenToRoom, roomClient, useRoom } from '../client';
import { qualityIsDegraded, toCallConnQuality, type CallConnQuality } from './quality';
import {
  buildStatsLine,
  CALL_STATS_INTERVAL_MS,
  CALL_STATS_REPORTS_MAX,
  collectStats,
  readCumulative,
  readSnapshot,
  type CallStatsSample,
} from './statistics';

interface Context {
  callId: string;
  media: CallMedia;
  /** The call rang on the phone's own call screen. */
  sysUi: boolean;
}

const watchQuality = (
  room: Room,
  context: Context,
  onOwnQuality: (quality: CallConnQuality) => void,
) => {
  const { RoomEvent } = roomClient();
  const changed = (reported: ConnectionQuality, { isLocal, identity }: Participant) => {
    const quality = toCallConnQuality(reported);
    // Comes before the filter below, so a recovery reaches the state as well and not just a
    // decline.
    if (isLocal) onOwnQuality(quality);
    if (!qualityIsDegraded(quality)) return;
    const who = isLocal ? 'local' : identity;
    captureCallDiag('warn', `quality:${context.callId}:${quality}`, { ...context, who });
  };
  // What was said of the last connection doesn't hold for this one.
  const joined = () => onOwnQuality('unknown');
  return listenToRoom(
    room,
    [RoomEvent.ConnectionQualityChanged, changed],
    [RoomEvent.Connected, joined],
  );
};

/** A few lines for the client log at the start of each call. */
const reportStatistics = (room: Room, context: Context) => {
  let previous: CallStatsSample | null = null;
  let count = 0;
  // Clearing the timer can't call back a report that is still collecting; this flag makes it
  // return before it logs.
  let isOver = false;
  const stop = () => {
    isOver = true;
    // The timer is declared further down. That works because the first report comes from the
    // interval, when it has long been set.
    clearInterval(timer);
  };
  const report = async () => {
    const entries = await collectStats(room);
    if (isOver) return;
    const sample = { cum: readCumulative(entries), ts: Date.now() };
    const line = buildStatsLine(previous, sample, readSnapshot(entries));
    previous = sample;
    // Numbers start at 0 and count is compared after it has grown: with a maximum of 3, the
    // reports are numbered 0, 1 and 2, and the third one stops the timer.
    captureCallDiag('info', `stats:${context.callId}:${count++}`, { ...context, ...line });
    if (count >= CALL_STATS_REPORTS_MAX) stop();
  };
  const timer = setInterval(() => void report(), CALL_STATS_INTERVAL_MS);
  return stop;
};

/** Reports how the call goes. Returns the quality of the user's own connection. */
export const useCallDiagnostics = (callId: string, media: CallMedia, sysUi: boolean) => {
  const room = useRoom();
  const [quality, setQuality] = useState<CallConnQuality>('unknown');
  useEffect(() => {
    const context = { callId, media, sysUi };
    const stops = [watchQuality(room, context, setQuality), reportStatistics(room, context)];
    return () => stops.forEach((stop) => stop());
  }, [room, callId, media, sysUi]);
  return quality;
};
