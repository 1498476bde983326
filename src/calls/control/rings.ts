import type { UnknownAction } from '@reduxjs/toolkit';

import { Messenger } from '@/lib/messenger';
import { notice } from '@/lib/request';
import type { ChatRef } from '@/store/chatKey';
import { atLogout } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

import { ringExpiry } from './callTimer';
import { callsActions } from '../slice';
import type { CallMedia, CallPeer } from '../types';

export interface IncomingRing extends ChatRef {
  callId: string;
  seq: number;
  media: CallMedia;
  from: CallPeer;
  /** From here to `expiresAt` it rings; milliseconds on the server's clock. */
  createdAt: number;
  expiresAt: number;
}

const RINGING_EVERY_MS = 3000;

/** When the callers were last told that this device rings, by call. */
const toldAt = new Map<string, number>();
atLogout('ringings', () => toldAt.clear());

const notifyRinging = (callId: string) => {
  const now = Date.now();
  if (!Messenger.isConnected() || now - (toldAt.get(callId) ?? 0) < RINGING_EVERY_MS) return;
  toldAt.set(callId, now);
  notice('callRinging', { callId });
};

/** `ringExpiresAt` is on this device's clock. */
export const armRingExpiry = (
  callId: string,
  ringExpiresAt: number,
  // Not the clock's word: set back meanwhile, it would let the ring go on for ever.
  end: AppThunk<unknown> | UnknownAction = callsActions.ringExpired({ callId, now: ringExpiresAt }),
) => ringExpiry.start(callId, ringExpiresAt - Date.now(), end);

/** Tells whether the call rings on this device now. */
export const ingestIncomingRing =
  (ring: IncomingRing): AppThunk<boolean> =>
  (dispatch, getState) => {
    const { callId, seq, media, from, chatType, chatId, createdAt, expiresAt } = ring;
    const isKnown = getState().calls.current?.callId === callId;
    // The two clocks may differ by any amount, but not in how long the ring lasts.
    const ringExpiresAt = Date.now() + Math.max(0, expiresAt - createdAt);
    dispatch(callsActions.incoming({ callId, seq, media, from, chatType, chatId, ringExpiresAt }));

    const { current } = getState().calls;
    if (current?.callId !== callId || current.phase !== 'incoming') return false;
    notifyRinging(callId);
    if (!isKnown) dispatch(armRingExpiry(callId, ringExpiresAt));
    return true;
  };
