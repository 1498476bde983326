// @vitest-environment jsdom
import { act } from 'react';

import { config } from '@/lib/config';
import { Messenger } from '@/lib/messenger';
import { selectChatUploads } from '@/media/uploads/selectors';
import { uploadsActions } from '@/media/uploads/slice';
import type { UploadItem } from '@/media/uploads/types';
import { draftsActions } from '@/messages/drafts/slice';
import { messagesActions } from '@/messages/slice';
import type { Message } from '@/messages/types';
import { authActions } from '@/session/slice';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { createStore } from '@/store/store';

import { type LinkChoice, writingActions } from './slice';
import { useSending } from './useSending';
import { useTypingSignal } from './useTypingSignal';
import { useWriting } from './useWriting';
import { startServer, type LocalServer } from '../../../server/start';
import { renderHook } from '../../../test/renderHook';

/**
 * vi.mock is moved above the imports, so what its factory refers to has to be hoisted as well. The
 * tests read titles and callbacks from the calls of this function instead of drawing a sheet.
 */
const show = vi.hoisted(() => vi.fn());
vi.mock('@/ui/sheet', () => ({ useKeyboardSafeSheet: () => show }));

const [ANYA, MAXIM, FAMILY] = [1, 2, 101];
const CHAT: ChatRef = { chatId: MAXIM, chatType: 'user' };
const LINK = 'https://example.com/a';

/**
 * One server serves all the tests, while the store is new for each. Requests are counted in
 * server.received, which is emptied before every test so that counts start at zero.
 */
let server: LocalServer;
let store = createStore();
beforeAll(async () => {
  server = await startServer({ quiet: true });
  // Has to be set before Messenger connects, or it would go to the configured address.
  Object.assign(config, { socketUrl: server.url });
  await Messenger.authenticated(server.tokenFor(ANYA));
});
beforeEach(() => {
  store = createStore();
  store.dispatch(authActions.tokenReceived({ jwt: server.tokenFor(ANYA), userId: ANYA }));
  server.received.length = 0;
  show.mockClear();
});
afterAll(async () => {
  Messenger.logout();
  await server.close();
  // Nothing empties this list between tests, so an entry left by any of them fails the run here.
  expect(server.complaints).toEqual([]);
});

/** A message that both sides have. */
const said = (chat: ChatRef, text: string, from = ANYA): Message => {
  // The server gives the id, so later requests that name this message refer to one it knows.
  const { id } = server.say(from, chat, text);
  const message: Message = { id, from, date: 1, text };
  const key = chatKey(chat.chatId, chat.chatType);
  store.dispatch(messagesActions.syncMerged({ chatKey: key, messages: [message] }));
  return message;
};

/**
 * Mounts the three hooks in one component, with useSending fed by the Writing of the same render,
 * so that a reply started through one is seen by the other.
 */
const open = async (chat = CHAT) => {
  const useBoth = (shown: ChatRef) => {
    const writing = useWriting(shown);
    return { writing, send: useSending(shown, writing), onTyping: useTypingSignal(shown) };
  };
  const { result, unmount } = await renderHook(store, useBoth, chat);
  // Steps get the hooks of the latest render, because older closures still hold an earlier reply
  // or edit. The async act lets effects and settled promises run before the next line.
  const run = <T>(step: (current: typeof result.current) => T) =>
    act(async () => step(result.current));
  return { result, run, unmount };
};

const sent = (type: string) =>
  server.received.filter((request) => request.type === type).map(({ payload }) => payload);
/**
 * The request wraps the message; scheduleDate lies beside it, not inside.
 */
const messages = () => sent('message').map((payload) => (payload as { message: object }).message);
/**
 * An immediate send isn't awaited by the hook, so its requests have to be waited for.
 */
const arrived = (count: number) => vi.waitFor(() => expect(messages()).toHaveLength(count));

/**
 * Does the composer's part: whether the card is off is worked out from the link in the draft, not
 * from the text handed to `send`.
 */
const draft = (text: string) =>
  store.dispatch(draftsActions.localEdit({ chatKey: 'user:2', text, date: 1 }));

const chooseCard = (choice: Partial<LinkChoice>) =>
  store.dispatch(writingActions.linkChosen({ chatKey: 'user:2', ...choice }));

