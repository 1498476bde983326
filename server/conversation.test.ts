/*
 * Checks messaging end to end: devices connect to a test server that is filled from `content`, and
 * act as clients do. `ask` waits for an answer, `tell` doesn't, and `next` takes the next event of
 * a type out of `events`. What is left in `events` at the end of a test is therefore what came too
 * often. `context.server` speaks, resolves media or causes faults without a client. Exact counts
 * and histories hold only if each test starts from `content` afresh.
 */
import { randomUUID } from 'node:crypto';

import type { Message } from '@/messages/types';

import type { Content } from './content/types';
import { serveTests } from './testServer';

const ANNA = 1;
const ILYA = 2;
const VERA = 3;
const GROUP = 50;

/**
 * Handles, the `answers` flag and the group's members matter to the tests below. No conversations
 * are given, so a test counts just the messages that it makes itself.
 */
const content: Content = {
  people: [
    { id: ANNA, phone: '+70000000001', name: 'Анна Соколова', handle: 'anna_s', seenMinutesAgo: 5 },
    { id: ILYA, phone: '+70000000002', name: 'Илья Громов', seenMinutesAgo: 60 },
    { id: VERA, name: 'Вера', seenMinutesAgo: 60, answers: true },
  ],
  groups: [{ id: GROUP, name: 'Дача', owner: ANNA, members: [ANNA, ILYA, VERA] }],
  channels: [],
  bots: [],
  conversations: [],
};

const context = serveTests(content);
const { connect } = context;

/**
 * Each call draws a new `localId`, so a message that is to be sent again must be kept and reused,
 * not built anew. `more` is spread last and may override the other fields.
 */
const letter = (text: string, addressee: object, more: object = {}) => ({
  message: { ...addressee, text, localId: randomUUID(), ...more },
});

interface Arrival {
  chatId: number;
  message: Message;
  users: Record<number, { name: string }>;
}

// Anna has two devices here. The one that writes gets an answer, the other a copy as an event, and
// Ilya his own arrival.
test('two people talk, and each device learns of everything once', async () => {
  const [phone, tablet, ilya] = await Promise.all([ANNA, ANNA, ILYA].map(connect));
  ilya.tell('subscribeChats', { data: { list: [{ chatId: ANNA, chatType: 'user' }] } });

  const reply = await phone.ask('message', letter('Ты <где>?', { to: ILYA }));
  const echo = await tablet.next<Arrival>('message');
  // A one-to-one chat is named after the other side: the same message has `chatId` ILYA for Anna's
  // tablet and ANNA for Ilya.
  expect(echo.data).toMatchObject({ chatId: ILYA, message: { id: reply.id, unread: true } });
  const arrival = await ilya.next<Arrival>('message');
  expect(arrival.data).toMatchObject({
    chatId: ANNA,
    message: { id: reply.id, order: reply.order, text: 'Ты &lt;где&gt;?', unread: true },
    users: { [ANNA]: { name: 'Анна Соколова' } },
  });

  phone.tell('typing', { chatId: ILYA, chatType: 'user' });
  expect(await ilya.next('typing')).toMatchObject({ userId: ANNA, chatId: ANNA });

  ilya.tell('readChat', { chatId: ANNA, chatType: 'user' });
  expect((await phone.next('readmark')).data).toEqual([reply.id]);
  expect(await ilya.ask('getUnread')).toMatchObject({ total: 0, items: {} });

  await phone.ask('messageEdit', { messageId: reply.id, text: 'Ты дома?' });
  const edit = { chatId: ANNA, messageId: reply.id, text: 'Ты дома?' };
  expect((await ilya.next('messageWasEdited')).data).toMatchObject(edit);
  // Ilya didn't write the message, so his request is refused; the same request from Anna then
  // succeeds.
  expect(await ilya.ask('messageDelete', { messageId: reply.id })).toMatchObject({ status: false });
  await phone.ask('messageDelete', { messageId: reply.id });
  expect((await ilya.next('messageWasDeleted')).data).toMatchObject({ messageId: reply.id });

  const history = { fromMessageId: 0, limit: 50, withoutDeleted: true, reactions: true };
  expect(await ilya.ask('getChatHistory', { chatId: ANNA, chatType: 'user', ...history })).toEqual(
    [],
  );
  // The only arrival was taken by `next` above, so anything found here would be a second copy.
  expect(ilya.events.filter(({ type }) => type === 'message')).toEqual([]);
});

