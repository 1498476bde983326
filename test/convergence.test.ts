/** Whatever happened to the connection meanwhile, an app that was open all the time knows what a newly opened one sees. */
import { setTimeout as sleep } from 'node:timers/promises';

import { startClient } from './client';
import { startServer, type LocalServer } from '../server/start';
import type { ChatRef } from '../src/store/chatKey';

const [ANNA, ILYA, VERA] = [1, 2, 3];
const GROUP: ChatRef = { chatId: 50, chatType: 'group' };
/** For a longer search: `SEED=7 STEPS=1000 npx vitest run test/convergence.test.ts`. */
const STEPS = Number(process.env.STEPS ?? 150);
let seed = Number(process.env.SEED ?? 5);

const content = {
  people: [
    { id: ANNA, phone: '+70000000001', name: 'Анна', seenMinutesAgo: 5 },
    { id: ILYA, phone: '+70000000002', name: 'Илья', seenMinutesAgo: 5 },
    { id: VERA, phone: '+70000000003', name: 'Вера', seenMinutesAgo: 5 },
  ],
  groups: [{ id: 50, name: 'Дача', owner: ANNA, members: [ANNA, ILYA, VERA] }],
  channels: [],
  bots: [],
  conversations: [],
};

const random = () => (seed = (seed * 48271) % 2147483647) / 2147483647;
const oneOf = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)];

const open = async (server: LocalServer, userId: number) => {
  const client = await startClient(server, async () => ({
    ...(await import('@/chats/member/requests')),
    ...(await import('@/chats/requests')),
    ...(await import('@/chats/selectors/chatList')),
    ...(await import('@/messages/outbox/outbox')),
    ...(await import('@/messages/outbox/sendMessage')),
    ...(await import('@/messages/reactions/requests')),
    ...(await import('@/messages/requests')),
    ...(await import('@/store/chatKey')),
    ...(await import('@/sync/catchUp/catchUpChat')),
  }));
  const { api, dispatch, state } = client;
  Object.assign(api.patience, { answerMs: 100, retryMs: 5 });
  await client.openAs(userId);
  const peers = [ANNA, ILYA, VERA].filter((id) => id !== userId);
  const chats: ChatRef[] = [
    GROUP,
    ...peers.map((id) => ({ chatId: id, chatType: 'user' as const })),
  ];
  for (const { chatId, chatType } of chats) await dispatch(api.loadHistory(chatId, chatType));
  client.Messenger.socket!.io.reconnectionDelay(1).reconnectionDelayMax(20);

  const messagesOf = ({ chatId, chatType }: ChatRef) => {
    const chat = state().messages.byChat.get(api.chatKey(chatId, chatType));
    return chat?.ids.map((id) => chat.entities.get(id)!) ?? [];
  };
  const act = () => {
    const chat = oneOf(chats);
    const { chatId, chatType } = chat;
    const messages = messagesOf(chat).filter(({ id }) => id > 0);
    const message = messages.length ? oneOf(messages) : undefined;
    const own = messages.filter(({ from }) => from === userId);
    const actions = [
      () => api.sendMessage(chatId, chatType, oneOf(['Да', 'Ок', `Привет ${random()}`])),
      () => api.sendMessage(chatId, chatType, `Новое ${random()}`),
      () => api.readChat(chatId, chatType),
      () => message && api.setMessageReaction(message.id, oneOf(['like', 'dislike']), 'toggle'),
      () => own.length && api.editMessage(oneOf(own).id, `Правка ${random()}`),
      () => own.length && api.deleteMessage(oneOf(own).id),
      () => message && api.setSticky(chatId, chatType, message.id, random() < 0.6),
      () => api.setChatMuted(chatId, chatType, random() < 0.5),
      () => api.setChatPinned(chatId, chatType, random() < 0.5),
    ];
    const thunk = oneOf(actions)();
    if (thunk) void dispatch(thunk as never);
  };

  /** What the user sees once the chat list and every chat have been opened. */
  const seen = async () => {
    await dispatch(api.loadMutedChats());
    await dispatch(api.loadPinnedChats());
    for (const { chatId, chatType } of chats) {
      await dispatch(api.catchUpChat(chatId, chatType));
      await dispatch(api.loadChat(chatId, chatType));
    }
    const shown = (chat: ChatRef) => ({
      pinned: [...(state().chats.sticky[api.chatKey(chat.chatId, chat.chatType)] ?? [])],
      messages: messagesOf(chat).map(
        ({ id, from, text, reactions, userReactions, unread, pending }) => ({
          id,
          from,
          text,
          reactions: Object.fromEntries(Object.entries(reactions ?? {}).filter(([, n]) => n)),
          own: userReactions ?? [],
          unread: !!unread,
          pending: !!pending,
        }),
      ),
    });
    return {
      list: api
        .selectChatList(state())
        .map(({ previewAuthor, ...row }) => ({ ...row, author: previewAuthor?.name }))
        // Of two chats with messages in one second, either may come first.
        .sort((a, b) => a.key.localeCompare(b.key)),
      badge: api.selectBadgeChatsCount(state()),
      chats: chats.map(shown),
    };
  };
  return { ...client, act, seen, userId };
};

test('apps on a bad connection end up with what the server has', async () => {
  const server = await startServer({ quiet: true, content });
  // The server lists no chat without messages.
  for (const [from, chatId] of [
    [VERA, ANNA],
    [VERA, ILYA],
    [ILYA, ANNA],
  ])
    server.say(from, { chatId, chatType: 'user' }, 'Привет');
  const clients: Awaited<ReturnType<typeof open>>[] = [];
  for (const userId of [ANNA, ANNA, ILYA]) clients.push(await open(server, userId));
  for (let step = 0; step < STEPS; step++) {
    oneOf(clients).act();
    if (random() < 0.1)
      server.say(VERA, oneOf([GROUP, { chatId: ANNA, chatType: 'user' as const }]), `Вера ${step}`);
    if (random() < 0.08) server.faults.cut(oneOf([ANNA, ILYA]));
    if (random() < 0.05) server.faults.dropAnswers('message', 1);
    if (random() < 0.5) await sleep(random() * 20);
  }
  await vi.waitFor(() => {
    for (const { api } of clients) expect(api.outbox.size).toBe(0);
  }, 5000);
  // A read mark that a cut swallowed is only known to be lost after the next connect.
  server.faults.cut();
  for (const client of clients) {
    const fresh = await open(server, client.userId);
    const isTheSame = async () => expect(await client.seen()).toEqual(await fresh.seen());
    await vi.waitFor(isTheSame, { timeout: 10_000, interval: 200 });
    fresh.close();
  }
  expect(server.complaints).toEqual([]);
  for (const client of clients) client.close();
  await server.close();
}, 60_000);
