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
import type { CallGrant, CallMediaMode, CallSnapshot } from '../types';

type Reply = Readonly<Record<string, unknown>>;

const asMediaMode = asOneOf<CallMediaMode>('sfu', 'p2p');
const asIds = (value: unknown) => asListOf(asId)(value) ?? [];

/** The code of a refusal, "TRANSPORT" when there was no reply, null for a success. */
export const errorOf = ({ ok, refused, errors }: Outcome) =>
  ok || refused ? (errors[0] ?? null) : 'TRANSPORT';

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