/**
 * Unfinished and without a url. Tests that need media ready to go override `status` and `url`.
 */
const photo: UploadItem = {
  clientKey: 'photo',
  kind: 'image',
  localUri: 'file:///photo',
  status: 'uploading',
  progress: 0.5,
};

test('a new message answers once, and leaves out the card that was switched off once', async () => {
  const { result, run } = await open();
  const question = said(CHAT, 'Когда?', MAXIM);
  await run(({ writing }) => writing.startReply(question));
  // The draft has marks around the link and the sent text has none. The address found in the draft
  // must still equal LINK, or the choice below would not apply to it.
  draft(`Вот **${LINK}**`);
  chooseCard({ turnedOffFor: LINK });
  await run(({ send }) => send(`Вот ${LINK}`, undefined, undefined, { silent: true }));
  expect(result.current.writing.replyTo).toBeNull();
  await run(({ send }) => send(`Ещё ${LINK}`));
  await arrived(2);
  expect(messages()).toMatchObject([
    { text: `Вот ${LINK}`, replyTo: question.id, noPreview: true, silent: true },
    { text: `Ещё ${LINK}` },
  ]);
  // toMatchObject overlooks extra fields, so their absence is checked apart.
  expect(messages()[1]).not.toHaveProperty('noPreview');
  expect(messages()[1]).not.toHaveProperty('replyTo');
});

test.each<[ChatRef, boolean]>([
  [CHAT, true],
  [{ chatId: FAMILY, chatType: 'group' }, true],
  [{ chatId: 301, chatType: 'bot' }, true],
  [{ chatId: 1, chatType: 'external-resource' }, false],
])('messages wait to be forwarded into %j: %j', async (chat, isForwarded) => {
  const [first, second] = ['Раз', 'Два'].map((text) => said(CHAT, text));
  const pending = { fromKey: 'user:2', ids: [first.id, second.id] } as const;
  // `as const` makes the ids read-only, and the copy gives the action an ordinary array.
  store.dispatch(messagesActions.forwardStarted({ ...pending, ids: [...pending.ids] }));
  const { result, run } = await open(chat);
  expect(result.current.writing.forwards).toEqual(isForwarded ? [first, second] : []);
  // The chat doesn't show the forward, yet it stays pending in the store for another chat to take.
  if (!isForwarded) return expect(store.getState().messages.pendingForward).toEqual(pending);

  await run(({ writing }) => writing.startReply(first));
  // Empty text and no uploads make isFilled false: the one message that arrives is the forward,
  // and the reply is still there afterwards.
  await run(({ send }) => send(''));
  await arrived(1);
  expect(result.current.writing).toMatchObject({ forwards: [], replyTo: first });
  expect(messages()).toMatchObject([{ text: '', forward: [first.id, second.id] }]);
});

test('a forward ends when its messages are gone', async () => {
  const message = said(CHAT, 'Раз');
  store.dispatch(messagesActions.forwardStarted({ fromKey: 'user:2', ids: [message.id] }));
  const { run } = await open();
  // The ids remain in pendingForward, but none finds an entity any more, so isLost turns true and
  // the effect in usePendingForwards clears the forward.
  await run(() =>
    store.dispatch(messagesActions.deleted({ chatKey: 'user:2', messageId: message.id })),
  );
  expect(store.getState().messages.pendingForward).toBeNull();
});

