// @vitest-environment jsdom
import { Messenger } from '@/lib/messenger';
import { Unheard } from '@/lib/requestsUnderWay';
import { messagesActions } from '@/messages/slice';
import type { Message } from '@/messages/types';

import { signedIn } from '../../../test/signedIn';
import { chatMemberActions } from '../member/slice';
import { loadTimeline } from '../timeline';
import { forgetDeletedChat } from './forgetDeletedChat';
import { deleteChat, reconcileDeletedChats } from './requests';

let client: Awaited<ReturnType<typeof signedIn>>;
// The tests rely on the loaded timeline to list the chat with user 2.
beforeEach(async () => {
  client = await signedIn(1);
  await client.dispatch(loadTimeline());
});
afterEach(() => client.close());

const KEY = 'user:2';

/**
 * Puts messages straight into the store, past the server, so a test can pick their ids. Negative
 * ones stand for messages that the server hasn't numbered.
 */
const hold = (...messages: Pick<Message, 'id' | 'pending' | 'failed'>[]) => {
  for (const fields of messages) {
    const message = { date: 1, ...fields };
    client.dispatch(messagesActions.optimisticAdd({ chatKey: KEY, message }));
  }
};

/** What the store still knows of the chat with user 2. */
const chat = () => {
  const { chatMember, chats, drafts, messages, unread } = client.state();
  return {
    isListed: !!chats.items.get(KEY),
    hasPreview: chats.previews.has(KEY),
    isMuted: KEY in chatMember.muted,
    draft: drafts.byChat[KEY]?.text,
    ids: messages.byChat.get(KEY)?.ids ?? [],
    unread: unread.byChat.get(KEY) ?? [],
    deletion: chats.deleted[KEY],
  };
};

/**
 * Leaves out the deletion number, which each test adds: it is 1 after the first deletion made here
 * and undefined after one from elsewhere.
 */
const nothing = {
  isListed: false,
  hasPreview: false,
  isMuted: false,
  draft: '',
  ids: [],
  unread: [],
};

test('a deleted chat leaves nothing, here or at the server', async () => {
  const { dispatch, sent, server } = client;
  const { id } = server.say(2, { chatId: 1, chatType: 'user' }, 'Забудь');
  await dispatch(loadTimeline());
  dispatch(chatMemberActions.setMuted({ chatKey: KEY, muted: true }));
  // The failed message must not keep the chat alive: applyFloor disregards it and removeChat then
  // drops it.
  hold({ id }, { id: -1, failed: true });
  expect(chat()).toMatchObject({
    isListed: true,
    isMuted: true,
    unread: expect.arrayContaining([id]),
  });

  expect(await dispatch(deleteChat(2, 'user', true))).toMatchObject({
    ok: true,
    forBothApplied: true,
  });
  expect(chat()).toEqual({ ...nothing, deletion: 1 });
  // Loading again shows that the server no longer lists the chat either, so it doesn't return.
  await dispatch(loadTimeline());
  expect(chat().isListed).toBe(false);

  // Both sides are asked for here too, but the request for a bot goes out without forBoth.
  await dispatch(deleteChat(301, 'bot', true));
  expect(sent('deleteChat')).toEqual([
    { chatId: 2, chatType: 'user', forBoth: true },
    { chatId: 301, chatType: 'bot' },
  ]);
});

test('what is still being sent keeps the chat', async () => {
  const { dispatch, server } = client;
  // The floor of 1e9 takes 119 along, while the pending -1 remains and keeps the chat listed. The
  // answer says nothing about the other side, hence the null.
  hold({ id: 119 }, { id: -1, pending: true });
  server.faults.answerNext('deleteChat', { status: true, mid: 1e9 });
  expect(await dispatch(deleteChat(2, 'user', false))).toMatchObject({
    ok: true,
    forBothApplied: null,
  });
  expect(chat()).toMatchObject({
    isListed: true,
    hasPreview: false,
    ids: [-1],
    deletion: undefined,
  });

  // A null floor takes the pending message too, so now the chat goes.
  dispatch(forgetDeletedChat(2, 'user', null, 'elsewhere'));
  expect(chat()).toEqual({ ...nothing, deletion: undefined });
});

