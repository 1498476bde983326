// @vitest-environment jsdom
import { act } from 'react';

import { unreadActions } from '@/chats/unread/slice';
import { asMessage } from '@/messages/readers';
import { loadHistory } from '@/messages/requests';
import { selectHasPage } from '@/messages/selectors';
import { messagesActions } from '@/messages/slice';
import type { ChatRef } from '@/store/chatKey';
import { connectionActions } from '@/store/connectionSlice';
import { rememberCursors } from '@/sync/catchUp/cursors';

import { useOpenChat } from './useOpenChat';
import { messageRecord } from '../../../server/world/views';
import { aMoment } from '../../../test/aMoment';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';

/**
 * The mocked useIsFocused reads this while rendering, so a change has no effect until the hook
 * renders again.
 */
const screen = vi.hoisted(() => ({ isFocused: true }));
vi.mock('expo-router', () => ({
  useIsFocused: () => screen.isFocused,
  // Does nothing, so here a chat becomes the open one through the mount effect of
  // useChatFocusClaim alone.
  useFocusEffect: () => {},
}));

const CHAT: ChatRef = { chatId: 2, chatType: 'user' };
const KEY = 'user:2';
const FEED: ChatRef = { chatId: 201, chatType: 'channel' };

let client: Awaited<ReturnType<typeof signedIn>>;
beforeEach(async () => {
  client = await signedIn(1);
  screen.isFocused = true;
});
afterEach(() => client.close());

const setHidden = (isHidden: boolean) =>
  act(async () => {
    // The getter is replaced and the event sent by hand, since jsdom doesn't hide the page by
    // itself.
    vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(isHidden ? 'hidden' : 'visible');
    document.dispatchEvent(new Event('visibilitychange'));
  });
const connect = (isConnected: boolean) =>
  act(async () => {
    // Comes before the status changes, because that change is what starts the catch-up in
    // useOpenChat.
    if (isConnected) rememberCursors(client.store);
    client.dispatch(connectionActions.setStatus(isConnected ? 'connected' : 'disconnected'));
  });
/** The server tells what is unread. */
const count = (...ids: number[]) =>
  act(async () => {
    // Even without ids this counts as the server's answer: useOpenChat then finds the unread state
    // live and sends no 'getUnread'.
    client.dispatch(unreadActions.setAll({ items: { [CHAT.chatId]: ids } }));
  });
const unread = (...ids: number[]) =>
  act(async () => {
    for (const messageId of ids)
      client.dispatch(unreadActions.addMessage({ chatKey: KEY, messageId }));
  });
const requests = () => client.server.received.map(({ type }) => type);
const marks = () => client.sent('readChat').length;
/** Also lets what was sent arrive. */
const settle = () => act(() => aMoment());
/** Waits for it, however busy the machine is. */
const until = (check: () => void) =>
  vi.waitFor(async () => {
    await settle();
    check();
  });

test('each connection asks for the chat anew, for its history only once', async () => {
  const { unmount } = await renderHook(client.store, useOpenChat, CHAT);
  await count();
  await settle();
  expect(requests()).toEqual([]);
  await connect(true);
  await settle();
  // All six come from loadSurroundings, in the order in which it sends them for a 'user' chat. The
  // history belongs to a later effect, and 'readChat' has to wait for its page.
  const opening = [
    'subscribeRoom',
    'subscribeOnline',
    'getChatMemberStatus',
    'getChat',
    'getScheduledMessages',
    'getActiveCalls',
  ];
  expect(requests()).toEqual([...opening, 'getChatHistory', 'readChat', 'getUsers']);

  // Emptied, so that the next list holds just what the second connection asks for.
  client.server.received.length = 0;
  await connect(false);
  await connect(true);
  await settle();
  // The history is that of the catch-up.
  expect(requests()).toEqual([...opening, 'sync', 'getChatHistory', 'readChat']);
  await unmount();
});

test('only what the user can see is marked read', async () => {
  await count();
  await client.dispatch(loadHistory(CHAT.chatId, CHAT.chatType));
  await connect(true);
  const { render, unmount } = await renderHook(client.store, useOpenChat, CHAT);
  await settle();
  // Opening marks the chat once although nothing is unread: the first effect of useReadMarks
  // doesn't look at the count, and the second finds nothing left to do.
  expect(marks()).toBe(1);
  await unread(901);
  await settle();
  // The new id changes what selectUnread returns, which runs the second effect again while the
  // user is still looking.
  expect(marks()).toBe(2);

  await setHidden(true);
  await unread(902);
  await setHidden(false);
  // A tapped notification leads to another chat.
  screen.isFocused = false;
  // The page was visible for a moment before the screen lost its focus. No mark may be sent in
  // that gap, or 902 would be gone unseen.
  await render(CHAT);
  await settle();
  expect(marks()).toBe(2);
  expect(client.state().unread.byChat.get(KEY)).toEqual([902]);

  screen.isFocused = true;
  await render(CHAT);
  // Tried repeatedly, since the chat need not count as watched the moment its focus returns.
  await vi.waitFor(async () => {
    await settle();
    expect(marks()).toBe(3);
  });
  expect(client.state().unread.byChat.has(KEY)).toBe(false);
  await unmount();
});

