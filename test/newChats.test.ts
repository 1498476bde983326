// @vitest-environment jsdom
/** A chat that is begun elsewhere comes with its name, whatever tells of it first. */
import { startClient } from './client';
import { type LocalServer, startServer } from '../server/start';
import type { ChatRef } from '../src/store/chatKey';

const [ANNA, MAXIM, VERA, BOT] = [1, 2, 3, 9];

/**
 * Starts a client for one user. `titles` reads the chat list from the store as pairs of title and
 * preview author, so a test can compare the whole list at once.
 */
const openPhone = async (server: LocalServer, userId: number) => {
  const phone = await startClient(server, async () => ({
    ...(await import('@/channels/requests')),
    ...(await import('@/chats/selectors/chatList')),
    ...(await import('@/chats/typing/subscriptions')),
    ...(await import('@/messages/outbox/sendMessage')),
  }));
  await phone.openAs(userId);
  const titles = () =>
    phone.api
      .selectChatList(phone.state())
      .map(({ title, previewAuthor }) => [title, previewAuthor?.name]);
  const write = ({ chatId, chatType }: ChatRef) => {
    phone.dispatch(phone.api.sendMessage(chatId, chatType, 'Привет'));
  };
  return { ...phone, titles, write };
};

const content = {
  people: [
    { id: ANNA, phone: '+70000000001', name: 'Анна', seenMinutesAgo: 5 },
    { id: MAXIM, phone: '+70000000002', name: 'Максим', seenMinutesAgo: 5 },
    { id: VERA, phone: '+70000000003', name: 'Вера', seenMinutesAgo: 5 },
  ],
  groups: [{ id: 50, name: 'Дача', owner: MAXIM, members: [MAXIM, VERA] }],
  channels: [{ id: 90, title: 'Двор', description: '', owner: MAXIM, subscribers: [] }],
  bots: [
    {
      id: BOT,
      name: 'Почтальон',
      handle: 'post_bot',
      owner: MAXIM,
      about: '',
      description: '',
      commands: [],
    },
  ],
  conversations: [],
};

/** The message comes before everything else that tells of the chat. */
const sayFirst = ({ say, world }: LocalServer, chat: ChatRef) => {
  // `content` leaves Анна out of both the group and the channel, so she has to join before Максим
  // speaks.
  world.join(world.findChat(MAXIM, chat)!, ANNA);
  say(MAXIM, chat, 'Привет');
};

type Phone = Awaited<ReturnType<typeof openPhone>>;

// A row holds the expected title, the author expected in the preview, and what begins the chat.
// The first two begin with a message from one of the phones, the others with one from Максим. Only
// the group shows its author: ['Дача', 'Максим'].
test.each<[string, string | undefined, (phone: Phone, server: LocalServer) => unknown]>([
  ['Вера', undefined, ({ write }) => write({ chatId: VERA, chatType: 'user' })],
  ['Почтальон', undefined, ({ write }) => write({ chatId: BOT, chatType: 'bot' })],
  ['Дача', 'Максим', (_, server) => sayFirst(server, { chatId: 50, chatType: 'group' })],
  ['Двор', undefined, (_, server) => sayFirst(server, { chatId: 90, chatType: 'channel' })],
])('%s has a name on the other device, too', async (title, author, begin) => {
  const server = await startServer({ quiet: true, content, habits: '1:unnamed' });
  // Both belong to Анна. Only the first one writes, so the second learns of the chat from the
  // server alone.
  const phones = [await openPhone(server, ANNA), await openPhone(server, ANNA)];
  await begin(phones[0], server);
  await vi.waitFor(() => {
    // Compares the whole list, so a second entry for the same chat fails as much as a missing
    // name.
    for (const { titles } of phones) expect(titles()).toEqual([[title, author]]);
  });
  for (const phone of phones) phone.close();
  await server.close();
});

test('a channel that somebody only looks at is never listed, whatever is posted', async () => {
  const server = await startServer({ quiet: true, content });
  const { api, close, dispatch, state, store } = await openPhone(server, ANNA);
  await dispatch(api.loadChannelInfo(90));
  dispatch(api.subscribeChat(90, 'channel'));
  const listed = vi.fn();
  // Looks after every change of the store, so a chat that is listed for a moment and then removed
  // is noticed too.
  store.subscribe(() => state().chats.items.size && listed());
  await vi.waitFor(() => {
    // Stands inside the wait on purpose: each try posts again, until more than one message has
    // reached the store.
    server.say(MAXIM, { chatId: 90, chatType: 'channel' }, 'Привет');
    expect(state().messages.byChat.get('channel:90')?.ids.length).toBeGreaterThan(1);
  });
  expect(listed).not.toHaveBeenCalled();
  expect(state().unread.channels).toEqual({});
  close();
  await server.close();
});
