/*
 * Tells the server every 25 seconds that this device is still in its active call. Each beat arms
 * the next, even when offline, until the timer finds the call over.
 */
import { Messenger } from '@/lib/messenger';
import { notice } from '@/lib/request';
import type { AppThunk } from '@/store/types';

import { ongoingCall } from '../callRecord';
import { callTimer } from './callTimer';

const BEAT_EVERY_MS = 25_000;

const heartbeat = callTimer();
export const cancelCallHeartbeat = heartbeat.cancel;

const beat =
  (callId: string): AppThunk =>
  (dispatch, getState) => {
    if (ongoingCall(getState(), callId)?.phase === 'active' && Messenger.isConnected()) {
      notice('callHeartbeat', { callId });
    }
    dispatch(heartbeat.start(callId, BEAT_EVERY_MS, beat(callId)));
  };

/** The server takes a device that falls silent out of its call. */
export const armCallHeartbeat =
  (callId: string): AppThunk =>
  (dispatch) => {
    // Arming again must not send an extra beat or restart the interval.
    if (!heartbeat.serves(callId)) dispatch(beat(callId));
  };