test('an edit tells only what changes, and leaves the draft and its link card alone', async () => {
  const { run } = await open();
  draft(LINK);
  // No edit is running, so the choice lands on the chat's own link. The same call further down,
  // made during an edit, lands on that edit.
  chooseCard({ turnedOffFor: LINK });
  // noPreview is set on this copy alone, which is enough because startEdit keeps the message it is
  // given.
  const message = { ...said(CHAT, `Было ${LINK}`), noPreview: true };
  const staged = () => store.getState().uploads.byChat[`edit:${message.id}`];

  await run(({ writing }) => writing.startEdit(message));
  store.dispatch(uploadsActions.addItems({ chatKey: `edit:${message.id}`, items: [photo] }));
  await run(({ send }) => send(`Стало ${LINK}`));
  // The photo is taken off the edit on send and removed for good once the edit is saved.
  await vi.waitFor(() => expect(staged()).toBeUndefined());

  await run(({ writing }) => writing.startEdit(message));
  chooseCard({ turnedOnFor: LINK });
  await run(({ send }) => send(`Стало ${LINK}`));
  await vi.waitFor(() => expect(sent('messageEdit')).toHaveLength(2));
  // First edit: the card was off and stays off, so nothing is told. Second: turnedOnFor equals the
  // link, the card is on, and the difference goes out as noPreview: false.
  expect(sent('messageEdit')[0]).not.toHaveProperty('noPreview');
  expect(sent('messageEdit')[1]).toMatchObject({ messageId: message.id, noPreview: false });
  expect(show).not.toHaveBeenCalled();

  // The chat's turnedOffFor has outlived both edits, so the new message with the same link goes
  // out without its card.
  await run(({ send }) => send(LINK));
  await arrived(1);
  expect(messages()).toMatchObject([{ text: LINK, noPreview: true }]);
});

test('new media go with their edit; a refused one is told, and comes back with them', async () => {
  const { result, run } = await open();
  const message = said(CHAT, 'Было');
  const mediaKey = `edit:${message.id}`;
  const url = '/media/photo/tent-1-4x3.png';
  const items = [{ ...photo, status: 'done', progress: 1, url } as const];
  const staged = () => selectChatUploads(mediaKey)(store.getState()).length;
  // Refuses one edit; the second attempt at the end of the test goes through.
  server.faults.refuseNext('messageEdit', []);
  await run(({ writing }) => writing.startEdit(message));
  store.dispatch(uploadsActions.addItems({ chatKey: mediaKey, items }));
  await run(({ send }) => send('Стало'));
  expect(result.current.writing.editing).toBeNull();
  await vi.waitFor(() => expect(show.mock.lastCall?.[0]).toBe('Не удалось изменить сообщение'));
  // Until the sheet is dismissed, neither the edit nor its media are back.
  expect(staged()).toBe(0);
  // The sixth argument of `show` is what runs when the sheet has closed, and the edit is brought
  // back there.
  const onDismiss = show.mock.lastCall?.[5] as () => void;
  await run(onDismiss);
  expect(result.current.writing.editing).toBe(message);
  expect(staged()).toBe(1);

  await run(({ send }) => send('Стало'));
  await vi.waitFor(() => expect(store.getState().uploads.byChat[mediaKey]).toBeUndefined());
  const media = [{ type: 'image', url }];
  // Both requests carry the photo, so what was given back after the refusal could be sent again in
  // full.
  expect(sent('messageEdit')).toMatchObject([{ media }, { media }]);
});

test('an answer or an edit ends with its message, and nothing blames the time for that', async () => {
  const { result, run } = await open();
  said(CHAT, 'Раньше');
  const [answered, first, second] = ['Ноль', 'Раз', 'Два'].map((text) => said(CHAT, text));
  const chatKey = 'user:2';
  store.dispatch(messagesActions.historyLoaded({ chatKey, messages: [], hasMore: true }));
  const loseMessage = ({ id }: Message) =>
    run(() => store.dispatch(messagesActions.deleted({ chatKey, messageId: id })));

  // For a reply leaveEdit finds no edit, and it is the `ended` after it that clears replyTo.
  await run(({ writing }) => writing.startReply(answered));
  await loseMessage(answered);
  expect(result.current.writing.replyTo).toBeNull();

  await run(({ writing }) => writing.startEdit(first));
  store.dispatch(uploadsActions.addItems({ chatKey: `edit:${first.id}`, items: [photo] }));
  await loseMessage(first);
  expect(result.current.writing.editing).toBeNull();
  expect(store.getState().uploads.byChat).toEqual({});

  await run(({ writing }) => writing.startEdit(second));
  server.faults.refuseNext('messageEdit', []);
  // Holding the answer puts the deletion between the request and its refusal. saveEdit then sees
  // the message gone and returns before it shows anything.
  server.faults.holdAnswers('messageEdit');
  await run(({ send }) => send('Стало'));
  await loseMessage(second);
  server.faults.releaseAnswers('messageEdit');
  // Waiting for one more request gives the released refusal time to be handled; checked at once,
  // `show` would be untouched in any case.
  await Messenger.emit('message', { type: 'getDrafts' });
  expect(show).not.toHaveBeenCalled();
});

