/*
 * Drives one-to-one and group calls through connected clients of a test server, from the first
 * ring to history, push messages and entry to the media room. A client sends a request with `ask`
 * and gets its answer, or uses `tell` where none is awaited, and `next` waits for an event the
 * server sends by itself. To avoid waiting for real deadlines, tests reach into
 * `context.server.world` and move times into the past, after which the server must act on its own.
 * `server.faults` makes the media side misbehave until it is cleared.
 */
import { randomUUID } from 'node:crypto';
import { once } from 'node:events';

import { JoinRequest, WrappedJoinRequest } from '@livekit/protocol';
import { WebSocket } from 'ws';

import { parseCallPush } from '@/calls/system/pushes/parseCallPush';

import { serveTests } from './testServer';

const ANNA = 1;
const ILYA = 2;
const VERA = 3;
const GROUP = 50;

const context = serveTests({
  people: [
    { id: ANNA, name: 'Анна Соколова', seenMinutesAgo: 5 },
    { id: ILYA, name: 'Илья Громов', seenMinutesAgo: 60 },
    { id: VERA, name: 'Вера', seenMinutesAgo: 60 },
  ],
  groups: [{ id: GROUP, name: 'Дача', owner: ANNA, members: [ANNA, ILYA, VERA] }],
  channels: [],
  bots: [],
  conversations: [],
});

const connectAll = (...people: number[]) => Promise.all(people.map(context.connect));

interface Started {
  callId: string;
  seq: number;
  state: string;
}

/**
 * Admits a client to the media room. Both fields are typed as strings, yet the server answers null
 * to somebody who is not in the call, so pass on only the grant of a participant.
 */
interface Grant {
  url: string;
  token: string;
}

/**
 * Each use makes a new `clientCallId`, so two calls of `dial` are two separate attempts. To repeat
 * one attempt, keep the object and send it again.
 */
const dial = (chatId: number, chatType: string) => ({
  chatId,
  chatType,
  media: 'audio',
  clientCallId: randomUUID(),
});

test('a call rings, is answered on one device and leaves its line in the chat', async () => {
  const [anna, ilya, tablet] = await connectAll(ANNA, ILYA, ILYA);
  const wanted = dial(ILYA, 'user');
  const { callId } = await anna.ask<Started>('callStart', wanted);
  // The repeated request has the same `clientCallId`, so it yields the first call again and not a
  // second one.
  expect(await anna.ask('callStart', wanted)).toMatchObject({ callId, state: 'ringing' });

  const { data: ring } = await ilya.next<{ seq: number }>('callIncoming');
  // Each side names a chat after the other person: Anna dialled ILYA, but for Ilya the chat is
  // ANNA.
  expect(ring).toMatchObject({ callId, chatId: ANNA, from: { userId: ANNA } });
  ilya.tell('callRinging', { callId });
  expect((await anna.next('callRinging')).data).toMatchObject({ callId });

  const accepted = await ilya.ask<Started>('callAccept', { callId });
  // `seq` grows as the call moves on, so the answer to the accept must be above that of the ring.
  expect(accepted.seq).toBeGreaterThan(ring.seq);
  // The tablet belongs to Ilya too and is told as well, since it was ringing along with the device
  // that answered.
  for (const client of [anna, tablet]) {
    expect((await client.next('callAccepted')).data).toMatchObject({ by: { userId: ILYA } });
  }
  expect(await tablet.ask('callAccept', { callId })).toEqual({ error: 'ALREADY_ACCEPTED' });
  const chats = [{ chatId: ANNA, chatType: 'user' }];
  expect(await ilya.ask('getActiveCalls', { chats })).toMatchObject({
    calls: [{ ...chats[0], callId, participants: [ANNA, ILYA] }],
  });

  await anna.ask('callHangup', { callId });
  expect((await ilya.next('callEnded')).data).toMatchObject({ callId, reason: 'completed' });
  expect((await ilya.next('message')).data).toMatchObject({
    message: { from: ANNA, attachments: [{ type: 'call', outcome: 'completed' }] },
  });
  // An ended call can still be looked up by its id, although it has left the list of active ones.
  expect(await ilya.ask('callState', { callId })).toMatchObject({ call: { state: 'ended' } });
  expect(await ilya.ask('getActiveCalls', { chats })).toEqual({ calls: [] });
});

