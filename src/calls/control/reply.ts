/** What the replies to several call requests have in common, checked. */
import {
  asFilledText,
  asId,
  asListOf,
  asNumber,
  asOneOf,
  asRecord,
  asText,
  orNull,
} from '@/lib/readers';
import type { Outcome } from '@/lib/request';

import type { CallRights, CallRoute } from '../callRecord';
import { callsActions } from '../slice';
import type { CallGrant, CallMediaMode, CallSnapshot } from '../types';

type Reply = Readonly<Record<string, unknown>>;

const asMediaMode = asOneOf<CallMediaMode>('sfu', 'p2p');
const asIds = (value: unknown) => asListOf(asId)(value) ?? [];

/** The code of a refusal, "TRANSPORT" when there was no reply, null for a success. */
export const errorOf = ({ ok, refused, errors }: Outcome) =>
  ok || refused ? (errors[0] ?? null) : 'TRANSPORT';

/** What a call that the server let this device into is known by. */
export const toEntry = (reply: Outcome) => {
  const callId = asFilledText(reply.fields.callId);
  const seq = asNumber(reply.fields.seq);
  const error = errorOf(reply);
  if (error || !callId || seq === undefined) return { error: error ?? 'UNAVAILABLE' };
  return { error: null, callId, seq, isRunning: reply.fields.state === 'active' };
};

export const toGrant = ({ url, token, expiresAt }: Reply): CallGrant | null => {
  const [address, key] = [asFilledText(url), asFilledText(token)];
  if (!address || !key) return null;
  return { url: address, token: key, expiresAt: orNull(asNumber)(expiresAt) };
};

export const toRoute = ({ mediaMode, iceServers }: Reply): CallRoute => ({
  mediaMode: asMediaMode(mediaMode),
  iceServers: Array.isArray(iceServers) ? iceServers : null,
});

/** What the reply says nothing of stays as it is. */
export const toRights = ({ callerId, moderatorIds, spotlightUserId }: Reply): CallRights => ({
  ...(asId(callerId) && { callerId: asId(callerId) }),
  ...(Array.isArray(moderatorIds) && { moderatorIds: asIds(moderatorIds) }),
  ...(spotlightUserId !== undefined && { spotlightUserId: orNull(asId)(spotlightUserId) }),
});

/** Nothing for a refusal. */
export const letInBy = (callId: string, reply: Outcome) => {
  const { fields } = reply;
  const seq = asNumber(fields.seq);
  if (errorOf(reply) || seq === undefined) return [];
  return [
    callsActions.acceptGranted({ callId, seq, grant: toGrant(fields), ...toRoute(fields) }),
    callsActions.rightsSynced({ callId, seq, ...toRights(fields) }),
  ];
};

export const asCallSnapshot: (value: unknown) => CallSnapshot | undefined = asRecord({
  callId: asFilledText,
  state: asText,
  endReason: orNull(asText),
  seq: asNumber,
  members: asIds,
  callerId: orNull(asId),
  moderatorIds: asIds,
  spotlightUserId: orNull(asId),
});
