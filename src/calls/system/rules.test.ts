/*
 * Exercises the pure rules between the phone's call screen and the app's calls, mostly as tables
 * of input and expected outcome. A ring is read from an event and checked for its addressee, ends
 * and progress are translated for the phone, and handles from its list of calls are read back into
 * chats or numbers. No store or platform is involved, so each row stands alone.
 */
import type { CallRecord } from '../types';
import {
  outgoingCallDisplay,
  outgoingReportVerdict,
  parseOutgoingHandle,
  parseSystemIncomingCall,
  ringAddresseeVerdict,
  systemEndMayHangUp,
  systemEndReasonFor,
} from './rules';

/**
 * Numbers come as texts here, as they do in pushes; '1000.9' is cut to 1000, while the plain
 * number passes as it is.
 */
const metadata = {
  callId: 'a',
  chatType: 'user',
  chatId: '42',
  media: 'video',
  seq: '3',
  createdAt: '1000.9',
  expiresAt: 46_000,
  to: { userId: '1' },
};
const caller = { id: '42', displayName: 'Илья', avatarUrl: '', phoneNumber: '+70000000002' };
/**
 * The id differs from the one in the metadata, to show which wins: the metadata's 'a', with 'b'
 * only as the fallback.
 */
const event = { serverCallId: 'b', caller, metadata };

test('the ring is read from what the push has told the phone', () => {
  expect(parseSystemIncomingCall(event)).toEqual({
    callId: 'a',
    seq: 3,
    chatId: 42,
    chatType: 'user',
    media: 'video',
    from: { userId: 42, name: 'Илья', avatar: null },
    fromPhone: '+70000000002',
    toUserId: 1,
    createdAt: 1000,
    expiresAt: 46_000,
  });
});

test.each([
  [{ metadata: { ...metadata, callId: '' } }, { callId: 'b' }],
  [{ metadata: { ...metadata, chatId: 42.9 } }, { chatId: 42 }],
  [{ metadata: { ...metadata, to: undefined } }, { toUserId: null }],
  [{ caller: { ...caller, phoneNumber: '+7 000 000-00-02' } }, { fromPhone: null }],
  [{ serverCallId: '', metadata: { ...metadata, callId: '' } }, null],
  [{ metadata: { ...metadata, chatId: ' ' } }, null],
  [{ metadata: { ...metadata, seq: true } }, null],
  [{ metadata: { ...metadata, chatType: 'channel' } }, null],
  [{ metadata: { ...metadata, expiresAt: Infinity } }, null],
  [{ metadata: undefined }, null],
  [{ caller: undefined }, null],
  [{ caller: { ...caller, id: 'Илья' } }, null],
])('with %j it is %j', (change, ring) => {
  // The change replaces whole top-level fields, which is why the rows spread metadata and caller
  // themselves.
  const parsed = parseSystemIncomingCall({ ...event, ...change });
  // Rows with a ring name only the fields that matter to them; the rest isn't compared.
  if (ring) expect(parsed).toMatchObject(ring);
  else expect(parsed).toBeNull();
});

test.each([
  [null, 42, 1, true, 'notMine'],
  [null, 42, 1, false, 'undecided'],
  [42, 42, null, false, 'notMine'],
  [1, 42, null, false, 'mine'],
  [1, 42, 1, false, 'mine'],
  [1, 42, 2, false, 'notMine'],
])(
  'for user %s, a ring from %s to %s is (sign-in shown: %s) %s',
  (own, from, to, shown, verdict) => {
    // The caller is compared before the addressee: for user 42 a ring from 42 is 'notMine' even
    // though it names nobody.
    const ring = { from: { userId: from }, toUserId: to };
    expect(ringAddresseeVerdict(ring, own, shown)).toBe(verdict);
  },
);