// The first reply is a refusal with its own code. The second carries a floor but no status, so it
// doesn't pass for a success.
test.each([
  [{ status: false, errors: ['CHAT_NOT_FOUND'] }, 'CHAT_NOT_FOUND'],
  [{ mid: 5 }, 'UNKNOWN'],
])('the answer %j deletes nothing and is told as %s', async (reply, code) => {
  const { dispatch, server, state } = client;
  server.faults.answerNext('deleteChat', reply);
  // Compared by identity below, so even a dispatch that rebuilt the state with equal contents
  // would fail the test.
  const before = state();
  expect(await dispatch(deleteChat(2, 'user', false))).toMatchObject({ ok: false, code });
  expect(state()).toBe(before);
});

describe('without an answer', () => {
  // Taken before the spy replaces emit, so that lose can still reach the real one.
  const emit = Messenger.emit.bind(Messenger);
  const write = (text: string) => client.server.say(2, { chatId: 1, chatType: 'user' }, text).id;
  // Leaves one request unheard, after the server has carried it out or without that. Either way a
  // new message is written before the sender learns of the failure. The mock serves a single call,
  // so the question that follows reaches the server.
  const lose = (isCarriedOut: boolean) =>
    vi.spyOn(Messenger, 'emit').mockImplementationOnce(async (...sent) => {
      if (isCarriedOut) await emit(...sent);
      write('Ещё не читал');
      throw new Unheard('operation has timed out');
    });

  test('the chat is deleted once the server says so, and what was written since is not', async () => {
    const { dispatch, server, sent } = client;
    lose(true);
    expect(await dispatch(deleteChat(2, 'user', true))).toMatchObject({ ok: true });
    // The outcome was learnt by asking about deletions, not by sending this one again.
    expect(sent('deleteChat')).toHaveLength(1);
    const left = server.world.findChat(1, { chatId: 2, chatType: 'user' })!;
    // The message written after the deletion lies above its floor and so survives it.
    expect(left.messages.at(-1)!.id).toBeGreaterThan(left.deletedUpTo.get(1)!);
  });

  test('an earlier deletion stands for none', async () => {
    const { dispatch, sent, state } = client;
    await dispatch(deleteChat(2, 'user', false));
    write('Снова здесь');
    await dispatch(loadTimeline());
    const before = state();
    // The server still reports the first deletion, but its floor lies below the newer message held
    // here, so it doesn't pass for the second one.
    lose(false);
    expect(await dispatch(deleteChat(2, 'user', false))).toMatchObject({ ok: false });
    expect(state()).toBe(before);
    // This is the first deletion; the lost one never got to the server.
    expect(sent('deleteChat')).toHaveLength(1);
  });
});

test('deletions made while the phone was away are caught up with', async () => {
  const { dispatch, server, state } = client;
  // Lets the test decide what the server reports, whatever it really holds.
  const reconcile = async (...chats: object[]) => {
    server.faults.answerNext('getDeletedChats', { status: true, chats });
    await dispatch(reconcileDeletedChats());
  };
  const deleted = { chatId: 2, chatType: 'user', mid: 1e9, hidden: false };

  const before = state();
  // Neither entry concerns this device: a floor of 1 lies below what is held, and chat 4000 isn't
  // listed.
  await reconcile({ ...deleted, mid: 1 }, { ...deleted, chatId: 4000, hidden: true });
  expect(state()).toBe(before);

  hold({ id: 119 });
  dispatch(chatMemberActions.setMuted({ chatKey: KEY, muted: true }));
  await reconcile(deleted);
  // Emptied but not hidden, the chat keeps its place and its mute.
  expect(chat()).toMatchObject({ isListed: true, isMuted: true, hasPreview: false, ids: [] });
  // No message is left to delete by now, so this one applies only because the chat is hidden and
  // still listed.
  await reconcile({ ...deleted, hidden: true });
  expect(chat()).toEqual({ ...nothing, deletion: undefined });
});