test('the answer to a new message comes after its copy or before it', async () => {
  const anna = await connect(ANNA);
  const arrivals: string[] = [];
  // Both the copy and the answer write into one list, which shows their order; `next` and `ask`
  // alone would hide it.
  anna.socket.on('message', ({ type }) => type === 'message' && arrivals.push('copy'));
  for (const text of ['Раз', 'Два']) {
    const message = { type: 'message', ...letter(text, { to: ILYA }) };
    anna.socket.emit('message', message, () => arrivals.push('answer'));
    // A round trip before the next message, so that the copy and the answer of this one are both
    // listed first.
    await anna.ask('getDrafts');
  }
  // The first message brings its copy before the answer, the second the other way round. The order
  // is compared exactly, so the server has to alternate in a predictable way.
  expect(arrivals).toEqual(['copy', 'answer', 'answer', 'copy']);
});

test('a message sent again after its answer got lost stays one message', async () => {
  const [anna, ilya] = await Promise.all([ANNA, ILYA].map(connect));
  // Built once and sent twice, so both sendings carry the same `localId`.
  const sent = letter('Один раз', { toRoom: GROUP });

  context.server.faults.dropAnswers('message');
  // The answer never comes, so the timeout of 100 ms turns the wait into a rejection. The message
  // itself has been taken in all the same.
  const lost = anna.socket.timeout(100).emitWithAck('message', { type: 'message', ...sent });
  await expect(lost).rejects.toThrow();
  context.server.faults.clear();
  const again = await anna.ask('message', sent);

  const { data } = await ilya.next<Arrival>('message');
  // Ilya's one copy has the id that the second sending was answered with, so the repeat was
  // matched to the first message.
  expect(data.message.id).toBe(again.id);
  // One more round trip gives a second copy time to arrive before `events` is searched.
  await ilya.ask('getUnread');
  expect(ilya.events.filter(({ type }) => type === 'message')).toEqual([]);
});

test('people who answer come online, read and type first', async () => {
  const anna = await connect(ANNA);
  anna.tell('subscribeOnline', { data: [VERA] });
  anna.tell('subscribeRoom', { chatId: VERA, chatType: 'user' });
  // Vera starts offline, as she was seen an hour ago. This status has to be taken first, or the
  // `next` after the message would return it instead of the 1.
  expect((await anna.next('online')).data).toMatchObject({ userId: VERA, status: 0 });

  const { id } = await anna.ask('message', letter('Привет!', { to: VERA }));
  expect((await anna.next('online')).data).toMatchObject({ userId: VERA, status: 1 });
  expect((await anna.next('readmark')).data).toEqual([id]);
  expect(await anna.next('typing')).toMatchObject({ userId: VERA, chatId: VERA });
});

test('a mention counts as one, by list or by handle', async () => {
  const ilya = await connect(ILYA);
  context.server.say(ANNA, { chatId: GROUP, chatType: 'group' }, 'Всем привет');
  // Covers the name at the start of the text below: four characters from offset 0.
  const mentions = [{ userId: ILYA, offset: 0, length: 4 }];
  const named = context.server.say(
    ANNA,
    { chatId: GROUP, chatType: 'group' },
    { text: 'Илья, ты едешь?', mentions },
  );
  expect((await ilya.next('unreadUpdate')).data).toMatchObject({
    messages: [{ chatId: GROUP, id: named.id, hasRef: true }],
  });
  // No list of mentions this time: the server has to find Anna by the handle given in `content`.
  await ilya.ask('message', letter('Спроси @anna_s', { toRoom: GROUP }));

  const anna = await connect(ANNA);
  const unread = await anna.ask('getUnread');
  // Two of the group's three messages are Anna's own and don't count for her; Ilya's is the one
  // left.
  expect(unread).toMatchObject({ total: 1, chatsGroups: 1 });
  expect(unread.refMessageIds).toHaveLength(1);
});

test('a video that is ready later reaches everybody who has the message', async () => {
  const { server } = context;
  const [anna, ilya] = await Promise.all([ANNA, ILYA].map(connect));
  const video = { type: 'video', id: 7, url: null } as const;
  const chat = { chatId: ILYA, chatType: 'user' } as const;
  const { id: messageId } = server.say(ANNA, chat, { text: '', attachments: [video] });
  // Type and id stay the same and only `url` changes from null, so the attachment is still
  // recognizable as the one sent before.
  const attachments = [{ ...video, url: '/media/video-7.mp4' }];
  server.resolveMedia(messageId, attachments);

  for (const client of [anna, ilya]) {
    const event = await client.next('messageAttachmentHappened');
    expect(event.data).toEqual({ messageId, attachments });
  }
  const page = { fromMessageId: 0, limit: 50, withoutDeleted: true, reactions: true };
  // The history must hold the ready video too, for clients that connect after the event. The list
  // of one also shows that no second message was made.
  expect(await anna.ask('getChatHistory', { ...chat, ...page })).toMatchObject([{ attachments }]);
});