test.each([
  ['completed', 'remoteEnded', 'remoteEnded'],
  ['declined', 'declinedElsewhere', 'remoteEnded'],
  ['missed', 'unanswered', 'unanswered'],
  ['cancelled', 'unanswered', 'unanswered'],
  ['busy', 'failed', 'remoteEnded'],
  ['failed', 'failed', 'failed'],
  [null, 'remoteEnded', 'remoteEnded'],
])('a call that ended as "%s" ends as "%s" there, one placed here as "%s"', (reason, ring, own) => {
  const call = { callId: 'a', endReason: reason };
  expect(systemEndReasonFor(call, 'a', { outgoing: false })).toBe(ring);
  // For a call placed here, 'declined' and 'busy' are the other side's doing, so both become
  // 'remoteEnded'.
  expect(systemEndReasonFor(call, 'a', { outgoing: true })).toBe(own);
  // The record belongs to another call, so its reason is ignored, whatever it is.
  expect(systemEndReasonFor(call, 'gone', { outgoing: false })).toBe('remoteEnded');
});

type Seen = [string, CallRecord['phase']] | null;

// The type arguments check the phases against CallRecord. A call first seen as active still gives
// 'start', as when joining one, but 'connected' needs an outgoing phase before it and a phone that
// knows the call.
test.each<[Seen, Seen, boolean, string | null]>([
  [null, ['a', 'outgoing'], false, 'start'],
  [null, ['a', 'active'], false, 'start'],
  [['b', 'ended'], ['a', 'outgoing'], false, 'start'],
  [null, ['a', 'active'], true, null],
  [null, ['a', 'incoming'], false, null],
  [['a', 'outgoing'], ['a', 'active'], true, 'connected'],
  [['a', 'outgoing'], ['a', 'active'], false, null],
  [['a', 'incoming'], ['a', 'active'], true, null],
  [['a', 'active'], null, true, null],
])('between %j and %j (known there: %s) the phone is told %s', (before, after, mapped, verdict) => {
  const [prev, next] = [before, after].map((seen) => seen && { callId: seen[0], phase: seen[1] });
  expect(outgoingReportVerdict({ prev, next, mapped })).toBe(verdict);
});

test('a call is shown by its names, and recognised by its id when the user calls back', () => {
  const group = { chatType: 'group', chatId: 15 } as const;
  const user = { chatType: 'user', chatId: 2, avatar: '', phone: null } as const;
  expect(outgoingCallDisplay(group)).toEqual({ id: 'group:15', displayName: 'Групповой звонок' });
  expect(outgoingCallDisplay({ ...user, title: '' })).toEqual({
    id: 'user:2',
    displayName: 'Звонок',
  });
  // The id made for the display must parse back to the same chat, or calling back from the phone's
  // list would fail.
  expect(parseOutgoingHandle('group:15', 'unknown')).toEqual({ kind: 'chat', ...group });
});

// A bare '12' means a user. The second row loses its spaces, brackets, dot and non-breaking hyphen
// before it is matched. Sixteen digits are one too many for a chat id, and a phone number without
// a plus is refused.
test.each([
  ['12', 'unknown', { kind: 'chat', chatType: 'user', chatId: 12 }],
  ['+7 (000) 000\u2011002.0', 'phoneNumber', { kind: 'phone', phone: '+70000000020' }],
  ['0', 'unknown', null],
  ['user:', 'unknown', null],
  ['bot:1', 'unknown', null],
  ['1234567890123456', 'unknown', null],
  ['80000000002', 'phoneNumber', null],
  ['12', 'email', null],
  [12, 'unknown', null],
])('the handle %j (%s) means %j', (handle, type, target) => {
  expect(parseOutgoingHandle(handle, type)).toEqual(target);
});

test('a call that the phone drops at once goes on in the app', () => {
  const mayHangUp = (ours: boolean, survivedBirth: boolean) =>
    systemEndMayHangUp({ ours, survivedBirth });
  // Only an early end of the app's own call is ignored; a ring from outside may be hung up at any
  // time.
  expect([mayHangUp(true, false), mayHangUp(true, true), mayHangUp(false, false)]).toEqual([
    false,
    true,
    true,
  ]);
});
