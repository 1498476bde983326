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

import type { CallRoute } from './callRecord';
import type { CallGrant, CallMediaMode, CallSnapshot } from './types';

type Reply = Readonly<Record<string, unknown>>;

const asMediaMode = asOneOf<CallMediaMode>('sfu', 'p2p');
const asIds = (value: unknown) => asListOf(asId)(value) ?? [];

export const toGrant = ({ url, token, expiresAt }: Reply): CallGrant | null => {
  const [address, key] = [asFilledText(url), asFilledText(token)];
  if (!address || !key) return null;
  return { url: address, token: key, expiresAt: orNull(asNumber)(expiresAt) };
};

export const toRoute = ({ mediaMode, iceServers }: Reply): CallRoute => ({
  mediaMode: asMediaMode(mediaMode),
  iceServers: Array.isArray(iceServers) ? iceServers : null,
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
