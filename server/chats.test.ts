/*
 * Covers what happens to messages and chats between several people and several devices of one
 * person: reactions, scheduling, blocking, deletion, pins, unread counts and settings. Tests put
 * messages in place with `context.server.say`, act through `ask` or `tell`, and then check both
 * the answer and the events that reach the others. `next` waits for an event and takes it out of
 * `events`, so a filter over that list shows only what nobody has awaited. This is how the tests
 * prove that a device was not told something.
 */
import { randomUUID } from 'node:crypto';

import type { Message } from '@/messages/types';

import type { Content } from './content/types';
import { serveTests } from './testServer';

const ANNA = 1;
const ILYA = 2;
const VERA = 3;
const GROUP = 50;
const CHANNEL = 70;

const content: Content = {
  people: [
    { id: ANNA, name: 'Анна Соколова', seenMinutesAgo: 5 },
    { id: ILYA, name: 'Илья Громов', seenMinutesAgo: 60 },
    { id: VERA, name: 'Вера', seenMinutesAgo: 60 },
  ],
  groups: [{ id: GROUP, name: 'Дача', owner: ANNA, members: [ANNA, ILYA, VERA] }],
  channels: [
    { id: CHANNEL, title: 'Карты', description: '', owner: ANNA, subscribers: [ILYA, VERA] },
  ],
  bots: [],
  conversations: [],
};

const context = serveTests(content);
const { connect } = context;

/**
 * The dialogue of Anna and Ilya has two names: Ilya calls it `withAnna` and Anna calls it
 * `withIlya`. Answers and events use the name that fits whoever receives them.
 */
const withAnna = { chatId: ANNA, chatType: 'user' } as const;
const withIlya = { chatId: ILYA, chatType: 'user' } as const;
const group = { chatId: GROUP, chatType: 'group' } as const;

/**
 * Every letter gets its own `localId`, so sending the same text twice makes two messages.
 */
const letter = (text: string, addressee: object) => ({
  message: { ...addressee, text, localId: randomUUID() },
});

/**
 * Schedule dates are whole seconds since 1970, not the milliseconds of `Date.now()`.
 */
const inSeconds = (seconds: number) => Math.floor(Date.now() / 1000) + seconds;

const history = { fromMessageId: 0, limit: 50, withoutDeleted: true, reactions: true };

test('everybody sees how many reacted, and who; nobody gives more than three', async () => {
  const [anna, ilya, vera] = await Promise.all([ANNA, ILYA, VERA].map(connect));
  const { id: messageId } = context.server.say(ANNA, group, 'Едем?');
  const react = (client: typeof anna, reactionName: string) =>
    client.ask('setMessageReaction', { messageId, reactionName, mode: 'toggle' });

  await react(vera, 'love');
  // The event goes to everybody and so has only the counts; a person's own reactions come with the
  // history or with the answer to the request.
  expect((await ilya.next('messageWasReacted')).data).toEqual({
    messageId,
    reactions: { love: 1 },
    reactionsOrder: ['love'],
  });
  // Awaited one by one, since the order decides which is one too many: `sad` is Ilya's fourth and
  // has no effect. With Vera's, `love` stands at 2.
  for (const reaction of ['like', 'love', 'lol', 'sad']) await react(ilya, reaction);
  const summary = {
    reactions: { love: 2, like: 1, lol: 1 },
    userReactions: ['like', 'love', 'lol'],
  };
  const [message] = await ilya.ask<Message[]>('getChatHistory', { ...group, ...history });
  expect(message).toMatchObject(summary);
  // The mode is `toggle`, so the same reaction given again is taken back.
  expect(await react(ilya, 'like')).toMatchObject({
    reactions: { love: 2, lol: 1 },
    userReactions: ['love', 'lol'],
  });

  const page = { messageId, offset: 0, limit: 50, reaction: 'love' };
  expect(await anna.ask('getMessageReactors', page)).toMatchObject({
    status: true,
    items: [
      { userId: ILYA, name: 'Илья Громов', reaction: 'love' },
      { userId: VERA, reaction: 'love' },
    ],
    hasMore: false,
  });
});

