// @vitest-environment jsdom
import { startClient } from './client';
import { startServer, type LocalServer } from '../server/start';
import { chatKey, type ChatType } from '../src/store/chatKey';

const ANNA = 1;
const ILYA = 2;

let server: LocalServer;

beforeAll(async () => {
  server = await startServer({ quiet: true });
});
afterAll(() => server.close());

/**
 * Starts an app with its own modules and storage, signs it in and resolves once its chat list is
 * loaded. Both people can therefore run in one test without sharing a store.
 */
const open = async (userId: number) => {
  const client = await startClient(server, async () => ({
    ...(await import('@/chats/deletion/requests')),
    ...(await import('@/chats/member/requests')),
    ...(await import('@/chats/requests')),
    ...(await import('@/messages/outbox/forwardMessages')),
    ...(await import('@/messages/outbox/sendMessage')),
    ...(await import('@/messages/deletion')),
    ...(await import('@/messages/reactions/requests')),
    ...(await import('@/messages/requests')),
    ...(await import('@/chats/typing/subscriptions')),
  }));
  await client.openAs(userId);
  // Gives the messages in the order of the chat's ids. A chat that the state does not hold gives
  // an empty array, so a check against [] passes both for an emptied chat and for an absent one.
  const messagesOf = (chatId: number, chatType: ChatType = 'user') => {
    const chat = client.state().messages.byChat.get(chatKey(chatId, chatType));
    return chat?.ids.map((id) => chat.entities.get(id)!) ?? [];
  };
  return { ...client, messagesOf };
};

test('two people hold a conversation, and each sees what the other does', async () => {
  const anna = await open(ANNA);
  const ilya = await open(ILYA);
  await anna.dispatch(anna.api.loadHistory(ILYA, 'user'));
  await ilya.dispatch(ilya.api.loadHistory(ANNA, 'user'));
  const eventually = (check: () => void) => vi.waitFor(check);
  // Both look up the newest message at each call, so they move on to another message as soon as
  // one is added or deleted.
  const seenByAnna = () => anna.messagesOf(ILYA).at(-1);
  const seenByIlya = () => ilya.messagesOf(ANNA).at(-1);

  anna.dispatch(anna.api.sendTyping(ILYA, 'user'));
  // Ilya's state files the mark under his chat with Anna, and within that under the id of whoever
  // types.
  await eventually(() =>
    expect(ilya.state().typing.byChat[chatKey(ANNA, 'user')]).toHaveProperty(`${ANNA}`),
  );

  await anna.dispatch(anna.api.sendMessage(ILYA, 'user', 'Купи <хлеб> & молоко'));
  await eventually(() => expect(seenByIlya()?.text).toContain('молоко'));
  // Checked once, without waiting: the typing mark has to be gone by the time the message is seen.
  expect(ilya.state().typing.byChat[chatKey(ANNA, 'user')]).toBeUndefined();
  const { id } = seenByIlya()!;
  // Anna's copy must have taken over the id that Ilya got and no longer count as pending, as the
  // later steps address the message by this id on both sides.
  expect(seenByAnna()?.id).toBe(id);
  expect(seenByAnna()?.pending).toBeFalsy();
  expect(ilya.state().unread.byChat.get(chatKey(ANNA, 'user'))).toContain(id);

  ilya.dispatch(ilya.api.readChat(ANNA, 'user'));
  await eventually(() => expect(seenByAnna()?.unread).toBeFalsy());

  await ilya.dispatch(ilya.api.setMessageReaction(id, 'like', 'toggle'));
  await eventually(() => expect(seenByAnna()?.reactions).toEqual({ like: 1 }));

  expect(await anna.dispatch(anna.api.editMessage(id, 'Купи хлеб'))).toBe(true);
  await eventually(() => expect(seenByIlya()?.text).toBe('Купи хлеб'));
  // Ilya did not write the message, so his edit has to resolve to false instead of rejecting.
  expect(await ilya.dispatch(ilya.api.editMessage(id, 'Сама купи'))).toBe(false);

  expect(await ilya.dispatch(ilya.api.setSticky(ANNA, 'user', id, true))).toBe(true);
  await eventually(() => expect(anna.state().chats.sticky[chatKey(ILYA, 'user')]).toContain(id));

  // The forward becomes the newest message on both sides. Until it is deleted below, seenByAnna
  // and seenByIlya no longer give the message with `id`.
  await ilya.dispatch(ilya.api.forwardMessages(ANNA, 'user', [seenByIlya()!]));
  await eventually(() => expect(seenByAnna()?.attachments?.[0]?.type).toBe('forward'));

  const last = seenByAnna()!.id;
  await ilya.dispatch(ilya.api.deleteMessage(last));
  await eventually(() => {
    expect(anna.messagesOf(ILYA).map((message) => message.id)).not.toContain(last);
    expect(ilya.messagesOf(ANNA).map((message) => message.id)).not.toContain(last);
  });

  // With false as the last argument only Anna loses the chat, and Ilya still has the first message
  // as his newest.
  expect(await anna.dispatch(anna.api.deleteChat(ILYA, 'user', false))).toMatchObject({ ok: true });
  expect(anna.messagesOf(ILYA)).toEqual([]);
  expect(seenByIlya()?.id).toBe(id);
  await ilya.dispatch(ilya.api.sendMessage(ANNA, 'user', 'Ты здесь?'));
  // The new message brings the chat back for Anna, but the history she deleted must not return
  // with it, hence the comparison with the whole list.
  await eventually(() =>
    expect(anna.messagesOf(ILYA).map(({ text }) => text)).toEqual(['Ты здесь?']),
  );

  // With true the chat goes for both. Anna learns of it from the server and is waited for, while
  // Ilya's own list has to be empty afterwards without further waiting.
  expect(await ilya.dispatch(ilya.api.deleteChat(ANNA, 'user', true))).toMatchObject({ ok: true });
  await eventually(() => expect(anna.messagesOf(ILYA)).toEqual([]));
  expect(ilya.messagesOf(ANNA)).toEqual([]);
  expect(server.complaints).toEqual([]);
  anna.close();
  ilya.close();
});
