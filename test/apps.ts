/** Whole apps side by side whose users do whatever they like, and what they see of it in the end. */
import { startClient } from './client';
import { WAIT_MS } from './patience.mts';
import { startServer, type LocalServer } from '../server/start';
import type { ChatRef } from '../src/store/chatKey';

export const [ANNA, ILYA, VERA] = [1, 2, 3];
export const GROUP: ChatRef = { chatId: 50, chatType: 'group' };
export const CHANNEL: ChatRef = { chatId: 90, chatType: 'channel' };

/** A chat that has just been opened holds no more. */
const HISTORY_PAGE = 50;

const content = {
  people: [
    { id: ANNA, phone: '+70000000001', name: 'Анна', seenMinutesAgo: 5 },
    { id: ILYA, phone: '+70000000002', name: 'Илья', seenMinutesAgo: 5 },
    { id: VERA, phone: '+70000000003', name: 'Вера', seenMinutesAgo: 5 },
  ],
  groups: [{ id: 50, name: 'Дача', owner: ANNA, members: [ANNA, ILYA, VERA] }],
  channels: [{ id: 90, title: 'Двор', description: '', owner: VERA, subscribers: [ANNA, ILYA] }],
  bots: [],
  conversations: [],
};

export const startWorld = async () => {
  const server = await startServer({ quiet: true, content });
  // The server lists no chat without messages.
  for (const [from, chatId] of [
    [VERA, ANNA],
    [VERA, ILYA],
    [ILYA, ANNA],
  ])
    server.say(from, { chatId, chatType: 'user' }, 'Привет');
  return server;
};

/** For a longer search: `SEED=7 STEPS=1000 npx vitest run test/convergence.test.ts`. */
export const dice = (defaults: { seed: number; steps: number }) => {
  let seed = Number(process.env.SEED ?? defaults.seed);
  const random = () => (seed = (seed * 48271) % 2147483647) / 2147483647;
  return {
    steps: Number(process.env.STEPS ?? defaults.steps),
    random,
    oneOf: <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)],
  };
};

export type Dice = ReturnType<typeof dice>;

/** Whoever hears nothing of it misses about as much as a chat is brought up to date with piece by piece. */
export const sayMuch = (server: LocalServer, chat: ChatRef, { random }: Dice) => {
  const count = 300 + random() * 700;
  for (let i = 0; i < count; i++) server.say(VERA, chat, `Много ${i}`);
};

/** Nobody wants to wait for a lost answer as long as the app does. */
const ANSWER_MS = 300;
const LONG_MS = 15_000;