test('a comment thread has the reactions of its post', async () => {
  const [anna, ilya] = await Promise.all([ANNA, ILYA].map(connect));
  const post = context.server.say(ANNA, { chatId: CHANNEL, chatType: 'channel' }, 'Новая карта');
  // The comments under a post form a chat of their own, addressed by the id of the post.
  const thread = { chatId: post.id, chatType: 'external-resource' };

  await ilya.ask('setChatReaction', { ...thread, reactionName: 'like' });
  // A thread takes one reaction from each person, so `love` replaces `like`, unlike the three
  // allowed on a message.
  expect(await ilya.ask('setChatReaction', { ...thread, reactionName: 'love' })).toMatchObject({
    reactions: { love: 1 },
    userReaction: 'love',
  });
  const unknown = { ...thread, chatId: 999_999 };
  // An unknown thread still takes its place in the answer, which keeps the order of the list.
  expect(await anna.ask('getChatReactionsMulti', { list: [unknown, thread] })).toMatchObject([
    {},
    { reactions: { love: 1 }, userReactions: [] },
  ]);
  await ilya.ask('setChatReaction', { ...thread, reactionName: null });
  expect(await anna.ask('getChatReactions', thread)).toMatchObject({ reactions: {} });
});

test('a scheduled message can be changed, goes out in its time, and all devices hear of it', async () => {
  const [phone, tablet, ilya] = await Promise.all([ANNA, ANNA, ILYA].map(connect));
  const schedule = (text: string, scheduleDate: number) =>
    phone.ask('message', { ...letter(text, { to: ILYA }), scheduleDate });

  expect(await schedule('Поздно', inSeconds(-1))).toMatchObject({ errors: ['SCHEDULE_DATE_PAST'] });
  const { scheduledId } = await schedule('С днём рождения', inSeconds(60));
  const { scheduledId: cancelled } = await schedule('Не надо', inSeconds(60));
  // Scheduled messages belong to the person, not to the device, so the tablet may change what the
  // phone has planned.
  await tablet.ask('editScheduledMessage', { scheduledId, text: 'С юбилеем!' });
  await tablet.ask('cancelScheduledMessage', { scheduledId: cancelled });
  expect(await phone.ask('cancelScheduledMessage', { scheduledId: cancelled })).toMatchObject({
    errors: ['SCHEDULE_NOT_FOUND'],
  });
  expect(await phone.ask('getScheduledMessages', withIlya)).toMatchObject({
    items: [{ id: scheduledId, ...withIlya, text: 'С юбилеем!', silent: false }],
  });
  // Somebody else's scheduled message gets the same answer as one that does not exist.
  expect(await ilya.ask('editScheduledMessage', { scheduledId, text: 'Чужое' })).toMatchObject({
    errors: ['SCHEDULE_NOT_FOUND'],
  });
  expect(ilya.events.filter(({ type }) => type === 'message')).toEqual([]);

  await phone.ask('editScheduledMessage', { scheduledId, scheduleDate: inSeconds(120) });
  const item = context.server.world.scheduled.find(scheduledId as number, ANNA);
  // The bound of 100 lies above the first date, 60 seconds ahead, and leaves 20 seconds of slack
  // below the new one of 120.
  expect(item?.scheduleDate).toBeGreaterThan(inSeconds(100));
  // Makes the message due now, in the server's own record, and so saves two minutes of waiting.
  item!.scheduleDate = inSeconds(0);
  expect((await ilya.next('message')).data).toMatchObject({ message: { text: 'С юбилеем!' } });
  // The phone hears of it too, although it did the scheduling, because the message goes out
  // without any request from it.
  for (const device of [phone, tablet]) {
    expect((await device.next('message')).data).toMatchObject(withIlya);
    const sent = { scheduledId, ...withIlya };
    expect((await device.next('scheduledMessageSent')).data).toEqual(sent);
  }
  expect(await phone.ask('getScheduledMessages')).toMatchObject({ items: [] });
});