test('the unread band stands where it stood when the chat was opened, until it closes', async () => {
  await connect(true);
  await client.dispatch(loadHistory(CHAT.chatId, CHAT.chatType));
  const [first, second] = client.state().messages.byChat.get(KEY)!.ids;
  // The later of the two messages is the unread one, so that an earlier one can turn up
  // afterwards.
  await count(second);
  const { unmount } = await renderHook(client.store, useOpenChat, CHAT);
  const boundary = () => client.state().unread.boundary[KEY];
  expect(boundary()).toBe(second);
  // This sends another mark, but useOpeningBoundaryPin has already answered true for this chat, so
  // the band isn't pinned again, though the first message stands before the second.
  await unread(first);
  expect(boundary()).toBe(second);
  await unmount();
  expect(boundary()).toBeUndefined();
});

test('what is done for an open chat ends with the last screen that shows it', async () => {
  await connect(true);
  await client.dispatch(loadHistory(FEED.chatId, FEED.chatType));
  const [post] = client.state().messages.byChat.get('channel:201')!.ids;
  // Set by hand, so that there is a boundary whose removal can be seen when the last screen
  // closes.
  client.dispatch(unreadActions.setBoundary({ chatKey: 'channel:201', messageId: post }));
  const below = await renderHook(client.store, useOpenChat, FEED);
  await settle();
  const above = await renderHook(client.store, useOpenChat, FEED);
  await settle();
  // Three traces of an open chat: the room's subscription, the unread band and the focus. They
  // must end together, and not while another screen still shows the chat.
  const isOver = () => [
    client.sent('unsubscribeRoom').length > 0,
    client.state().unread.boundary['channel:201'] === undefined,
    client.state().chats.focused === null,
  ];
  // Its clean-up runs leaveChat too, which returns early because the screen below still has the
  // chat open.
  await above.unmount();
  await settle();
  expect(isOver()).toEqual([false, false, false]);
  await below.unmount();
  await until(() => expect(isOver()).toEqual([true, true, true]));
});

// The first column only fills in the title. The others name the answer that is released first,
// which must not be enough, and the one that completes the picture.
test.each([
  ['messages', 'getUnread', 'sync'],
  // Either shows that nothing is missing.
  ['messages', 'getUnread', 'getChatHistory'],
  ['counts', 'sync', 'getUnread'],
])(
  'a chat opened from a notification shows what is new as unread, whose %s come last',
  async (_, first, last) => {
    const { faults } = client.server;
    await client.dispatch(loadHistory(CHAT.chatId, CHAT.chatType));
    // User 2 writes to user 1, who is signed in here, so the message belongs to 'user:2'. The
    // history was loaded before, so the page in the store lacks it.
    const { id } = client.server.say(2, { chatId: 1, chatType: 'user' }, 'Ты где?');
    // All three are held, so that neither the count nor the news can arrive before the test lets
    // it. In each row one of them stays held to the end.
    for (const type of ['getUnread', 'getChatHistory', 'sync']) faults.holdAnswers(type);
    const { unmount } = await renderHook(client.store, useOpenChat, CHAT);
    await connect(true);
    await settle();

    faults.releaseAnswers(first);
    await settle();
    // The chat has a page and a connection, but useReadMarks also needs both the count and proof
    // that nothing is missing. A mark sent now would pin the band without the new message.
    expect(marks()).toBe(0);
    faults.releaseAnswers(last);
    await settle();
    expect(client.state().unread.boundary[KEY]).toBe(id);
    expect(marks()).toBe(1);
    await unmount();
  },
);

test('what could not be loaded is not read, until the next connection brings it', async () => {
  await client.dispatch(loadHistory(CHAT.chatId, CHAT.chatType));
  const { id } = client.server.say(2, { chatId: 1, chatType: 'user' }, 'Ты где?');
  await count(id);
  // Each request is refused once, so the same ones succeed on the second connection.
  for (const type of ['sync', 'getChatHistory']) client.server.faults.refuseNext(type, ['BUSY']);
  const { unmount } = await renderHook(client.store, useOpenChat, CHAT);
  await connect(true);
  await settle();
  // The count and an older page are there, so it is being behind that holds the mark back.
  expect(marks()).toBe(0);

  await connect(false);
  await connect(true);
  await settle();
  expect(client.state().unread.boundary[KEY]).toBe(id);
  expect(marks()).toBe(1);
  await unmount();
});