export const openApp = async (server: LocalServer, userId: number, answerMs = ANSWER_MS) => {
  const client = await startClient(server, async () => ({
    ...(await import('@/chats/member/requests')),
    ...(await import('@/lib/keepTrying')),
    ...(await import('@/chats/requests')),
    ...(await import('@/chats/selectors/chatList')),
    ...(await import('@/chats/timeline')),
    ...(await import('@/chats/unread/badge')),
    ...(await import('@/media/uploads/thunks')),
    ...(await import('@/messages/outbox/cancelPendingMedia')),
    ...(await import('@/messages/outbox/outbox')),
    ...(await import('@/messages/outbox/sendMessage')),
    ...(await import('@/messages/deletion')),
    ...(await import('@/messages/reactions/requests')),
    ...(await import('@/messages/requests')),
    ...(await import('@/platform/files/blobFiles')),
    ...(await import('@/session/connect')),
    ...(await import('@/session/logout')),
    ...(await import('@/store/chatKey')),
    ...(await import('@/sync/catchUp/catchUpChat')),
    ...(await import('@/sync/catchUp/refreshPages')),
    ...(await import('@/sync/catchUp/resumeForeground')),
  }));
  const { api, dispatch, state } = client;
  Object.assign(api.patience, { answerMs: 100, retryMs: 5 });
  Object.assign(api.pauses, { firstMs: 5, longestMs: 50, rarestMs: 50 });
  const { Messenger } = client;
  const emit = Messenger.emit.bind(Messenger);
  let waitsMs = LONG_MS;
  Messenger.emit = (event, payload, _patience, isRead) => emit(event, payload, waitsMs, isRead);
  /** From now on it loses nothing, however busy the machine is. */
  const waitLong = () => {
    waitsMs = LONG_MS;
  };
  await client.openAs(userId);
  const peers = [ANNA, ILYA, VERA].filter((id) => id !== userId);
  const chats: ChatRef[] = [
    GROUP,
    CHANNEL,
    ...peers.map((id) => ({ chatId: id, chatType: 'user' as const })),
  ];
  /** A screen asks until the answer has come. */
  const insist = (ask: () => Promise<boolean>) =>
    new Promise<void>((resolve) => {
      api.keepTrying(async () => {
        const isDone = await ask();
        if (isDone) resolve();
        return isDone;
      });
    });
  for (const { chatId, chatType } of chats) {
    await insist(() => dispatch(api.loadHistory(chatId, chatType)));
  }
  waitsMs = answerMs;
  Messenger.socket!.io.reconnectionDelay(1).reconnectionDelayMax(20);

  const messagesOf = ({ chatId, chatType }: ChatRef) => {
    const chat = state().messages.byChat.get(api.chatKey(chatId, chatType));
    return chat?.ids.map((id) => chat.entities.get(id)!) ?? [];
  };

  /** The user does something, whatever it is. */
  const act = ({ oneOf, random }: Dice) => {
    const chat = oneOf(chats);
    const { chatId, chatType } = chat;
    const messages = messagesOf(chat).filter(({ id }) => id > 0);
    const message = messages.length ? oneOf(messages) : undefined;
    const own = messages.filter(({ from }) => from === userId);
    const mayWrite = chat !== CHANNEL;
    const actions = [
      () =>
        mayWrite && api.sendMessage(chatId, chatType, oneOf(['Да', 'Ок', `Привет ${random()}`])),
      () => mayWrite && api.sendMessage(chatId, chatType, `Новое ${random()}`),
      () => api.readChat(chatId, chatType),
      () => message && api.setMessageReaction(message.id, oneOf(['like', 'dislike']), 'toggle'),
      () => own.length && api.editMessage(oneOf(own).id, `Правка ${random()}`),
      // A new app doesn't list a chat without messages.
      () => own.length > 1 && api.deleteMessage(oneOf(own.slice(1)).id),
      () => mayWrite && message && api.setSticky(chatId, chatType, message.id, random() < 0.6),
      () => api.setChatMuted(chatId, chatType, random() < 0.5),
      () => api.setChatPinned(chatId, chatType, random() < 0.5),
    ];
    const thunk = oneOf(actions)();
    if (thunk) void dispatch(thunk as never);
  };

  /** Scrolls up to the first message. */
  const readAll = async (chat: ChatRef) => {
    const key = api.chatKey(chat.chatId, chat.chatType);
    const held = () => state().messages.byChat.get(key);
    // A chat that has begun anew needs its newest page first.
    const oldest = () => (held()?.loaded ? held()!.ids.find((id) => id > 0) : undefined);
    while (held()?.hasMore) {
      await insist(() => dispatch(api.loadHistory(chat.chatId, chat.chatType, oldest())));
    }
  };

  /** Leaves the chat open, as its screen does. */
  const keepOpen = (chat: ChatRef) => {
    let stop: (() => void) | undefined;
    const follow = () => {
      const isConnected = state().connection.status === 'connected';
      if (isConnected === !!stop) return;
      stop?.();
      stop = undefined;
      if (!isConnected) return;
      stop = dispatch(api.keepCatchingUp(chat.chatId, chat.chatType));
      void dispatch(api.loadChat(chat.chatId, chat.chatType));
    };
    client.store.subscribe(follow);
    follow();
  };

  const look = async ({ chatId, chatType }: ChatRef) => {
    await Promise.all([
      insist(() => dispatch(api.catchUpChat(chatId, chatType))),
      dispatch(api.loadChat(chatId, chatType)),
    ]);
    const all = () => messagesOf({ chatId, chatType }).map(({ id }) => id);
    await insist(() => dispatch(api.refreshNear({ chatId, chatType }, all)));
  };

  /** The chat list, and every chat as its screen shows it. Of a reaction, other devices learn only the count. */
  const shown = (withOwnReactions: boolean) => ({
    list: api
      .selectChatList(state())
      .map(({ previewAuthor, ...row }) => ({ ...row, author: previewAuthor?.name }))
      // Of two chats with messages in one second, either may come first.
      .sort((a, b) => a.key.localeCompare(b.key)),
    badge: api.selectBadgeChatsCount(state()),
    chats: chats.map((chat) => ({
      pinned: [...(state().chats.sticky[api.chatKey(chat.chatId, chat.chatType)] ?? [])],
      messages: messagesOf(chat)
        .slice(-HISTORY_PAGE)
        .map(({ id, from, text, attachments, reactions, userReactions, unread, pending }) => ({
          id,
          from,
          text,
          media: (attachments ?? []).map((item) => ('url' in item ? item.url : item.type)),
          reactions: Object.fromEntries(Object.entries(reactions ?? {}).filter(([, n]) => n)),
          own: withOwnReactions && (userReactions ?? []),
          isRead: from === userId && !unread,
          pending: !!pending,
        })),
    })),
  });
  const held = () => chats.map((chat) => messagesOf(chat).map(({ id }) => id));
  return { ...client, userId, chats, act, held, keepOpen, look, readAll, shown, waitLong };
};

export type App = Awaited<ReturnType<typeof openApp>>;

/** Anna with two devices, and Ilya. */
export const openThree = async (server: LocalServer) => {
  const apps: App[] = [];
  for (const userId of [ANNA, ANNA, ILYA]) apps.push(await openApp(server, userId));
  return apps;
};

/** Each shows what a newly opened one does, some only after the user has looked at everything once more. */
export const expectAllUpToDate = async (
  server: LocalServer,
  apps: App[],
  lookAgain?: (app: App) => Promise<void>,
) => {
  for (const app of apps) {
    const fresh = await openApp(server, app.userId, LONG_MS);
    for (const chat of fresh.chats) {
      await fresh.look(chat);
      await Promise.all([fresh, app].map(({ readAll }) => readAll(chat)));
    }
    const isTheSame = async () => {
      // A chat may begin anew meanwhile.
      for (const chat of app.chats) await app.readAll(chat);
      await lookAgain?.(app);
      expect(app.shown(!!lookAgain)).toEqual(fresh.shown(!!lookAgain));
      // Nor is anything missing further up.
      app.held().forEach((ids, i) => expect(ids).toEqual(expect.arrayContaining(fresh.held()[i])));
    };
    // Soon, or a later question would hide what went missing.
    await vi.waitFor(isTheSame, { timeout: WAIT_MS / 6, interval: 200 });
    fresh.close();
  }
  expect(server.complaints).toEqual([]);
  for (const app of apps) app.close();
  await server.close();
};
