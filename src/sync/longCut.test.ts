// @vitest-environment jsdom
import type { ChatRef } from '@/store/chatKey';

import { startServer, type LocalServer } from '../../server/start';
import { startClient } from '../../test/client';

const ANNA = 1;
/**
 * Five chats, just as many as `syncOnReconnect` sweeps at once, so none is put off until it is
 * opened.
 */
const CHATS: ChatRef[] = [
  { chatId: 2, chatType: 'user' },
  { chatId: 50, chatType: 'group' },
  { chatId: 51, chatType: 'group' },
  { chatId: 52, chatType: 'group' },
  { chatId: 90, chatType: 'channel' },
];

let server: LocalServer;

beforeAll(async () => {
  server = await startServer({
    quiet: true,
    // How many pages it takes depends on the server.
    habits: '',
    content: {
      people: [
        { id: ANNA, phone: '+70000000001', name: 'Анна', seenMinutesAgo: 5 },
        { id: 2, phone: '+70000000002', name: 'Илья', seenMinutesAgo: 5 },
      ],
      groups: [50, 51, 52].map((id) => ({ id, name: 'Дача', owner: ANNA, members: [ANNA, 2] })),
      channels: [{ id: 90, title: 'Двор', description: '', owner: 2, subscribers: [ANNA] }],
      bots: [],
      conversations: [],
    },
  });
});
afterAll(() => server.close());

/** As the other one of the two sees the chat. */
const say = ({ chatId, chatType }: ChatRef, text: string) =>
  server.say(2, { chatId: chatType === 'user' ? ANNA : chatId, chatType }, text);

const start = (storage?: Map<string, string>) =>
  startClient(
    server,
    async () => ({
      ...(await import('@/messages/requests')),
      ...(await import('@/store/chatKey')),
    }),
    storage,
  );

test('after a long cut every message is there once, in order, and nothing was loaded in vain', async () => {
  // Said before the client starts, so these 20 for each chat come with the history and not as
  // events.
  for (const chat of CHATS) for (let i = 0; i < 20; i++) say(chat, `До обрыва ${i}`);
  const client = await start();
  const { api, dispatch, Messenger, state } = client;
  await client.openAs(ANNA);
  for (const { chatId, chatType } of CHATS) await dispatch(api.loadHistory(chatId, chatType));

  // In milliseconds; the client comes back almost at once instead of after the library's longer
  // default.
  Messenger.socket!.io.reconnectionDelay(10);
  // Listens before the cut, or the event could be gone by the time anyone waits for it.
  const down = new Promise((resolve) => Messenger.on('disconnect', resolve));
  // The first one speaks before the client can have asked what it missed.
  Messenger.on('connect', () => CHATS.forEach((chat) => say(chat, 'Ты снова здесь?')));
  server.faults.cut(ANNA);
  await down;
  // From here on only requests made after the cut are counted.
  server.received.length = 0;
  // The busiest chat misses 300, the quietest 20.
  const missed = [20, 40, 60, 80, 300];
  // Runs without a pause in the process that also hosts the server, so the client can't reconnect
  // halfway through and get some of these as events.
  CHATS.forEach((chat, i) => {
    for (let n = 0; n < missed[i]; n++) say(chat, `Во время обрыва ${n}`);
  });

  const held = ({ chatId, chatType }: ChatRef) =>
    state().messages.byChat.get(api.chatKey(chatId, chatType))!;
  const sent = (chat: ChatRef) => server.world.findChat(ANNA, chat)!.messages.map(({ id }) => id);
  // Comparing the whole lists of ids shows a lost message, a doubled one and a wrong order alike.
  await vi.waitFor(() => CHATS.forEach((chat) => expect(held(chat).ids).toEqual(sent(chat))));
  // 20 from before the cut, those missed, and one said on reconnecting: 41 for the quietest chat,
  // 321 for the busiest.
  expect(CHATS.map((chat) => held(chat).ids.length)).toEqual(missed.map((count) => count + 21));

  const count = (type: string) => server.received.filter((request) => request.type === type).length;
  // The last page only confirms what an event has brought.
  await vi.waitFor(() => expect(count('sync')).toBe(4));
  // Shows that no chat gave up on its pages and fell back to `startAfresh`, which would load the
  // history again.
  expect(count('getChatHistory')).toBe(0);
  // Nobody has read this group, so all 101 messages must be unread, whether they came by history,
  // sync or event: 20, 80 and 1.
  expect(state().unread.byChat.get('group:52')).toEqual(sent(CHATS[3]));
  client.close();
  expect(server.complaints).toEqual([]);
});
