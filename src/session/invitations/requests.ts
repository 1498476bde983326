import { Messenger } from '@/lib/messenger';
import { asListOf, asRecord, asText, isRecord } from '@/lib/readers';
import { confirmed, request, signInNotice, signInRequest, type Outcome } from '@/lib/request';
import { changeFor } from '@/store/change';
import { make } from '@/store/making';
import type { Asked } from '@/store/useAnswer';

export interface InviteConfig {
  /** Invitations are in use. */
  enabled: boolean;
  required: boolean;
  entryGate: boolean;
  /** New accounts are made only with a key. */
  registrationNeedsKey: boolean;
  /** The user of the token must redeem a key before entering. */
  needsKey: boolean;
  /** Without it, nothing of this is known. */
  decided: boolean;
}

export interface InviteKey {
  code: string;
  used: boolean;
  /** Who redeemed it. */
  usedBy?: number;
  /** Unix seconds. */
  usedAt?: number;
}

export interface InviteKeysReply {
  keys: InviteKey[];
  /** May make more keys. */
  isAdmin: boolean;
  /** Whose key admitted this user. */
  invitedBy?: number;
}

const errorOf = ({ ok, refused, fields: { error } }: Outcome) => {
  if (!ok && !refused) return 'NETWORK';
  return typeof error === 'string' && error ? error : 'INTERNAL';
};

const numberOrNone = (value: unknown) => (typeof value === 'number' ? value : undefined);

/** Never fails: without an answer, nothing asks for a key. */
export const getInviteConfig = async ({
  token,
  timeoutMs,
}: { token?: string; timeoutMs?: number } = {}): Promise<InviteConfig> => {
  const options = { timeoutMs };
  const { fields, decided } = await signInRequest('getInviteConfig', { token }, options);
  return {
    enabled: fields.enabled === true,
    required: fields.required === true,
    entryGate: fields.entryGate === true,
    registrationNeedsKey: fields.registrationNeedsKey === true,
    needsKey: fields.needsKey === true,
    decided,
  };
};

export const redeemInviteKey = async (
  token: string,
  inviteKey: string,
): Promise<{ ok: true } | { ok: false; error: string }> => {
  const reply = await signInRequest('redeemInviteKey', { token, inviteKey }, confirmed);
  return reply.ok && reply.fields.approved === true
    ? { ok: true }
    : { ok: false, error: errorOf(reply) };
};

/** Tells the server that a link with the key was opened, now or as soon as there is a connection. */
export const recordInviteLinkOpened = (code: string) => {
  const send = () => signInNotice('inviteLinkOpened', { code });
  if (Messenger.isConnected()) return send();
  const stop = Messenger.on('connect', () => {
    stop();
    send();
  });
};

const readKeys = ({ ok, fields }: Outcome): InviteKeysReply | null => {
  const { keys, isAdmin, invitedBy } = fields;
  if (!ok || !Array.isArray(keys)) return null;
  return {
    keys: (keys as unknown[]).flatMap((key) =>
      isRecord(key) && typeof key.code === 'string'
        ? {
            code: key.code,
            used: key.used === true,
            usedBy: numberOrNone(key.usedBy),
            usedAt: numberOrNone(key.usedAt),
          }
        : [],
    ),
    isAdmin: isAdmin === true,
    ...(typeof invitedBy === 'number' && { invitedBy }),
  };
};

export const askForInviteKeys = async (): Promise<Asked<InviteKeysReply>> => {
  const outcome = await request('getInviteKeys', {}, confirmed);
  return { answer: readKeys(outcome), decided: outcome.decided };
};

export const getInviteKeys = async () => (await askForInviteKeys()).answer;

const asCodes = asRecord({ codes: asListOf(asText) });

/** `known` are the keys that the user sees: whoever sees none of those that a lost attempt has made gets no more. */
export const generateInviteKeys = (count: number, known: readonly InviteKey[]) => {
  const codes = new Set(known.map(({ code }) => code));
  return make(
    ['generateInviteKeys', ...codes],
    changeFor('generateInviteKeys', { count }, asCodes),
    () => async () => {
      const reply = await getInviteKeys();
      if (!reply) return undefined;
      const made = reply.keys.map(({ code }) => code).filter((code) => !codes.has(code));
      return made.length ? { codes: made } : null;
    },
  );
};