test('a message for later keeps everything until it is accepted', async () => {
  const { result, run } = await open();
  const [question, other] = ['Когда?', 'Где?'].map((text) => said(CHAT, text, MAXIM));
  // In seconds, one hour ahead.
  const scheduleDate = Math.floor(Date.now() / 1000) + 3600;
  const later = () => run(({ send }) => send('Потом', undefined, undefined, { scheduleDate }));
  await run(({ writing }) => writing.startReply(question));

  store.dispatch(uploadsActions.addItems({ chatKey: 'user:2', items: [photo] }));
  // The photo is still uploading, so the send is refused: 0 characters have gone, and the reply,
  // cleared at the start, is brought back.
  expect(await later()).toBe(0);
  expect(show).toHaveBeenCalledWith('Не удалось отложить', expect.stringContaining('Вложения'));
  expect(result.current.writing.replyTo).toBe(question);

  store.dispatch(uploadsActions.clearChat('user:2'));
  expect(await later()).toBe('Потом'.length);
  expect(result.current.writing.replyTo).toBeNull();
  expect(sent('message')).toMatchObject([{ scheduleDate, message: { replyTo: question.id } }]);

  await run(({ writing }) => writing.startReply(question));
  await act(async () => {
    const answer = result.current.send('Потом', undefined, undefined, { scheduleDate });
    // Runs while the answer is still under way. sendLater clears the old reply before its first
    // await, so a successful answer has nothing more to clear and leaves the new one alone.
    result.current.writing.startReply(other);
    await answer;
  });
  expect(result.current.writing.replyTo).toBe(other);
});

test('when only photos of a message for later are refused, neither its text nor its answer comes back', async () => {
  const { result, run } = await open();
  const url = '/media/photo/tent-1-4x3.png';
  // Eleven photos need two messages: the first is accepted and the second refused, which leaves 11
  // - 10 = 1 photo in the chat at the end.
  const items = Array.from({ length: 11 }, (_, i): UploadItem => {
    return { ...photo, clientKey: `${i}`, status: 'done', url };
  });
  store.dispatch(uploadsActions.addItems({ chatKey: 'user:2', items }));
  await run(({ writing }) => writing.startReply(said(CHAT, 'Когда?', MAXIM)));
  server.faults.answerNext('message', { status: true, scheduled: true, scheduledId: 900 });
  server.faults.refuseNext('message', ['SCHEDULE_LIMIT_REACHED']);
  const scheduleDate = Math.floor(Date.now() / 1000) + 3600;
  const answer = run(({ send }) => send('Потом', undefined, undefined, { scheduleDate }));
  // The text went with the first message, so `taken` is its full length, and sendLater returns
  // before it would bring the reply back.
  expect(await answer).toBe('Потом'.length);
  expect(show).toHaveBeenLastCalledWith('Не удалось отложить', expect.stringContaining('много'));
  expect(result.current.writing.replyTo).toBeNull();
  expect(selectChatUploads('user:2')(store.getState())).toHaveLength(1);
});

test('the others hear of the typing every three seconds, the own chat never', async () => {
  // Just Date is faked, since the socket needs real timers to deliver the signals.
  vi.useFakeTimers({ toFake: ['Date'] });
  const typeFor = async (chat: ChatRef) => {
    const { result } = await open(chat);
    // A hundred calls, at 0 to 9900 ms. A signal needs more than 3000 ms since the last one, so
    // they go out at 0, 3100, 6200 and 9300: four. The own chat must add none.
    for (let ms = 0; ms < 10_000; ms += 100) {
      result.current.onTyping();
      vi.advanceTimersByTime(100);
    }
  };
  await typeFor(CHAT);
  await typeFor({ chatId: ANYA, chatType: 'user' });
  vi.useRealTimers();
  await vi.waitFor(() => expect(sent('typing')).toHaveLength(4));
  expect(sent('typing')[0]).toMatchObject(CHAT);
});
