/*
 * Turns an untyped push into an incoming call, a cancellation or null. The payload and the records
 * nested in it may be JSON texts, so each goes through asPushRecord before its fields are read.
 * The type picks the branch; a ring then needs a call id, a caller and the caller's id, while its
 * other fields fall back or are left out.
 */
import { asAnyRecord, asFilledText, asJsonOf, eitherOf } from '@/lib/readers';
import type { IncomingCallEvent } from '@/platform/calls/callScreen.types';

export type CallPushEvent =
  { kind: 'incoming'; event: IncomingCallEvent } | { kind: 'cancel'; serverCallId: string };

type Fields = Record<string, unknown>;

/** The values of pushes travel as texts, those that are records, too. */
const asPushRecord = eitherOf(asAnyRecord, asJsonOf(asAnyRecord));

/** Senders write names in one of two ways. */
const either = (fields: Fields, name: string, otherName: string) =>
  fields[name] ?? fields[otherName];

/**
 * Typed as unknown[] so that includes accepts a type nobody has checked yet.
 */
const RINGS: unknown[] = ['incomingCall', 'incoming_call'];
const CANCELS: unknown[] = ['cancelCall', 'cancel_call'];

const toEvent = (ring: Fields): IncomingCallEvent | null => {
  const serverCallId = asFilledText(ring.serverCallId);
  const caller = asPushRecord(ring.caller);
  const id = asFilledText(caller?.id);
  if (!serverCallId || !caller || !id) return null;
  // A missing or empty text is falsy here, so the spreads below add no key for it instead of an
  // undefined one.
  const startedAt = asFilledText(ring.startedAt);
  const avatarUrl = asFilledText(caller.avatarUrl);
  const metadata = asPushRecord(ring.metadata);
  return {
    eventId: asFilledText(ring.eventId) ?? serverCallId,
    serverCallId,
    hasVideo: ring.hasVideo === true,
    ...(startedAt && { startedAt }),
    caller: {
      id,
      displayName: asFilledText(caller.displayName) ?? 'Входящий звонок',
      ...(avatarUrl && { avatarUrl }),
    },
    ...(metadata && { metadata }),
  };
};

/** Null for all other pushes. */
export const parseCallPush = (payload: unknown): CallPushEvent | null => {
  const push = asPushRecord(payload);
  if (!push) return null;
  const type = either(push, 'messageType', 'message_type');
  if (CANCELS.includes(type)) {
    const cancel = asPushRecord(either(push, 'cancelCall', 'cancel_call'));
    const serverCallId = asFilledText(cancel?.serverCallId);
    return serverCallId ? { kind: 'cancel', serverCallId } : null;
  }
  // False for any other type; that and an unreadable ring both end as null below.
  const ring = RINGS.includes(type) && asPushRecord(either(push, 'incomingCall', 'incoming_call'));
  const event = ring ? toEvent(ring) : null;
  return event && { kind: 'incoming', event };
};