test('a group call goes on until the last one leaves, a ring until its time is up', async () => {
  const [anna, ilya, vera] = await connectAll(ANNA, ILYA, VERA);
  const { callId } = await anna.ask<Started>('callStart', dial(GROUP, 'group'));
  await ilya.ask('callDecline', { callId });
  // Vera dials with a `clientCallId` of her own, but the group already has a call, so she joins
  // that one. Ilya's decline has not ended it.
  expect(await vera.ask('callStart', dial(GROUP, 'group'))).toMatchObject({
    callId,
    state: 'active',
  });
  await anna.ask('callHangup', { callId });
  // Ilya may ask for the state without taking part, but gets no way into the room.
  expect(await ilya.ask('callState', { callId })).toMatchObject({
    call: { state: 'active', members: [VERA] },
    url: null,
  });
  // Her device is gone without a word.
  const { calls } = context.server.world;
  // A last sign of life at 0 is long out of date, so the server drops Vera by itself. She was the
  // last member, which ends the call.
  calls.get(callId)!.participants.get(VERA)!.heardAt = 0;
  const ended = { callId, reason: 'completed' };
  expect((await ilya.next('callEnded')).data).toMatchObject(ended);
  // He has missed what the others had.
  for (const [client, outcome] of [
    [vera, 'completed'],
    [ilya, 'missed'],
  ] as const) {
    // Peer and caller are the same for both; only the outcome depends on who asks.
    const entry = { callId, outcome, peerId: GROUP, callerId: ANNA };
    expect(await client.ask('callHistory', { limit: 1 })).toMatchObject({ entries: [entry] });
  }

  const unheard = await anna.ask<Started>('callStart', dial(ILYA, 'user'));
  // Puts the end of the ringing into the past, so the call ends as missed without a real wait.
  calls.get(unheard.callId)!.expiresAt = 0;
  const missed = { callId: unheard.callId, reason: 'missed' };
  expect((await ilya.next('callEnded')).data).toMatchObject(missed);
});

test('whoever talks is busy for others and for their own second device', async () => {
  const [anna, ilya, tablet, vera] = await connectAll(ANNA, ILYA, ILYA, VERA);
  const { callId } = await anna.ask<Started>('callStart', dial(ILYA, 'user'));
  await ilya.ask('callAccept', { callId });

  // The call to a busy person is created first, with its own id, and then ended; the refusal does
  // not come in the answer.
  const second = await vera.ask<Started>('callStart', dial(ILYA, 'user'));
  expect((await vera.next('callEnded')).data).toMatchObject({
    callId: second.callId,
    reason: 'busy',
  });
  // Ilya's own second device is refused in the answer itself, which names the call that keeps him
  // busy.
  expect(await tablet.ask('callStart', dial(VERA, 'user'))).toEqual({ error: 'BUSY', callId });

  // The tablet may take the call over, which goes on over the media server then.
  expect(await tablet.ask('callStart', dial(ANNA, 'user'))).toMatchObject({
    ...{ callId, state: 'active', mediaMode: 'sfu', token: expect.any(String) },
  });
  expect((await ilya.next('callParticipantRemoved')).data).toMatchObject({ userId: ILYA });
  // The tablet holds the call now, so a late hangup from the replaced device must not take Ilya
  // out of it. That device merely gets no token.
  await ilya.ask('callHangup', { callId });
  expect(await ilya.ask('callState', { callId })).toMatchObject({
    ...{ call: { state: 'active', members: [ANNA, ILYA] }, token: null },
  });
});

test('a call whose other side has vanished gives way to a new one', async () => {
  const [anna, ilya] = await connectAll(ANNA, ILYA);
  const lost = await anna.ask<Started>('callStart', dial(ILYA, 'user'));
  await ilya.ask('callAccept', { callId: lost.callId });
  // The listener has to be there before `close()`, or the disconnect could pass unheard.
  const gone = new Promise((resolve) => ilya.socket.once('disconnect', resolve));
  ilya.close();
  await gone;
  // The server notices the lost line in its own time. Dialling again before that would test a call
  // to somebody who still seems to be online.
  await vi.waitFor(() => expect(context.server.world.people.get(ILYA)?.online).toBe(false));

  const phone = await context.connect(ILYA);
  const fresh = await anna.ask<Started>('callStart', dial(ILYA, 'user'));
  expect(fresh).toMatchObject({ state: 'ringing' });
  expect((await phone.next('callIncoming')).data).toMatchObject({ callId: fresh.callId });
  expect(await anna.ask('callState', { callId: lost.callId })).toMatchObject({
    call: { state: 'ended' },
  });
});

test('nobody is left waiting for an app that came back and knows nothing of its call', async () => {
  const [anna, ilya] = await connectAll(ANNA, ILYA);
  const { callId } = await anna.ask<Started>('callStart', dial(ILYA, 'user'));
  await ilya.ask('callAccept', { callId });
  // Closing the engine beneath the socket looks like a lost connection, after which socket.io
  // reconnects by itself; a plain disconnect would stay closed.
  ilya.socket.io.engine.close();
  await ilya.next('start');
  // Ilya is online again but gives no sign for this call. Taking a minute off `heardAt` makes that
  // silence long enough for the server to end it.
  context.server.world.calls.get(callId)!.participants.get(ILYA)!.heardAt -= 60_000;
  expect((await anna.next('callEnded')).data).toMatchObject({ callId, reason: 'completed' });
});

