/** What the other device sends to set up a direct link, kept until there is a link to take it. */
import type { AppThunk } from '@/store/types';

interface P2pSignal {
  callId: string;
  toDeviceUuid: string;
  payload: unknown;
}

const MOST_EARLY_SIGNALS = 64;

let early: { callId: string; payloads: unknown[] } | null = null;

export const ingestP2pSignal =
  ({ callId, toDeviceUuid, payload }: P2pSignal, ownDeviceUuid: string | null): AppThunk =>
  (_, getState) => {
    if (toDeviceUuid !== ownDeviceUuid || getState().calls.current?.callId !== callId) return;
    if (early?.callId !== callId) early = { callId, payloads: [] };
    if (early.payloads.length < MOST_EARLY_SIGNALS) early.payloads.push(payload);
  };

/** Hands over what came for the call so far, in the order of arrival. */
export const takeEarlySignals = (callId: string) => {
  const payloads = early?.callId === callId ? early.payloads : [];
  early = null;
  return payloads;
};

/** A session of another call is left alone. */
export const stopP2pSession = (callId: string) => {
  if (early?.callId === callId) early = null;
};

export const resetP2pOnLogout = () => {
  early = null;
};