test('whoever is blocked may not write, not even by an earlier schedule', async () => {
  const [anna, tablet, ilya] = await Promise.all([ANNA, ANNA, ILYA].map(connect));
  // Planned while Ilya may still write; the block comes afterwards.
  await ilya.ask('message', { ...letter('Потом', { to: ANNA }), scheduleDate: inSeconds(60) });

  await anna.ask('blockUser', { userId: ILYA });
  for (const device of [anna, tablet]) {
    expect((await device.next('blockUserHappened')).data).toEqual({ userId: ILYA });
  }
  const closed = { canSendMessages: false, errors: ['BLOCKED_BY_OPPONENT'] };
  expect((await ilya.next('chatMemberStatus')).data).toMatchObject({
    ...withAnna,
    userId: ILYA,
    status: closed,
  });
  expect(await ilya.ask('message', letter('Эй', { to: ANNA }))).toEqual({
    status: false,
    errors: closed.errors,
  });
  // A block closes the chat in both directions, and the code tells each side whose block it is.
  expect(await anna.ask('getChatMemberStatus', withIlya)).toMatchObject({
    canSendMessages: false,
    errors: ['BLOCKED_BY_CURRENT_USER'],
  });
  // Sending is set off by hand instead of waiting for the date. The right to write is checked
  // again at this moment, so the message fails although it was accepted earlier.
  context.server.sendScheduled();
  expect((await ilya.next('scheduledMessageFailed')).data).toMatchObject({
    ...withAnna,
    reason: 'SEND_REFUSED',
  });

  await anna.ask('unBlockUser', { userId: ILYA });
  await tablet.next('unBlockUserHappened');
  expect(await ilya.ask('message', letter('Спасибо', { to: ANNA }))).toMatchObject({
    status: true,
  });
});

test('a chat is deleted for oneself or for both, and comes back with the next message', async () => {
  const { server } = context;
  const [phone, tablet, ilya] = await Promise.all([ANNA, ANNA, ILYA].map(connect));
  const first = server.say(ILYA, withAnna, 'Раз');
  phone.tell('saveDraft', { ...withIlya, text: 'Два', date: Date.now() });
  // `tell` has no answer to wait for. The event on the tablet shows that the server has the draft,
  // so its absence below is due to the deletion.
  await tablet.next('draft');

  // `mid` is the last message at the time of deletion and marks how far the chat is gone for Anna.
  // Ilya keeps his copy.
  expect(await phone.ask('deleteChat', withIlya)).toEqual({ status: true, mid: first.id });
  expect((await tablet.next('chatWasDeleted')).data).toEqual({ ...withIlya, mid: first.id });
  expect(await phone.ask('getDrafts')).toEqual([]);
  expect(await phone.ask('getUnread')).toMatchObject({ total: 0 });
  expect(await ilya.ask('getChatHistory', { ...withAnna, ...history })).toHaveLength(1);
  const deleted = () => phone.ask('getDeletedChats', { chats: [withIlya] });
  expect(await deleted()).toMatchObject({ chats: [{ ...withIlya, mid: first.id, hidden: true }] });

  const second = server.say(ILYA, withAnna, 'Три');
  // A newer message shows the chat again but does not move the mark, so Anna's history begins
  // after `first`.
  expect(await deleted()).toMatchObject({ chats: [{ mid: first.id, hidden: false }] });
  expect(await phone.ask('getChatHistory', { ...withIlya, ...history })).toMatchObject([
    { id: second.id },
  ]);

  expect(await phone.ask('deleteChat', { ...withIlya, forBoth: true })).toEqual({
    status: true,
    mid: second.id,
    forBothApplied: true,
  });
  expect((await ilya.next('chatWasDeleted')).data).toEqual({ ...withAnna, mid: second.id });
  expect(await ilya.ask('getChatHistory', { ...withAnna, ...history })).toEqual([]);
  // The device that deletes has its answer and gets no event for it.
  expect(phone.events.filter(({ type }) => type === 'chatWasDeleted')).toEqual([]);
});