test('phones ring by push and over the socket, and stop wherever it is answered', async () => {
  const { server } = context;
  const pushed: [string, Record<string, string>][] = [];
  // Has to be replaced before the call starts, so that the ring is recorded and not sent. `void`
  // drops the new length that `push` returns.
  server.pushes.send = (token, { data }) =>
    void pushed.push([token, data as Record<string, string>]);
  for (const device of ['phone', 'tablet']) {
    server.world.pushDevices.set(device, { deviceToken: device, receiver: ILYA });
  }
  const anna = await context.connect(ANNA);
  const { callId } = await anna.ask<Started>('callStart', dial(ILYA, 'user'));
  const [[, ring]] = pushed;
  expect(pushed.map(([token]) => token)).toEqual(['phone', 'tablet']);
  expect(ring.messageType).toBe('incomingCall');
  // The payload goes through the app's own parser, so a change of its form on either side fails
  // here.
  expect(parseCallPush(ring)).toMatchObject({
    event: {
      serverCallId: callId,
      caller: { id: String(ANNA) },
      metadata: { to: { userId: ILYA } },
    },
  });

  // The push has started the app.
  const ilya = await context.connect(ILYA);
  // Whoever connects while a call is still ringing is told of it at once, without a new
  // `callStart`.
  expect((await ilya.next('callIncoming')).data).toMatchObject({ callId });
  // Forgets the ring pushes, so that the comparison below sees only what the answer has caused.
  pushed.length = 0;
  await ilya.ask('callAccept', { callId });
  // `cancelCall` is a JSON text and is compared as such, so even a blank inside it would count as
  // a difference.
  const cancelled = { messageType: 'cancelCall', cancelCall: `{"serverCallId":"${callId}"}` };
  expect(pushed).toEqual([
    ['phone', cancelled],
    ['tablet', cancelled],
  ]);
});

test('only those who take part may join the room of a call', async () => {
  const { server } = context;
  const [anna, ilya, vera] = await connectAll(ANNA, ILYA, VERA);
  server.faults.calls.refusesMedia = true;
  const refused = await anna.ask<Started>('callStart', dial(GROUP, 'group'));
  // Without media the call still comes into being and has an id, which the others use below.
  expect(refused).toMatchObject({ url: null, token: null, mediaError: true });
  server.faults.clear();

  const { callId } = refused;
  const joined = await vera.ask<Grant>('callAccept', { callId });
  const mayJoin = async ({ url, token }: Grant) => {
    // Replaces the first `ws` only, which suits both schemes: `ws:` becomes `http:` and `wss:`
    // becomes `https:`.
    const address = `${url.replace('ws', 'http')}/rtc/v1/validate?access_token=${token}`;
    return (await fetch(address)).ok;
  };
  expect(await mayJoin(joined)).toBe(true);
  expect(await mayJoin({ ...joined, token: `${joined.token}x` })).toBe(false);
  // A token that lives 0 ms has expired by the time it is used. The fault must be cleared before
  // `lasting` is fetched, or that would fail for the same reason.
  server.faults.calls.grantLifeMs = 0;
  expect(await mayJoin(await vera.ask<Grant>('callState', { callId }))).toBe(false);

  // Taking part is not enough to remove others. Anna both started the call and owns the group, so
  // this test does not tell which of the two gives her the right.
  expect(await vera.ask('callRemoveParticipant', { callId, userId: ANNA })).toEqual({
    error: 'FORBIDDEN',
  });
  server.faults.clear();
  const lasting = await vera.ask<Grant>('callState', { callId });
  // Proves the token good before the removal, so its refusal afterwards can only come from the
  // removal and not from its age.
  expect(await mayJoin(lasting)).toBe(true);
  expect(await anna.ask('callRemoveParticipant', { callId, userId: VERA })).toEqual({});
  expect((await vera.next('callParticipantRemoved')).data).toMatchObject({ userId: VERA });
  expect(await vera.ask('callState', { callId })).toMatchObject({ token: null });
  expect(await mayJoin(lasting)).toBe(false);
  expect(await vera.ask('callStart', dial(GROUP, 'group'))).toEqual({ error: 'FORBIDDEN' });
  expect(await ilya.ask('callState', { callId })).toMatchObject({ call: { members: [ANNA] } });
});

test('whoever comes back alone, before their lost line was noticed, is where the others come', async () => {
  const [anna, ilya] = await connectAll(ANNA, ILYA);
  const started = await anna.ask<Started & Grant>('callStart', dial(GROUP, 'group'));
  const { callId } = started;
  const wanted = new WrappedJoinRequest({ joinRequest: new JoinRequest().toBinary() });
  const request = Buffer.from(wanted.toBinary()).toString('base64url');
  // Resolves with the first message from the server. The sockets are not closed here, so Anna's
  // first one is still open when she enters again.
  const enter = ({ url, token }: Grant) =>
    once(new WebSocket(`${url}/rtc/v1?access_token=${token}&join_request=${request}`), 'message');
  await enter(started);
  await enter(started);
  await enter(await ilya.ask<Grant>('callAccept', { callId }));
  const { peers } = context.server.rooms.open.get(callId)!;
  // Anna entered twice but counts once: the list is ANNA, ILYA and not ANNA, ANNA, ILYA.
  expect([...peers.values()].map(({ userId }) => userId)).toEqual([ANNA, ILYA]);
});
