// @vitest-environment jsdom
/** A chat list that comes in parts is the server's in the end, whatever happens in the chats meanwhile. */
import { setTimeout as sleep } from 'node:timers/promises';

import { ANNA, type App, dice, ILYA, openApp, VERA } from './apps';
import { startServer } from '../server/start';
import { TestClient } from '../server/testClient';
import type { ChatRef } from '../src/store/chatKey';

const people = [
  { id: ANNA, phone: '+70000000001', name: 'Анна', seenMinutesAgo: 5 },
  { id: ILYA, phone: '+70000000002', name: 'Илья', seenMinutesAgo: 5 },
  { id: VERA, phone: '+70000000003', name: 'Вера', seenMinutesAgo: 5 },
];
/**
 * Ids 100 to 139; with the ten channels below, Anna has fifty chats.
 */
const groups = Array.from({ length: 40 }, (_, i) => ({
  id: 100 + i,
  name: `Группа ${i}`,
  owner: ILYA,
  members: [ANNA, ILYA, VERA],
}));
const channels = Array.from({ length: 10 }, (_, i) => ({
  id: 200 + i,
  title: `Канал ${i}`,
  description: '',
  owner: ILYA,
  subscribers: [ANNA],
}));

/** What the user sees of the list. */
const shown = ({ api, state }: App) => ({
  rows: api
    .selectChatList(state())
    .map(({ key, title, avatar, previewAuthor, preview, unreadCount }) =>
      [key, title, avatar, previewAuthor?.name, preview, unreadCount].join(' '),
    )
    .sort(),
  badge: api.selectBadgeChatsCount(state()),
});

test('after an absence, the list is the server’s, though that tells only what is new', async () => {
  const content = { people, groups, channels, bots: [], conversations: [] };
  const server = await startServer({ quiet: true, content, habits: '1:brief' });
  const refs = groups.map(({ id }) => ({ chatId: id, chatType: 'group' as const }));
  for (const chat of refs) server.say(ILYA, chat, 'Привет');
  const phone = await openApp(server, ANNA, 15_000);
  await vi.waitFor(() => expect(shown(phone).rows).toHaveLength(50));
  // The phone now holds messages of its own for each group. After the absence these may be out of
  // date, and must not win over the server's list.
  for (const { chatId, chatType } of refs)
    await phone.dispatch(phone.api.loadHistory(chatId, chatType));

  phone.Messenger.disconnect();
  // The first ones catch up with their messages by themselves.
  const [emptied, painted, busy] = refs.toReversed().slice(10);
  const ilya = new TestClient(server, server.tokenFor(ILYA));
  // The group's single message, so deleting it leaves the chat without any preview.
  const [last] = server.world.findChat(ILYA, emptied)!.messages;
  await ilya.ask('messageDelete', { messageId: last.id });
  await ilya.ask('changeRoomAvatar', { roomId: painted.chatId, avatar: '/media/new.jpg' });
  // Only the second message is kept by name. It is deleted after the phone has come back, so the
  // preview has to return to the first.
  const [, newest] = ['Новое', 'Ой'].map((text) => server.say(ILYA, busy, text));
  await phone.dispatch(phone.api.resumeForeground());
  // The last request for the list must be the short kind, or the comparison below would not test
  // what the phone fills in by itself.
  const [list] = server.received.filter(({ type }) => type === 'getGroupsAndContacts').slice(-1);
  expect(list.payload).toMatchObject({ noPrefetch: true });
  await ilya.ask('messageDelete', { messageId: newest.id });

  // An app without any past gets its list straight from the server, and so serves as the measure
  // for the other.
  const fresh = await openApp(server, ANNA, 15_000);
  await vi.waitFor(() => expect(shown(fresh).rows).toHaveLength(50));
  await vi.waitFor(() => expect(shown(phone)).toEqual(shown(fresh)));
  for (const client of [phone, ilya, fresh]) client.close();
  await server.close();
});

test('of fifty chats, each is listed as the server has it', async () => {
  const { oneOf, random, steps } = dice({ seed: 5, steps: 200 });
  const content = { people, groups, channels, bots: [], conversations: [] };
  const server = await startServer({ quiet: true, content });
  const chats: ChatRef[] = [
    ...groups.map(({ id }) => ({ chatId: id, chatType: 'group' as const })),
    ...channels.map(({ id }) => ({ chatId: id, chatType: 'channel' as const })),
  ];
  for (const text of ['Первое', 'Второе']) for (const chat of chats) server.say(ILYA, chat, text);
  const open = (userId = ANNA) => openApp(server, userId, 15_000);
  const [phone, tablet, ilya] = [await open(), await open(), await open(ILYA)];
  // Ilya's requests may fail, since a message or membership can have changed before they arrive.
  // Such failures are part of the game and are swallowed.
  const ask = (type: string, fields: object) =>
    void ilya.Messenger.emit('message', { type, ...fields }, 15_000, false).catch(() => {});

  for (let step = 0; step < steps; step++) {
    const chat = oneOf(chats);
    const { chatId, chatType } = chat;
    const { api, dispatch } = oneOf([phone, tablet]);
    // Taken from the server just before acting. A chat that is not found gives no messages and no
    // members, so the deletion below is skipped.
    const { messages = [], members } = server.world.findChat(ILYA, chat) ?? {};
    // New messages fill three of the seven places, so chats tend to grow. A deletion needs two
    // messages, and Anna is put out of a group or let back in by turns.
    const actions = [
      ...[1, 2, 3].map(() => () => server.say(ILYA, chat, `Новое ${step}`)),
      () => dispatch(api.readChat(chatId, chatType)),
      () => dispatch(api.loadTimeline({ catchUp: random() < 0.5 })),
      () => messages.length > 1 && ask('messageDelete', { messageId: messages.at(-1)!.id }),
      () =>
        chatType === 'group' &&
        ask(members?.has(ANNA) ? 'deleteUserFromRoom' : 'addUserToRoom', {
          roomId: chatId,
          userId: ANNA,
        }),
    ];
    oneOf(actions)();
    // Half of the steps follow without a pause, so requests and news overlap.
    if (random() < 0.5) await sleep(random() * 20);
  }

  const fresh = await open();
  const agree = () => {
    // Anna may be out of some groups, so fifty cannot be expected. The lower bound keeps nearly
    // empty lists from agreeing by accident.
    expect(shown(fresh).rows.length).toBeGreaterThan(25);
    for (const app of [phone, tablet]) expect(shown(app)).toEqual(shown(fresh));
  };
  await vi.waitFor(agree, { interval: 200 });
  expect(server.complaints).toEqual([]);
  for (const app of [phone, tablet, ilya, fresh]) app.close();
  await server.close();
});
