// @vitest-environment jsdom
import { takeOff } from '@/chats/hasGone';
import { loadMutedChats, setChatMuted } from '@/chats/member/requests';
import { chatMemberActions } from '@/chats/member/slice';
import { loadTimeline } from '@/chats/timeline';
import { applySnapshot, loadUnread } from '@/chats/unread/requests';
import { unreadActions } from '@/chats/unread/slice';
import { loadHistory } from '@/messages/requests';
import { messagesActions } from '@/messages/slice';

import { connectionActions } from './connectionSlice';
import type { Step } from './types';
import { unreadSnapshot } from '../../server/world/unread';
import { signedIn } from '../../test/signedIn';

/**
 * The client signs in as user 1, and everything that matters happens in the chat with user 2.
 */
const MAXIM = 2;
/**
 * Type and id joined by a colon, as the store names chats. It has to go with `MAXIM`, since
 * requests take the id and the type while actions take this key.
 */
const KEY = 'user:2';

let client: Awaited<ReturnType<typeof signedIn>>;
let messageId: number;
beforeEach(async () => {
  client = await signedIn(1);
  // Said before the timeline is loaded, so that each test begins with one unread message. To the
  // server the chat is user 1, as the sender sees it, while in the client's store it is `user:2`.
  messageId = client.server.say(MAXIM, { chatId: 1, chatType: 'user' }, 'Забудь').id;
  await client.dispatch(loadTimeline());
});
afterEach(() => client.close());

const muted = () => client.state().chatMember.muted[KEY] ?? false;
const mute = (isMuted: boolean) =>
  client.dispatch(chatMemberActions.setMuted({ chatKey: KEY, muted: isMuted }));

/** The server answers the question, but other things happen before the client hears of it. */
const ask = async (type: string, question: Step, meanwhile: () => unknown) => {
  const { dispatch, sent, server } = client;
  // Counted before the question goes out, since signing in or loading the timeline may have sent
  // the same type already. Only a higher count shows that this question is on its way.
  const asked = sent(type).length;
  server.faults.holdAnswers(type);
  const answered = dispatch(question);
  await vi.waitFor(() => expect(sent(type).length).toBeGreaterThan(asked));
  await meanwhile();
  server.faults.releaseAnswers(type);
  await answered;
};

test('what has changed since the question holds over the answer', async () => {
  // `mute` changes the store alone, so the server's answer knows nothing of it. It lasts only
  // because `load` applies the facts since the question once more, after the answer's own news.
  await ask('getMutedChats', loadMutedChats(), () => mute(true));
  expect(muted()).toBe(true);

  await ask('getChatHistory', loadHistory(MAXIM, 'user'), () =>
    client.dispatch(messagesActions.deleted({ chatKey: KEY, messageId })),
  );
  expect(client.state().messages.byChat.get(KEY)?.ids).not.toContain(messageId);

  await ask('getUnread', loadTimeline(), () => client.dispatch(unreadActions.clearChat(KEY)));
  expect(client.state().unread.byChat.get(KEY) ?? []).toEqual([]);
});

test('so does what the server has confirmed since', async () => {
  await ask('getMutedChats', loadMutedChats(), () =>
    client.dispatch(setChatMuted(MAXIM, 'user', true)),
  );
  expect(muted()).toBe(true);
});

test('of two answers that to the later question holds, whichever comes first', async () => {
  const { dispatch, server, state } = client;
  const anna = server.world.people.get(1)!;
  const askTwice = async (question: () => Step, meanwhile: () => unknown) => {
    // The first question waits 100 ms for its answer and the second none, so the answers arrive in
    // reverse order. Any further question is answered without delay.
    const delays = [100, 0];
    server.faults.answerDelayMs = () => delays.shift() ?? 0;
    const asked = server.received.length;
    const first = dispatch(question());
    // The first question must have reached the server before `meanwhile` changes the world.
    // Otherwise both could be answered from the same state, and the order would prove nothing.
    await vi.waitFor(() => expect(server.received.length).toBeGreaterThan(asked));
    meanwhile();
    await Promise.all([first, dispatch(question())]);
  };
  await askTwice(loadMutedChats, () => anna.muted.add(KEY));
  expect(muted()).toBe(true);

  expect(state().unread.byChat.get(KEY)).toContain(messageId);
  await askTwice(loadUnread, () => {
    // Moves user 1's read mark up to the message, so the server counts nothing as unread in this
    // chat from here on.
    server.world.findChat(1, { chatId: MAXIM, chatType: 'user' })!.readUpTo.set(1, messageId);
    dispatch(applySnapshot(unreadSnapshot(server.world, anna)));
  });
  expect(state().unread.byChat.has(KEY)).toBe(false);
});

test('a new count of what is unread forgets the changes before it', async () => {
  const { dispatch, state } = client;
  // The history answer is held only to keep something under way, since facts are listed just as
  // long as an answer is awaited.
  await ask('getChatHistory', loadHistory(MAXIM, 'user'), () => {
    dispatch(unreadActions.addMessage({ chatKey: KEY, messageId: 1e9 }));
    for (const action of takeOff('group:101')) dispatch(action);
    // The first was read on another device, and the group joined anew.
    dispatch(applySnapshot({ total: 1, itemsRoom: { 101: [5] } }));
    dispatch(unreadActions.addMessage({ chatKey: KEY, messageId: 1e9 + 1 }));
  });
  // If the change from before the snapshot were applied again with the history, 1e9 would be back
  // in this list, and group 101 would lose its 5.
  expect(state().unread.byChat.get(KEY)).toEqual([1e9 + 1]);
  expect(state().unread.byChat.get('group:101')).toEqual([5]);
});

test('an old count that comes after a newer one holds only for a moment', async () => {
  const { dispatch, server, state } = client;
  // Taken while the message is still unread, then dispatched after the newer count has been
  // loaded, like an event that was late.
  const old = unreadSnapshot(server.world, server.world.people.get(1)!);
  server.world.findChat(1, { chatId: MAXIM, chatType: 'user' })!.readUpTo.set(1, messageId);
  await dispatch(loadUnread());
  dispatch(applySnapshot(old));
  expect(state().unread.byChat.has(KEY)).toBe(true);
  await vi.waitFor(() => expect(state().unread.byChat.has(KEY)).toBe(false));
});

test('after a new connection the answer knows better', async () => {
  await ask('getMutedChats', loadMutedChats(), () => {
    mute(true);
    // A new connection makes every listed fact outdated, the muting before it included. Nothing is
    // left to apply over the answer, and the server was never told of the muting.
    client.dispatch(connectionActions.setStatus('connected'));
  });
  expect(muted()).toBe(false);
});

test('of two devices that change the same, the server knows who was last', async () => {
  // The local `mute(false)` plays the other device's change, which arrives while the server's
  // confirmation is held. The confirmation is heard last, so its value stays.
  await ask('updateChatMemberSettings', setChatMuted(MAXIM, 'user', true), () => mute(false));
  expect(muted()).toBe(true);
});
