// @vitest-environment jsdom
import { unreadActions } from '@/chats/unread/slice';
import { config } from '@/lib/config';
import { Messenger } from '@/lib/messenger';
import { request } from '@/lib/request';
import { Unheard } from '@/lib/requestsUnderWay';
import type { ChatKey } from '@/store/chatKey';
import { endSession } from '@/store/sameSession';
import { createStore } from '@/store/store';
import { attachUntouched } from '@/sync/untouched';

import { editMessage, loadHistory, readChat } from './requests';
import { messagesActions } from './slice';
import type { Message } from './types';
import { startServer, type LocalServer } from '../../server/start';
import { TestClient } from '../../server/testClient';

const [ANNA, ILYA, VERA] = [1, 2, 3];
const GROUP = 50;
const KEY: ChatKey = `group:${GROUP}`;

let server: LocalServer;
/**
 * The server and the login last for the whole run, while each test gets a new store. The group's
 * messages pile up on the server, so later tests compare the end of the list.
 */
let store = createStore();

const say = (from: number, text = 'Привет') =>
  server.say(from, { chatId: GROUP, chatType: 'group' }, text).id;

beforeAll(async () => {
  server = await startServer({
    quiet: true,
    content: {
      people: [
        { id: ANNA, phone: '+70000000001', name: 'Анна', seenMinutesAgo: 5 },
        { id: ILYA, phone: '+70000000002', name: 'Илья', seenMinutesAgo: 5 },
        { id: VERA, phone: '+70000000003', name: 'Вера', seenMinutesAgo: 5 },
      ],
      groups: [{ id: GROUP, name: 'Дача', owner: ANNA, members: [ANNA, ILYA, VERA] }],
      channels: [],
      bots: [],
      conversations: [],
    },
  });
  // The address exists once the server has started, and it goes into the config before Anna's
  // session begins. The client under test is Anna from here on.
  Object.assign(config, { socketUrl: server.url });
  await Messenger.authenticated(server.tokenFor(ANNA));
});
beforeEach(() => {
  store = createStore();
});
afterAll(async () => {
  Messenger.logout();
  await server.close();
  expect(server.complaints).toEqual([]);
});

const held = () => store.getState().messages.byChat.get(KEY);

describe('history', () => {
  const load = (from?: number) => store.dispatch(loadHistory(GROUP, 'group', from));

  test('comes page by page, with the people who wrote it', async () => {
    // Of 99 messages the first page takes indexes 49 to 98, exactly 50, so more is expected. The
    // second brings the other 49, fewer than a page, which ends the history. This needs a group
    // where nobody has written yet.
    const ids = Array.from({ length: 99 }, (_, i) => say(i % 2 ? ILYA : VERA));
    await load();
    expect(held()).toMatchObject({ loaded: true, hasMore: true, ids: ids.slice(49) });
    const vera = () => store.getState().users.entities.get(VERA);
    // loadHistory doesn't wait for the people, so Vera's name may come after the messages.
    await vi.waitFor(() => expect(vera()?.name).toBe('Вера'));
    await load(ids[49]);
    expect(held()).toMatchObject({ hasMore: false, ids });
  });

  // Each row gives the reply, the ids held afterwards and whether asking again would be useless. A
  // final refusal leaves an empty chat, a passing one or a reply without a list leaves none, so
  // that it can be asked for again. The null beside message 5 is skipped and doesn't spoil the
  // page.
  test.each([
    ['a refusal for good', { status: false, errors: ['FORBIDDEN'] }, [], true],
    ['a refusal that may pass', { status: false, errors: ['OVERLOADED'] }, undefined, false],
    ['no list', { status: true }, undefined, false],
    ['a record with the list', { messages: [{ id: 5, date: 1 }, null] }, [5], true],
  ])('%s', async (_, reply, ids, isDone) => {
    server.faults.answerNext('getChatHistory', reply);
    expect(await load()).toBe(isDone);
    expect(held()?.ids).toEqual(ids);
  });

  test('that is older than an own message waits for the newest page', async () => {
    const theirs = say(VERA);
    const own = server.say(ANNA, { chatId: GROUP, chatType: 'group' }, 'Ок');
    store.dispatch(messagesActions.resetChat({ chatKey: KEY }));
    // The event creates the chat without marking it as loaded. The page before this message is
    // therefore dropped, and the newest page then brings all three messages in their order.
    store.dispatch(messagesActions.received({ chatKey: KEY, message: own as Message }));
    const later = say(VERA);
    expect(await load(own.id)).toBe(false);
    await load();
    expect(held()?.ids.slice(-3)).toEqual([theirs, own.id, later]);
  });

  test('that would leave a hole before it is dropped', async () => {
    const ids = Array.from({ length: 120 }, () => say(ILYA));
    await load();
    server.faults.holdAnswers('getChatHistory');
    // The oldest message held is ids[70]. After the reset 50 new ones fill the newest page by
    // themselves, so whichever answer comes first, ids[70] is not in the store and the page before
    // it has nothing to join.
    const older = load(held()!.ids[0]);
    await vi.waitFor(() => expect(server.received.at(-1)?.type).toBe('getChatHistory'));
    store.dispatch(messagesActions.resetChat({ chatKey: KEY }));
    Array.from({ length: 50 }, () => ids.push(say(ILYA)));
    const newest = load();
    server.faults.releaseAnswers('getChatHistory');
    await Promise.all([older, newest]);
    expect(held()?.ids).toEqual(ids.slice(-50));
  });

  test('that comes after a logout is nobody’s', async () => {
    server.faults.holdAnswers('getChatHistory');
    const loading = load();
    await vi.waitFor(() => expect(server.received.at(-1)?.type).toBe('getChatHistory'));
    // The session ends while the answer is held back. Awaiting the load afterwards gives a late
    // page its chance to show up in the store.
    endSession();
    server.faults.releaseAnswers('getChatHistory');
    await loading;
    expect(held()).toBeUndefined();
  });
});

