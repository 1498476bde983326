/** How the phone's call screen and the app's calls are translated into each other. */
import {
  asFilledText,
  asNumber,
  asOneOf,
  asRecord,
  isRecord,
  orNull,
  type Reader,
} from '@/lib/readers';
import type { OutgoingCallDisplay, SystemEndReason } from '@/platform/calls/callScreen.types';
import type { ChatRef } from '@/store/chatKey';

import type { IncomingRing } from '../control/rings';
import type { CallRecord } from '../types';

/** A ring with what only the phone's call screen tells of it. */
export interface SystemRing extends IncomingRing {
  fromPhone: string | null;
  toUserId: number | null;
}

export type RedialTarget =
  { kind: 'phone'; phone: string } | { kind: 'chat'; chatType: 'user' | 'group'; chatId: number };

/** So long after the app has reported its own call, an end there isn't the user's. */
export const REPORTING_SESSION_BIRTH_MS = 2000;

const PHONE = /^\+\d{8,15}$/;

/** Values travel as texts in pushes. */
export const asWhole: Reader<number> = (value) => {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return asNumber(typeof number === 'number' ? Math.trunc(number) : undefined);
};

const asFacts = asRecord({
  seq: asWhole,
  chatId: asWhole,
  chatType: asOneOf('user', 'group'),
  media: asOneOf('audio', 'video'),
  createdAt: asWhole,
  expiresAt: asWhole,
});

const fieldsOf = (value: unknown) => (isRecord(value) ? value : {});

const asPhone: Reader<string> = (value) =>
  typeof value === 'string' && PHONE.test(value) ? value : undefined;

export const addresseeOf = (metadata: unknown) =>
  orNull(asWhole)(fieldsOf(fieldsOf(metadata).to).userId);

export const parseSystemIncomingCall = (event: unknown): SystemRing | null => {
  const { metadata, serverCallId, caller } = fieldsOf(event);
  const facts = asFacts(metadata);
  const callId = asFilledText(fieldsOf(metadata).callId) ?? asFilledText(serverCallId);
  const { id, displayName, avatarUrl, phoneNumber } = fieldsOf(caller);
  const userId = asWhole(id);
  if (!facts || !callId || userId === undefined) return null;
  return {
    ...facts,
    callId,
    from: {
      userId,
      name: orNull(asFilledText)(displayName),
      avatar: orNull(asFilledText)(avatarUrl),
    },
    fromPhone: orNull(asPhone)(phoneNumber),
    toUserId: addresseeOf(metadata),
  };
};

/** Without a user, only the sign-in screen says that nobody is going to be signed in. */
export const ringAddresseeVerdict = (
  { from, toUserId }: { from: { userId: number | null }; toUserId: number | null },
  ownUserId: number | null,
  isSigningIn: boolean,
): 'mine' | 'notMine' | 'undecided' => {
  if (ownUserId === null) return isSigningIn ? 'notMine' : 'undecided';
  // One's own call rings on one's other devices, too.
  if (from.userId === ownUserId) return 'notMine';
  return toUserId === null || toUserId === ownUserId ? 'mine' : 'notMine';
};

const END_REASONS: Partial<Record<string, SystemEndReason>> = {
  declined: 'declinedElsewhere',
  missed: 'unanswered',
  cancelled: 'unanswered',
  busy: 'failed',
  failed: 'failed',
};

export const systemEndReasonFor = (
  call: Pick<CallRecord, 'callId' | 'endReason'> | null,
  callId: string,
  { outgoing }: { outgoing: boolean },
): SystemEndReason => {
  const reason = call?.callId === callId ? call.endReason : null;
  if (!reason || (outgoing && (reason === 'declined' || reason === 'busy'))) return 'remoteEnded';
  return END_REASONS[reason] ?? 'remoteEnded';
};

type Phase = Pick<CallRecord, 'callId' | 'phase'>;

/** What the phone is to be told about a call that was placed or joined here. */
export const outgoingReportVerdict = ({
  prev,
  next,
  mapped,
}: {
  prev: Phase | null;
  next: Phase | null;
  /** The phone knows `next` already. */
  mapped: boolean;
}): 'start' | 'connected' | null => {
  if (!next) return null;
  if (prev?.callId !== next.callId) {
    return !mapped && (next.phase === 'outgoing' || next.phase === 'active') ? 'start' : null;
  }
  return mapped && prev.phase === 'outgoing' && next.phase === 'active' ? 'connected' : null;
};

interface Displayed extends ChatRef {
  title?: string | null;
  avatar?: string | null;
  phone?: string | null;
}

export const outgoingCallDisplay = ({
  chatType,
  chatId,
  title,
  avatar,
  phone,
}: Displayed): OutgoingCallDisplay => {
  const id = `${chatType}:${chatId}`;
  if (chatType === 'group') return { id, displayName: title || 'Групповой звонок' };
  return {
    id,
    displayName: title || 'Звонок',
    ...(avatar && { avatarUrl: avatar }),
    ...(phone && { phoneNumber: phone }),
  };
};

const SEPARATORS = /[\s().\u2010-\u2015\u2212-]/g;

/** Reads what the phone's list of calls has kept of a call: a number, or the `id` of its display. */
export const parseOutgoingHandle = (handle: unknown, handleType: string): RedialTarget | null => {
  if (typeof handle !== 'string') return null;
  if (handleType === 'phoneNumber') {
    const phone = handle.replace(SEPARATORS, '');
    return PHONE.test(phone) ? { kind: 'phone', phone } : null;
  }
  if (handleType !== 'unknown') return null;
  const [, chatType = 'user', digits] = /^(?:(user|group):)?(\d{1,15})$/.exec(handle) ?? [];
  const chatId = Number(digits);
  return chatId > 0 ? { kind: 'chat', chatType: chatType as 'user' | 'group', chatId } : null;
};

/** The phone may drop a call that it has just been told of; only later is an end there the user's. */
export const systemEndMayHangUp = ({
  ours,
  survivedBirth,
}: {
  ours: boolean;
  survivedBirth: boolean;
}) => !ours || survivedBirth;
