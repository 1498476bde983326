import { randomUUID } from 'node:crypto';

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
  expect(await anna.ask('callStart', wanted)).toMatchObject({ callId, state: 'ringing' });

  const { data: ring } = await ilya.next<{ seq: number }>('callIncoming');
  expect(ring).toMatchObject({ callId, chatId: ANNA, from: { userId: ANNA } });
  ilya.tell('callRinging', { callId });
  expect((await anna.next('callRinging')).data).toMatchObject({ callId });

  const accepted = await ilya.ask<Started>('callAccept', { callId });
  expect(accepted.seq).toBeGreaterThan(ring.seq);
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
  expect(await ilya.ask('callState', { callId })).toMatchObject({ call: { state: 'ended' } });
  expect(await ilya.ask('getActiveCalls', { chats })).toEqual({ calls: [] });
});

test('a group call goes on until the last one leaves, a ring until its time is up', async () => {
  const [anna, ilya, vera] = await connectAll(ANNA, ILYA, VERA);
  const { callId } = await anna.ask<Started>('callStart', dial(GROUP, 'group'));
  await ilya.ask('callDecline', { callId });
  expect(await vera.ask('callStart', dial(GROUP, 'group'))).toMatchObject({
    callId,
    state: 'active',
  });
  await anna.ask('callHangup', { callId });
  expect(await ilya.ask('callState', { callId })).toMatchObject({
    call: { state: 'active', members: [VERA] },
  });
  // Her device is gone without a word.
  const { calls } = context.server.world;
  calls.get(callId)!.participants.get(VERA)!.heardAt = 0;
  const ended = { callId, reason: 'completed' };
  expect((await ilya.next('callEnded')).data).toMatchObject(ended);

  const unheard = await anna.ask<Started>('callStart', dial(ILYA, 'user'));
  calls.get(unheard.callId)!.expiresAt = 0;
  const missed = { callId: unheard.callId, reason: 'missed' };
  expect((await ilya.next('callEnded')).data).toMatchObject(missed);
});