describe('an edit', () => {
  const edit = (...args: Parameters<typeof editMessage>) => store.dispatch(editMessage(...args));

  test('is made by the server, for everybody', async () => {
    const ilya = new TestClient(server, server.tokenFor(ILYA));
    await ilya.next('start');
    const id = say(ANNA);
    // Two spaces are cut from the front, so the mention moves from offset 3 to 1 and still covers
    // the four letters after the @.
    const mention = { userId: ILYA, offset: 3, length: 4 };
    expect(await edit(id, '  @Илья, ты где? ', [mention], { noPreview: false })).toBe(true);
    const { data } = await ilya.next('messageWasEdited');
    const mentions = [{ ...mention, offset: 1 }];
    expect(data).toMatchObject({ messageId: id, text: '@Илья, ты где?', mentions });

    await request('messageDelete', { messageId: id });
    expect((await ilya.next('messageWasDeleted')).data).toMatchObject({ messageId: id });
    expect(await edit(id, 'Поздно')).toBe(false);
    ilya.close();
  });

  test('whose answer gets lost is not sent again over a newer one of another device', async () => {
    const id = say(ANNA);
    const messages: Message[] = [{ id, date: 1, text: 'Привет' }];
    store.dispatch(messagesActions.historyLoaded({ chatKey: KEY, messages, hasMore: false }));
    attachUntouched(store);
    const emit = Messenger.emit.bind(Messenger);
    // The real emit runs first, so the server has dealt with the edit by the time Unheard is
    // thrown, and `meanwhile` falls between the two. The replacement holds for one call, so an
    // edit made inside `meanwhile` goes through.
    const loseAnswer = (meanwhile: () => unknown = () => {}) =>
      vi.spyOn(Messenger, 'emit').mockImplementationOnce(async (...sent) => {
        await emit(...sent);
        await meanwhile();
        throw new Unheard('operation has timed out');
      });
    const message = server.world.messages.get(id)!;

    loseAnswer();
    expect(await edit(id, 'Я & "ты" <3')).toBe(true);
    // Writes to the server's own record, as an edit from elsewhere would. Sending 'Правка' again
    // would wipe it out, so the edit has to report failure instead.
    loseAnswer(() => (message.text = 'Новее'));
    expect(await edit(id, 'Правка')).toBe(false);
    expect(message.text).toBe('Новее');
    // Its fate is of no interest any more.
    loseAnswer(() => edit(id, 'Ещё раз'));
    expect(await edit(id, 'Правка')).toBe(true);
    expect(message.text).toBe('Ещё раз');
  });

  test('without text needs media', async () => {
    // Emptied in place, so that the list shows what this test sends. A blank text is turned down
    // before any request; with allowEmpty it goes out as an empty string, and the optional fields
    // are left out.
    server.received.length = 0;
    expect(await edit(5, ' \n')).toBe(false);
    expect(server.received).toEqual([]);
    server.faults.answerNext('messageEdit', 'ok' as never);
    expect(await edit(5, ' ', [], { allowEmpty: true })).toBe(true);
    expect(server.received[0].payload).toEqual({ type: 'messageEdit', messageId: 5, text: '' });
  });
});

describe('reading a chat', () => {
  const CHANNEL: ChatKey = 'channel:7';
  const posts = [1, 2, 3, 4].map((id): Message => ({ id, date: id }));

  // Fills the store, reads the chat and returns the pinned boundary. Message 5 is deleted, which
  // matters where posts are counted from the end. Without `live` the unread state has not been
  // set, and readChat pins nothing.
  const read = (chatKey: ChatKey, unread: number[] | number, live = true) => {
    const messages = [...posts, { id: 5, date: 5, deletedAt: 9 }];
    store.dispatch(messagesActions.historyLoaded({ chatKey, messages, hasMore: false }));
    if (live) store.dispatch(unreadActions.setAll({}));
    if (typeof unread === 'number') {
      store.dispatch(unreadActions.timelineChannels({ 7: { id: 7, unread } }));
    } else {
      for (const messageId of unread) {
        store.dispatch(unreadActions.addMessage({ chatKey, messageId }));
      }
    }
    const [type, id] = chatKey.split(':');
    store.dispatch(readChat(Number(id), type as 'user', { pinBoundary: true }));
    const state = store.getState().unread;
    expect(state.byChat.has(chatKey) || chatKey in state.channels).toBe(false);
    return state.boundary[chatKey];
  };

  // Of the unread ids 99, 4, 3 and 0 the chat lists 4 and 3, so the boundary is 3. In the channel
  // the posts that aren't deleted are 4, 3, 2, 1 from the end: three unread ones begin at 2, and
  // 30 run past the end and stop at 1.
  test.each<[string, ChatKey, number[] | number, boolean, number | undefined]>([
    ['the first one that is listed', KEY, [99, 4, 3, 0], true, 3],
    ['none while the counts are old', KEY, [3], false, undefined],
    ['none when all is read', KEY, [], true, undefined],
    ['as many posts from the end as are unread', CHANNEL, 3, true, 2],
    ['the oldest post when more are unread', CHANNEL, 30, true, 1],
  ])('remembers where the unread messages began: %s', (_, chatKey, unread, live, boundary) => {
    expect(read(chatKey, unread, live)).toBe(boundary);
  });

  test('does not move the mark', () => {
    read(KEY, [3]);
    // By itself this second reading would begin at 4; the boundary from the first one stays.
    expect(read(KEY, [4])).toBe(3);
  });
});
