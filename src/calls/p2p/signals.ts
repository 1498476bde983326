/**
 * What the first screen has to know of the direct link between two devices: which call it serves, and what the
 * other device sends for it. The link itself comes with the call screens, in `session.ts`.
 */
import { request } from '@/lib/request';
import { atLogout } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

import type { P2pSignalEnvelope } from './envelope';

interface P2pSignal {
  callId: string;
  toDeviceUuid: string;
  payload: unknown;
}

interface Link {
  take: (payload: unknown) => void;
  end: () => void;
}

const MOST_EARLY_SIGNALS = 64;

/** What came before there was a link to take it. */
let early: { callId: string; payloads: unknown[] } | null = null;
let owner: (Link & { callId: string }) | null = null;

const BYE: P2pSignalEnvelope = { v: 1, n: 1, kind: 'bye' };

/** Without a link: the other side needn't wait for one either, nor hold on to one with a former device. */
export const sayBye = (callId: string) => void request('callP2pSignal', { callId, payload: BYE });

const beginsLink = (payload: unknown) => {
  const { n, kind } = payload as Partial<P2pSignalEnvelope>;
  return n === 1 && kind !== 'bye';
};

export const ingestP2pSignal =
  ({ callId, toDeviceUuid, payload }: P2pSignal, ownDeviceUuid: string | null): AppThunk =>
  (_, getState) => {
    const { current } = getState().calls;
    if (toDeviceUuid !== ownDeviceUuid || current?.callId !== callId) return;
    if (owner?.callId === callId) return owner.take(payload);
    // The other side was away when this one gave up.
    if (current.p2pFellBack) return beginsLink(payload) ? sayBye(callId) : undefined;
    if (early?.callId !== callId) early = { callId, payloads: [] };
    if (early.payloads.length < MOST_EARLY_SIGNALS) early.payloads.push(payload);
  };

const release = () => {
  const ended = owner;
  owner = null;
  early = null;
  ended?.end();
};

/** A link of another call is left alone. */
export const stopP2pSession = (callId: string) => {
  if ((owner ?? early)?.callId === callId) release();
};

export const resetP2pOnLogout = release;
// Once more: a call may have begun since the logout did.
atLogout('p2p', release);

export const hasLink = (callId: string) => owner?.callId === callId;

/** Opens the one link there is; that of another call ends before. */
export const openLink = (callId: string, open: () => Link) => {
  const payloads = early?.callId === callId ? early.payloads : [];
  release();
  const link = open();
  owner = { callId, ...link };
  payloads.forEach(link.take);
};