interface Diff {
  messages: Message[];
  hasMore: boolean;
  resetRequired?: boolean;
}

test('sync goes on from the cursor without a gap, a repeat or a needless reset', async () => {
  const chat = { chatId: ILYA, chatType: 'user' } as const;
  const written = Array.from({ length: 250 }, (_, n) => context.server.say(ANNA, chat, `${n}`));
  const anna = await connect(ANNA);
  const sync = async (sinceOrder: number) =>
    (await anna.ask<Diff[]>('sync', { chats: [{ ...chat, sinceOrder }], limit: 100 }))[0];

  const seen: number[] = [];
  // Starts at the first message, which therefore isn't sent again: 249 of the 250 are expected.
  let cursor = written[0].order;
  for (let hasMore = true; hasMore;) {
    const diff = await sync(cursor);
    seen.push(...diff.messages.map(({ id }) => id));
    // The cursor moves to the highest order on the page, wherever it stands there. A page without
    // messages would give -Infinity, so `hasMore` may be true only beside messages.
    cursor = Math.max(...diff.messages.map(({ order = 0 }) => order));
    hasMore = diff.hasMore;
  }
  // Comparing the whole list of ids finds a gap, a repeat and a wrong order at once.
  expect(seen).toEqual(written.slice(1).map(({ id }) => id));

  // With the newest message deleted, the cursor is past everything that is left. That alone must
  // not call for a reset; a cursor 1000 further on, which the server never gave out, must.
  await anna.ask('messageDelete', { messageId: seen.at(-1) });
  expect(await sync(cursor)).toMatchObject({ messages: [], hasMore: false });
  expect(await sync(cursor + 1000)).toMatchObject({ resetRequired: true });
});

test('a thousand chats arrive newest first, each of them once', async () => {
  for (let id = 1000; id < 2000; id++) {
    // Copies of Vera under new ids, since a writer has to exist in the world before `say`.
    context.server.world.people.set(id, { ...context.server.world.people.get(VERA)!, id });
    context.server.say(id, { chatId: ANNA, chatType: 'user' }, 'Привет');
  }
  const anna = await connect(ANNA);
  const flags = { withChannels: true, withBots: true, noGroupUsers: true, noGroupMembers: true };
  const request = { ...flags, noPublic: 0, noPrefetch: false };
  type Page = { items: { id: number; order: number }[] };

  const items = (await anna.ask<Page>('getGroupsAndContacts', request)).items;
  // The first page is the answer, the others follow as events. A repeated chat would end the loop
  // too early, which the count of different ids below reveals.
  while (items.length < 1001)
    items.push(...(await anna.next<Page>('groupsAndContacts')).data.items);
  // The thousand writers and the group from `content`.
  expect(new Set(items.map(({ id }) => id)).size).toBe(1001);
  expect(items).toEqual([...items].sort((a, b) => b.order - a.order));
  // Person 1999 wrote last, so that chat leads the list.
  expect(items[0].id).toBe(1999);
});

test('the server misbehaves as it is told, and stops when told', async () => {
  const { faults } = context.server;
  const anna = await connect(ANNA);

  faults.refuseNext('getDrafts', ['INTERNAL'], { retryable: true });
  expect(await anna.ask('getDrafts')).toEqual({
    status: false,
    errors: ['INTERNAL'],
    retryable: true,
  });
  // Only one request was to be refused, so the same one now gets its usual answer.
  expect(await anna.ask('getDrafts')).toEqual([]);

  faults.holdAnswers('getDrafts');
  const held = anna.ask('getDrafts');
  // The held request can't win the race, so the result with `total` shows that other requests are
  // still answered.
  expect(await Promise.race([held, anna.ask('getUnread')])).toMatchObject({ total: 0 });
  faults.releaseAnswers('getDrafts');
  expect(await held).toEqual([]);

  faults.repeat('message');
  context.server.say(ILYA, { chatId: ANNA, chatType: 'user' }, 'Дважды');
  const [first, second] = [
    await anna.next<Arrival>('message'),
    await anna.next<Arrival>('message'),
  ];
  expect(second).toEqual(first);

  faults.latencyMs = 100;
  const asked = performance.now();
  await anna.ask('getUnread');
  // The limit is a little under the 100 ms set, which leaves room for inexact timers.
  expect(performance.now() - asked).toBeGreaterThan(90);

  // Lifts the delay and the repeating first, so that the cut is the only fault at work.
  faults.clear();
  faults.cut(ANNA);
  await anna.next('start');
  expect(await anna.ask('getDrafts')).toEqual([]);
});