test('pinned messages are the same for all, until one is deleted', async () => {
  const [anna, ilya] = await Promise.all([ANNA, ILYA].map(connect));
  const [first, second] = ['Раз', 'Два'].map((text) => context.server.say(ANNA, group, text).id);
  const pin = (client: typeof anna, sticky: object) =>
    client.ask('updateChat', { data: { ...group, sticky } });

  // Ilya is a mere member of the group, which Anna owns, so his pin is refused.
  expect(await pin(ilya, { add: first })).toMatchObject({ status: false });
  await pin(anna, { add: second });
  await pin(anna, { add: first });
  // Passes over the event of the first pin; the next one has both.
  await ilya.next('chatUpdated');
  // Pins keep the order in which they were made, not the age of the messages: `second` was pinned
  // first.
  const both = { stickyMessageIds: [second, first] };
  expect((await ilya.next('chatUpdated')).data).toEqual({ ...group, data: both });
  expect(await ilya.ask('getChat', { data: group })).toEqual({ status: true, data: both });
  expect(anna.events.filter(({ type }) => type === 'chatUpdated')).toEqual([]);

  await anna.ask('messageDelete', { messageId: second });
  // Anna made the pins and was not told of them, but losing one is a side effect of a deletion, so
  // she hears of that.
  expect((await anna.next('chatUpdated')).data).toMatchObject({
    data: { stickyMessageIds: [first] },
  });
  // The deleted message was the latest, so the group falls back in the chat list to the place of
  // the one before it.
  expect((await ilya.next<{ id: number; order: number }[]>('sorts')).data).toEqual([
    { id: GROUP, type: 'group', order: context.server.world.messages.get(first)?.order },
  ]);
});

test('a deleted post no longer counts for those who had not read it', async () => {
  const ilya = await connect(ILYA);
  const channel = { chatId: CHANNEL, chatType: 'channel' } as const;
  const read = context.server.say(ANNA, channel, 'Прочитано');
  ilya.tell('readChat', channel);
  await ilya.next('message');
  const unread = context.server.say(ANNA, channel, 'Ошибка');
  // Joining the thread makes its comments count as unread for Ilya, so the total below also covers
  // the comment that follows.
  await ilya.ask('addExternalResourceById', { id: unread.id, join: true });
  context.server.say(ANNA, { chatId: unread.id, chatType: 'external-resource' }, 'Опечатка');
  const anna = await connect(ANNA);
  for (const { id } of [read, unread]) await anna.ask('messageDelete', { messageId: id });

  // Both posts are deleted, but only the one he had not read changes his count and is reported.
  expect((await ilya.next('unreadUpdate')).data).toEqual({
    messages: [{ ...channel, id: unread.id, unread: false }],
  });
  // Nor do its comments, which are gone with it.
  expect(await ilya.ask('getUnread')).toMatchObject({ total: 0 });
  expect(ilya.events.filter(({ type }) => type === 'unreadUpdate')).toEqual([]);
});

test('settings of a chat reach the other devices, and a muted one leaves the unread count', async () => {
  const [phone, tablet] = await Promise.all([ANNA, ANNA].map(connect));
  context.server.say(ILYA, withAnna, 'Привет');
  // Takes the event caused by the message off both devices, so the next `unread` on the phone is
  // the one that muting causes.
  await Promise.all([phone, tablet].map((client) => client.next('unread')));

  await phone.ask('updateChatMemberSettings', { ...withIlya, settings: { pinned: true } });
  const settings = { disableNotifications: true };
  await phone.ask('updateChatMemberSettings', { ...withIlya, settings });
  // Passes over the event of the pin. Each event has only the settings changed by its request,
  // which the exact comparison below relies on.
  await tablet.next('updateChatMemberSettingsHappened');
  expect((await tablet.next('updateChatMemberSettingsHappened')).data).toEqual({
    ...withIlya,
    settings,
  });
  // The message stays in `total`; the muted chat drops out of `chatsUsers`.
  expect((await phone.next('unread')).data).toMatchObject({ total: 1, chatsUsers: 0 });
  for (const type of ['getMutedChats', 'getPinnedChats']) {
    // The group is asked about too but has neither setting, so only the dialogue comes back.
    expect(await tablet.ask(type, { chats: [group, withIlya] })).toEqual([withIlya]);
  }
  expect(await tablet.ask('getChatMemberSettings', withIlya)).toEqual(settings);
});
