/*
 * Feeds payloads to parseCallPush and compares the whole result. The first table gives one ring in
 * three shapes and expects the same event from each. The second test adds the optional fields, and
 * the last table sets payloads that yield null beside cancellations that are read.
 */
import { parseCallPush } from './parseCallPush';

const caller = { id: '42', displayName: 'Илья' };
const ring = { serverCallId: 'a', caller };
const push = (incomingCall: unknown) => ({ messageType: 'incomingCall', incomingCall });

test.each([
  ['a text as a whole', JSON.stringify(push(ring))],
  [
    'texts within, names in the other way',
    {
      message_type: 'incoming_call',
      incoming_call: JSON.stringify({ ...ring, caller: JSON.stringify(caller) }),
    },
  ],
  ['records', push({ ...ring, hasVideo: 'true', startedAt: '', eventId: '', metadata: [] })],
])('a ring may come as %s', (_, payload) => {
  // In the last row the text 'true' isn't the boolean true, so hasVideo is false; an empty
  // startedAt and an array as metadata are left out, and an empty eventId gives way to
  // serverCallId.
  expect(parseCallPush(payload)).toEqual({
    kind: 'incoming',
    event: { eventId: 'a', serverCallId: 'a', hasVideo: false, caller },
  });
});

test('a ring keeps what the app needs later, and names a caller without a name', () => {
  const more = { eventId: 'e', hasVideo: true, startedAt: 'now', metadata: '{"seq":1}' };
  expect(parseCallPush(push({ ...ring, ...more, caller: { id: '42', avatarUrl: 'x' } }))).toEqual({
    kind: 'incoming',
    event: {
      ...more,
      serverCallId: 'a',
      metadata: { seq: 1 },
      caller: { id: '42', displayName: 'Входящий звонок', avatarUrl: 'x' },
    },
  });
});

test.each([
  ['', null],
  ['[]', null],
  [{ id: '5', type: 'user', messageId: '7' }, null],
  [push({ ...ring, serverCallId: '' }), null],
  [push({ ...ring, caller: { id: 42 } }), null],
  [{ ...push(ring), messageType: '' }, null],
  [{ messageType: 'cancelCall', cancelCall: '{}' }, null],
  [{ messageType: 'cancelCall', cancelCall: '{"serverCallId":"a"}' }, 'a'],
  [{ message_type: 'cancel_call', cancel_call: { serverCallId: 'a' } }, 'a'],
])('%j calls off %j', (payload, serverCallId) => {
  // A null in the table short-circuits and is itself the expected result, so one column serves
  // both outcomes.
  expect(parseCallPush(payload)).toEqual(serverCallId && { kind: 'cancel', serverCallId });
});