test.each([
  [
    'the next connection',
    async () => {
      await connect(false);
      await connect(true);
    },
  ],
  [
    'the user is let in again',
    () => act(async () => client.dispatch(messagesActions.resetChat({ chatKey: KEY }))),
  ],
])('a chat whose history is refused is neither empty nor read until %s', async (_, again) => {
  const hasPage = () => selectHasPage(KEY)(client.state());
  const { id } = client.server.say(2, { chatId: 1, chatType: 'user' }, 'Ты где?');
  await count(id);
  client.server.faults.refuseNext('getChatHistory', ['FORBIDDEN']);
  const { unmount } = await renderHook(client.store, useOpenChat, CHAT);
  await connect(true);
  // A refusal also ends in `loaded`, which stops further tries on this connection. That is why
  // marking depends on hasPage instead: `loaded` alone would pass a refused chat off as an empty
  // one.
  await until(() => expect(client.state().messages.byChat.get(KEY)?.loaded).toBe(true));
  expect([hasPage(), marks()]).toEqual([false, 0]);

  await again();
  // The refusal was for one request, so the next try brings the page, and with it the first mark,
  // which pins the band at the waiting message.
  await until(() => expect([hasPage(), marks()]).toEqual([true, 1]));
  expect(client.state().unread.boundary[KEY]).toBe(id);
  await unmount();
});

test('a feed that is opened again misses no post, and tells when it has the newest', async () => {
  const { server, dispatch, state } = client;
  await connect(true);
  const earlier = await renderHook(client.store, useOpenChat, FEED);
  await until(() => expect(earlier.result.current).toBe(true));
  await earlier.unmount();

  // Nobody has the feed open at this point, so this post can reach the store only through the
  // answers held below.
  const missed = server.say(6, FEED, 'Пока никого не было');
  server.faults.holdAnswers('sync');
  server.faults.holdAnswers('getChatHistory');
  const { result, unmount } = await renderHook(client.store, useOpenChat, FEED);
  const heard = messageRecord(server.say(6, FEED, 'Уже при всех'), 1);
  const message = asMessage(heard)!;
  // The later post arrives live while the earlier one is still missing, which leaves a gap just
  // before the newest message.
  await act(async () => dispatch(messagesActions.received({ chatKey: 'channel:201', message })));
  await settle();
  // The earlier visit left the feed loaded, so the result is false because the catch-up hasn't
  // finished.
  expect(result.current).toBe(false);

  server.faults.releaseAnswers('sync');
  server.faults.releaseAnswers('getChatHistory');
  await until(() => expect(result.current).toBe(true));
  // The missed post takes its place before the one heard live, although it arrived later.
  expect(state().messages.byChat.get('channel:201')!.ids.slice(-2)).toEqual([missed.id, heard.id]);
  await unmount();
});

test('posts are marked read, of which only the number is known', async () => {
  const counted = () => client.state().unread.channels['channel:201'];
  await connect(true);
  await act(async () => {
    // A channel's unread posts come as a number, here 2, without ids. selectUnread falls back to
    // that number when byChat has nothing for the chat.
    client.dispatch(unreadActions.setAll({ items: {}, channelsUnread: { 201: 2 } }));
  });
  const { unmount } = await renderHook(client.store, useOpenChat, FEED);
  await until(() => expect([marks(), counted()]).toEqual([1, undefined]));
  const post = { chatKey: 'channel:201', postId: 1e9, raisesBadge: true } as const;
  // Reading has removed the number, so the bump makes selectUnread return a value again. That runs
  // the second effect of useReadMarks: marks go from 1 to 2, and the number is gone once more.
  await act(async () => client.dispatch(unreadActions.bumpChannel(post)));
  await settle();
  expect([marks(), counted()]).toEqual([2, undefined]);
  await unmount();
});

test('a chat that begins anew is not read before its newest page is there', async () => {
  const { faults } = client.server;
  await client.dispatch(loadHistory(CHAT.chatId, CHAT.chatType));
  const { id } = client.server.say(2, { chatId: 1, chatType: 'user' }, 'Ты где?');
  await count(id);
  faults.holdAnswers('getChatHistory');
  // This answer tells the client to begin the chat anew, so the page loaded above no longer stands
  // for its newest messages.
  faults.answerNext('sync', [{ ...CHAT, hasMore: false, resetRequired: true }]);
  const { unmount } = await renderHook(client.store, useOpenChat, CHAT);
  await connect(true);
  await settle();
  await settle();
  // The count is known, but the new page is still held. Marking now would use up the one chance to
  // pin the band.
  expect(marks()).toBe(0);
  faults.releaseAnswers('getChatHistory');
  await settle();
  expect(client.state().unread.boundary[KEY]).toBe(id);
  expect(marks()).toBe(1);
  await unmount();
});
