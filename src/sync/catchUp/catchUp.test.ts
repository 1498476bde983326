// @vitest-environment jsdom
import { forgetDeletedChat } from '@/chats/deletion/forgetDeletedChat';
import { chatsActions } from '@/chats/slice';
import { loadHistory } from '@/messages/requests';
import { messagesActions } from '@/messages/slice';
import type { Message } from '@/messages/types';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { endSession } from '@/store/sameSession';

import { catchUpChat } from './catchUpChat';
import { rememberCursors } from './cursors';
import { refreshNear, refreshTail } from './refreshPages';
import { startAfresh, syncChat } from './syncChats';
import { syncOnReconnect } from './syncOnReconnect';
import { messageRecord } from '../../../server/world/views';
import { signedIn } from '../../../test/signedIn';

const [ANNA, ILYA, VERA] = [1, 2, 3];
/**
 * Eight groups are more than one sweep takes: it asks for five and skips three.
 */
const GROUPS = [50, 51, 52, 53, 54, 55, 56, 57];
const GROUP: ChatRef = { chatId: GROUPS[0], chatType: 'group' };
const CHANNEL: ChatRef = { chatId: 90, chatType: 'channel' };

/**
 * The groups and the channel start empty, so the counts in a test come only from what the test
 * writes itself.
 */
const content = {
  people: [
    { id: ANNA, phone: '+70000000001', name: 'Анна', seenMinutesAgo: 5 },
    { id: ILYA, name: 'Илья', seenMinutesAgo: 5 },
    { id: VERA, name: 'Вера', seenMinutesAgo: 5 },
  ],
  groups: GROUPS.map((id) => ({ id, name: 'Дача', owner: ANNA, members: [ANNA, ILYA, VERA] })),
  channels: [{ id: 90, title: 'Двор', description: '', owner: ILYA, subscribers: [ANNA] }],
  bots: [],
  conversations: [],
};

let client: Awaited<ReturnType<typeof signedIn>>;

beforeEach(async () => {
  client = await signedIn(ANNA, { content });
  // Cursors are kept outside the store, so each test begins by taking them from its own client.
  reconnect();
});
afterEach(async () => {
  endSession();
  await client.close();
});

const keyOf = ({ chatId, chatType }: ChatRef) => chatKey(chatId, chatType);
const chatAt = (ref: ChatRef) => client.server.world.findChat(ANNA, ref)!;
const sentTo = (ref: ChatRef) => chatAt(ref).messages.map(({ id }) => id);
const held = (ref: ChatRef) => client.state().messages.byChat.get(keyOf(ref))!;

/** Somebody writes, and no event tells the client. */
const miss = (ref: ChatRef, count = 1, from = ILYA) =>
  Array.from({ length: count }, () =>
    client.server.world.write(chatAt(ref), { from, text: 'Привет' }),
  );

/**
 * Writes on the server and hands that one message to the client, as a live event would. What was
 * missed before it stays unknown to the client, and that makes a hole.
 */
const receive = (ref: ChatRef) => {
  const [message] = miss(ref);
  const record = messageRecord(message, ANNA);
  client.dispatch(messagesActions.received({ chatKey: keyOf(ref), message: record }));
};

const load = ({ chatId, chatType }: ChatRef) => client.dispatch(loadHistory(chatId, chatType));
const catchUp = ({ chatId, chatType }: ChatRef) => client.dispatch(catchUpChat(chatId, chatType));
/**
 * Stands for a new connection, but asks the server for nothing: it only remembers cursors from
 * what the store holds now. Whether it runs before or after `receive` therefore matters.
 */
const reconnect = () => rememberCursors(client.store);

/**
 * Adds one message on its way and one that failed. Both have negative ids, which tell them from
 * what the server has numbered.
 */
const addUnsent = (ref: ChatRef) => {
  for (const state of [
    { id: -1, pending: true },
    { id: -2, failed: true },
  ]) {
    const message = { date: 1, text: 'Еду', ...state };
    client.dispatch(messagesActions.optimisticAdd({ chatKey: keyOf(ref), message }));
  }
};

describe('a sweep', () => {
  test('brings the chats with the newest messages up to date in one request', async () => {
    const groups = GROUPS.map((chatId): ChatRef => ({ chatId, chatType: 'group' }));
    for (const group of groups) {
      miss(group, 2);
      await load(group);
    }
    const [first, last] = [groups[0], groups[7]];
    miss(first);
    const [newest] = miss(last, 1, VERA);
    reconnect();
    expect(await client.dispatch(syncOnReconnect())).toMatchObject({ swept: 5, skipped: 3 });

    expect(client.sent('sync')).toHaveLength(1);
    // This group has three messages on the server, but it is among the skipped ones, so the client
    // still holds the two it loaded.
    expect(held(first).ids).toHaveLength(2);
    expect(held(last).ids).toEqual(sentTo(last));
    const { chats, unread } = client.state();
    expect(chats.previews.get(keyOf(last))).toMatchObject({ id: newest.id, text: 'Привет' });
    expect(chats.items.toArray(1)).toMatchObject([{ id: last.chatId, type: 'group' }]);
    // The two messages loaded as history are not counted here, only the one that the sweep
    // brought.
    expect(unread.byChat.get(keyOf(last))).toEqual([newest.id]);
    const vera = () => client.state().users.entities.get(VERA);
    // Her record may come after the sweep has resolved, so the test waits for it.
    await vi.waitFor(() => expect(vera()?.name).toBe('Вера'));
  });

  test('asks for nothing where no message shows from where to go on', async () => {
    // Unsent messages have no place in the server's order, and the loaded channel is empty.
    // Neither chat even counts as skipped.
    addUnsent(GROUP);
    await load(CHANNEL);
    expect(await client.dispatch(syncOnReconnect())).toMatchObject({ swept: 0, skipped: 0 });
    expect(client.sent('sync')).toEqual([]);
  });

  test('leaves the list alone when it knows a newer message', async () => {
    miss(GROUP);
    await load(GROUP);
    const [missed] = miss(GROUP);
    // This preview is 60 seconds later than the missed message, so `isNewer` holds and the chat is
    // not bumped, though the message itself is still merged.
    const preview = { id: missed.id + 1, date: missed.date + 60, text: 'Позже' };
    client.dispatch(chatsActions.bump({ ...GROUP, order: preview.date, preview }));
    await client.dispatch(syncOnReconnect());
    expect(held(GROUP).ids).toEqual(sentTo(GROUP));
    expect(client.state().chats.previews.get(keyOf(GROUP))).toEqual(preview);
    expect(client.state().chats.items.get(keyOf(GROUP))?.order).toBe(preview.date);
  });

  test('that is answered after a logout changes nothing', async () => {
    miss(GROUP);
    await load(GROUP);
    miss(GROUP);
    client.server.faults.holdAnswers('sync');
    const sweep = client.dispatch(syncOnReconnect());
    // The question has to be out before the session ends; otherwise no late answer would be
    // tested.
    await vi.waitFor(() => expect(client.sent('sync')).toHaveLength(1));
    const before = client.state();
    endSession();
    client.server.faults.releaseAnswers('sync');
    await sweep;
    // Compares identity, not content: the late answer may not lead to a new state object.
    expect(client.state()).toBe(before);
  });
});

describe('no hole stays', () => {
  test.each([GROUP, CHANNEL])(
    'when a message comes before the missed ones, in %j',
    async (chat) => {
      miss(chat, 60);
      await load(chat);
      miss(chat, 120);
      // Remembered before the live message arrives, so the cursor stands at message 60, where the
      // gap begins.
      reconnect();
      receive(chat);
      await catchUp(chat);
      // Loading took the newest 50 of the first 60, so 10 stay behind. With 120 missed and 1
      // received, 171 of 181 are held.
      expect(held(chat).ids).toEqual(sentTo(chat).slice(10));
    },
  );

  test('when the server answers only for the newest page', async () => {
    miss(GROUP);
    await load(GROUP);
    miss(GROUP, 70);
    client.server.faults.refuseNext('sync', ['BUSY']);
    await catchUp(GROUP);
    // The one held before and the newest 50 of the 70 missed; 20 in between are still lacking, and
    // the next catch-up has to bring them.
    expect(held(GROUP).ids).toHaveLength(51);
    await catchUp(GROUP);
    expect(held(GROUP).ids).toEqual(sentTo(GROUP));
  });

  test('when the connection breaks between two pages', async () => {
    miss(GROUP);
    await load(GROUP);
    miss(GROUP, 150, VERA);
    reconnect();
    const { faults } = client.server;
    // The first change in the store makes the server refuse the sync request that follows.
    // Unsubscribing at once keeps this to a single refusal.
    const unsubscribe = client.store.subscribe(() => {
      unsubscribe();
      faults.refuseNext('sync', ['BUSY']);
    });
    await client.dispatch(syncChat(GROUP.chatId, 'group'));
    const { length } = held(GROUP).ids;
    expect(length).toBeLessThan(151);
    reconnect();
    receive(GROUP);
    await client.dispatch(syncOnReconnect());
    expect(held(GROUP).ids).toEqual(sentTo(GROUP));
    // The first two requests were the page that arrived and the one refused. The third must go on
    // from the last message of that page, not from the live one received after it.
    expect(client.sent('sync')[2].chats).toMatchObject([
      { sinceOrder: chatAt(GROUP).messages[length - 1].order },
    ]);
  });

  test('when the chat was empty, or had never been opened', async () => {
    await load(GROUP);
    receive(CHANNEL);
    for (const chat of [GROUP, CHANNEL]) miss(chat, 60);
    reconnect();
    for (const chat of [GROUP, CHANNEL]) receive(chat);
    await catchUp(GROUP);
    await load(CHANNEL);
    for (const chat of [GROUP, CHANNEL]) {
      expect(held(chat).ids).toEqual(sentTo(chat).slice(-50));
      // 61 messages were sent to the group and 62 to the channel, but 50 are held, so each chat
      // must still know that there are older ones.
      expect(held(chat).hasMore).toBe(true);
    }
  });

  test('when a page comes after another catch-up has begun the chat anew', async () => {
    const { faults } = client.server;
    miss(GROUP);
    await load(GROUP);
    miss(GROUP, 200);
    faults.holdAnswers('sync');
    faults.holdAnswers('getChatHistory');
    const late = client.dispatch(syncChat(GROUP.chatId, 'group'));
    const anew = client.dispatch(startAfresh(GROUP));
    // The first of the two is the load above; the second shows that the new start is under way.
    await vi.waitFor(() => expect(client.sent('getChatHistory')).toHaveLength(2));
    // The late page goes first, so it meets a chat that has been reset and not yet filled. Merged
    // there, it would leave old messages with a gap between them and the newest 50.
    faults.releaseAnswers('sync');
    await late;
    faults.releaseAnswers('getChatHistory');
    await anew;
    expect(held(GROUP).ids).toEqual(sentTo(GROUP).slice(-50));
  });

  test.each(['before', 'after'])(
    'when an own message proves to be old %s the first page of a chat that began anew',
    async (moment) => {
      miss(GROUP);
      await load(GROUP);
      const own = { id: -1, clientId: 'own', from: ANNA, date: 1, text: 'Еду', pending: true };
      client.dispatch(messagesActions.optimisticAdd({ chatKey: keyOf(GROUP), message: own }));
      const [{ id, order }] = miss(GROUP, 1, ANNA);
      miss(GROUP, 60);
      // The receipt gives the own message its real place: second of 62. The newest 50 begin with
      // the 13th, so keeping it would leave a hole after it.
      const receipt = { chatKey: keyOf(GROUP), tempId: -1, clientId: 'own', id, order };
      const anew = client.dispatch(startAfresh(GROUP));
      // In the other case the receipt comes while the history request is still open.
      if (moment === 'after') await anew;
      client.dispatch(messagesActions.sentAck(receipt));
      await anew;
      expect(held(GROUP).ids).toEqual(sentTo(GROUP).slice(-50));
    },
  );

  test('when an own message proves to be the first of many in an empty chat', async () => {
    await load(GROUP);
    const own = { id: -1, clientId: 'own', date: 1, text: 'Еду', pending: true };
    client.dispatch(messagesActions.optimisticAdd({ chatKey: keyOf(GROUP), message: own }));
    const [{ id, order }] = miss(GROUP, 1, ANNA);
    miss(GROUP, 60);
    reconnect();
    const receipt = { chatKey: keyOf(GROUP), tempId: -1, clientId: 'own', id, order };
    client.dispatch(messagesActions.sentAck(receipt));
    // The receipt may leave the chat loaded or not. A loaded one catches up, the other loads its
    // first page, and both must end with the newest 50 of 61.
    await (held(GROUP).loaded ? catchUp : load)(GROUP);
    expect(held(GROUP).ids).toEqual(sentTo(GROUP).slice(-50));
  });

  test('when an own message has overtaken those before it, which the connection lost', async () => {
    miss(GROUP);
    await load(GROUP);
    const own = { id: -1, clientId: 'own', date: 1, text: 'Еду', pending: true, follows: 1 };
    client.dispatch(messagesActions.optimisticAdd({ chatKey: keyOf(GROUP), message: own }));
    miss(GROUP);
    const [{ id, order }] = miss(GROUP, 1, ANNA);
    const receipt = { chatKey: keyOf(GROUP), tempId: -1, clientId: 'own', id, order };
    client.dispatch(messagesActions.sentAck(receipt));
    // The cursors are remembered only after the receipt for the third message, yet the sweep still
    // has to bring the second. The newest message held is thus no proof that those before it are
    // there.
    reconnect();
    await client.dispatch(syncOnReconnect());
    expect(held(GROUP).ids).toEqual(sentTo(GROUP));
  });

  test('when the connection breaks after the newest page, before what came in between', async () => {
    miss(GROUP);
    await load(GROUP);
    miss(GROUP, 80);
    // The client now holds message 1 and messages 32 to 81. The sweep after the reconnect has to
    // start before the hole from 2 to 31, not at the newest message.
    await client.dispatch(refreshTail(GROUP.chatId, 'group'));
    reconnect();
    await client.dispatch(syncOnReconnect());
    expect(held(GROUP).ids).toEqual(sentTo(GROUP));
  });

  test('when all that the chat held is deleted while a page is on its way', async () => {
    const [first] = miss(GROUP);
    await load(GROUP);
    miss(GROUP, 250);
    client.server.faults.holdAnswers('sync');
    const answer = client.dispatch(syncChat(GROUP.chatId, 'group'));
    // This was the only message the client held, so the page on its way finds an empty chat.
    client.dispatch(messagesActions.deleted({ chatKey: keyOf(GROUP), messageId: first.id }));
    client.server.faults.releaseAnswers('sync');
    expect(await answer).toBe(true);
    // The deletion happened only in the client, so the server's list still begins with that
    // message and `slice(1)` passes over it. The other 250 must all be there, not just a newest
    // page.
    expect(held(GROUP).ids).toEqual(sentTo(GROUP).slice(1));
  });
});

test('what a server still lists as deleted is not there any more', async () => {
  const [first, second] = miss(GROUP, 2);
  await load(GROUP);
  const [third, fourth] = miss(GROUP, 2, VERA);
  const listed = [first, second, third, fourth].map((message) => messageRecord(message, ANNA));
  const gone = [second, fourth].map(({ id }) => id);
  // The second and the fourth keep their place in the answer, but without text and with a time of
  // deletion. The client holds the second already and has not seen the fourth.
  const messages = listed.map((message) =>
    gone.includes(message.id) ? { ...message, text: '', deletedAt: message.date } : message,
  );
  chatAt(GROUP).messages = [first, third];
  const answer = { ...GROUP, messages: messages.slice(1), hasMore: false };
  client.server.faults.answerNext('sync', [answer]);
  await client.dispatch(syncOnReconnect());

  expect(held(GROUP).ids).toEqual([first.id, third.id]);
  const { chats, unread } = client.state();
  expect(unread.byChat.get(keyOf(GROUP))).toEqual([third.id]);
  // The fourth is the latest in the answer, yet the preview must come from the third, the latest
  // that still exists.
  expect(chats.previews.get(keyOf(GROUP))).toMatchObject({ id: third.id, text: 'Привет' });

  client.server.faults.answerNext('getChatHistory', messages);
  await client.dispatch(refreshTail(GROUP.chatId, 'group'));
  expect(held(GROUP).ids).toEqual([first.id, third.id]);
});

// With 20 missed, the newest page of 50 reaches back to the message held, which makes 21. With 70
// missed it doesn't, so the chat is loaded anew and 50 are left.
test.each([
  ['the newest page closes the gap', 20, 21],
  ['the chat is loaded anew', 70, 50],
])('when the server says nothing about a chat, %s', async (_, missed, left) => {
  miss(GROUP);
  await load(GROUP);
  miss(GROUP, missed);
  reconnect();
  client.server.faults.answerNext('sync', []);
  // A closed chat can wait.
  expect(await client.dispatch(syncOnReconnect())).toMatchObject({ isComplete: true });
  expect(held(GROUP).ids).toHaveLength(1);
  client.server.faults.answerNext('sync', []);
  expect(await catchUp(GROUP)).toBe(true);
  expect(held(GROUP).ids).toEqual(sentTo(GROUP).slice(-left));
});

// The questions are wrapped in functions because the table is built before `beforeEach` has set
// `client`, and because they may be asked only once the answers are held back.
test.each([
  ['sync', () => client.dispatch(syncChat(VERA, 'user'))],
  ['getChatHistory', () => client.dispatch(refreshTail(VERA, 'user'))],
  ['getChatHistory', () => client.dispatch(loadHistory(VERA, 'user'))],
])('a chat that was deleted after the question takes no answer to %s', async (type, ask) => {
  const chat: ChatRef = { chatId: VERA, chatType: 'user' };
  client.server.say(VERA, { chatId: ANNA, chatType: 'user' }, 'Привет');
  await load(chat);
  client.server.say(VERA, { chatId: ANNA, chatType: 'user' }, 'Ты где?');
  client.server.faults.holdAnswers(type);
  const answer = ask();
  // The deletion must fall between question and answer, so the test waits until the server has
  // received this very request.
  await vi.waitFor(() => expect(client.server.received.at(-1)?.type).toBe(type));
  client.dispatch(forgetDeletedChat(VERA, 'user', null, 'elsewhere'));
  client.server.faults.releaseAnswers(type);
  await answer;
  const { messages, chats, unread } = client.state();
  const key = keyOf(chat);
  // For messages and unread ids `has` is asked: an empty entry left under the key would count as
  // the chat coming back.
  expect([messages.byChat.has(key), chats.items.get(key), unread.byChat.has(key)]).toEqual([
    false,
    undefined,
    false,
  ]);
});

// 601 messages are more than six pages bring, so `applyDiff` gives up after the sixth request. A
// reset demanded in the first answer needs just that one.
test.each([
  ['too much was missed', () => void miss(GROUP, 601), 6],
  [
    'the server can’t tell what was missed',
    () => {
      const reply = [{ ...GROUP, hasMore: false, resetRequired: true }];
      client.server.faults.answerNext('sync', reply);
    },
    1,
  ],
])('when %s, the chat starts afresh and keeps the unsent messages', async (_, happen, requests) => {
  miss(GROUP, 3);
  await load(GROUP);
  addUnsent(GROUP);
  happen();
  await client.dispatch(syncChat(GROUP.chatId, 'group'));
  const { ids, loaded } = held(GROUP);
  expect(loaded).toBe(true);
  expect(ids.filter((id) => id > 0)).toEqual(sentTo(GROUP).slice(-50));
  // Without a comparer `sort` goes by text, which puts -1 before -2.
  expect(ids.filter((id) => id < 0).sort()).toEqual([-1, -2]);
  expect(client.sent('sync')).toHaveLength(requests);
});

describe('the newest page', () => {
  const refresh = () => client.dispatch(refreshTail(GROUP.chatId, 'group'));
  const messageAt = (index: number) => held(GROUP).entities.get(held(GROUP).ids[index])!;

  test('tells what was deleted, edited, read and reacted to', async () => {
    miss(GROUP, 60, ANNA);
    await load(GROUP);
    // The first load brought 50 of the 60, and this brings the other 10. They lie outside the
    // newest page, and refreshing that page must not take them for deleted.
    await client.dispatch(loadHistory(GROUP.chatId, 'group', held(GROUP).ids[0]));
    addUnsent(GROUP);
    const before = held(GROUP);
    await refresh();
    // When the page tells nothing new, the chat stays the very same object, unsent messages
    // included.
    expect(held(GROUP)).toBe(before);
    const preview = { id: sentTo(GROUP)[59], date: 5 };
    // The preview shows the message at index 59, which is deleted below, so it has to fall back to
    // the one at 58.
    client.dispatch(chatsActions.setPreview({ chatKey: keyOf(GROUP), preview }));

    const { world } = client.server;
    const chat = chatAt(GROUP);
    // The newest page covers the indexes 10 to 59 here, so each of the four lies within it.
    const [gone, edited, liked, last] = [20, 30, 40, 59].map((index) => chat.messages[index]);
    world.edit(edited, { text: 'Привет!' });
    liked.reactionsGiven.push({ userId: ILYA, reaction: 'like', ts: 1 });
    chat.readUpTo.set(ILYA, edited.id);
    chat.messages = chat.messages.filter((message) => ![gone, last].includes(message));
    await refresh();

    expect(held(GROUP).ids.filter((id) => id > 0)).toEqual(sentTo(GROUP));
    const { text, unread } = held(GROUP).entities.get(edited.id)!;
    expect([text, !!unread]).toEqual(['Привет!', false]);
    expect(held(GROUP).entities.get(liked.id)).toMatchObject({ reactions: { like: 1 } });
    expect(held(GROUP).entities.has(-1)).toBe(true);
    const newest = client.state().chats.previews.get(keyOf(GROUP));
    expect(newest?.id).toBe(chat.messages.at(-1)?.id);
  });

  test('takes no media away that the server still works on', async () => {
    const copy = (url: string | null, text: string): Message => ({
      id: 5,
      date: 5,
      text,
      attachments: [{ type: 'video', url }],
    });
    const messages = [copy('https://a/1', 'Да')];
    client.dispatch(
      messagesActions.historyLoaded({ chatKey: keyOf(GROUP), messages, hasMore: false }),
    );
    client.server.faults.answerNext('getChatHistory', [copy(null, 'Нет')]);
    await refresh();
    // The new text is taken, but the address that the client knows outlasts the null in the
    // answer.
    expect(messageAt(0)).toEqual(copy('https://a/1', 'Нет'));
  });

  test('that makes no sense deletes nothing', async () => {
    miss(GROUP, 3);
    await load(GROUP);
    const before = held(GROUP);
    const replies = [{}, [], [{ id: 'x' }], { messages: 5 }, [null, { id: 10 ** 6, date: 1 }]];
    for (const reply of replies) {
      client.server.faults.answerNext('getChatHistory', reply);
      await refresh();
    }
    // The last reply has a well-formed message beside the null, and it may be added. So the check
    // is only that what was held before is still there.
    expect(held(GROUP).ids).toEqual(expect.arrayContaining([...before.ids]));
  });
});

describe('an older page', () => {
  const near = (...ids: number[]) => client.dispatch(refreshNear(GROUP, () => ids));
  const asked = () => client.sent('getChatHistory').length;
  // Loads the chat back to its first message, then reconnects and catches up. The log is emptied
  // at the end, so `asked` counts only what a test does afterwards.
  const loadAll = async (count: number) => {
    miss(GROUP, count);
    await load(GROUP);
    while (held(GROUP).hasMore) {
      await client.dispatch(loadHistory(GROUP.chatId, 'group', held(GROUP).ids[0]));
    }
    reconnect();
    await catchUp(GROUP);
    client.server.received.length = 0;
  };

  test('is compared when the reader comes near, once for each connection', async () => {
    await loadAll(420);
    const chat = chatAt(GROUP);
    const [edited, gone, newest] = [220, 240, 400].map((index) => chat.messages[index]);
    client.server.world.edit(edited, { text: 'Привет!' });
    chat.messages = chat.messages.filter((message) => message !== gone);
    await near(newest.id);
    // Index 400 of 420 is among the newest 50, so no older page has to be compared for it.
    expect(asked()).toBe(0);

    client.server.faults.refuseNext('getChatHistory', ['BUSY']);
    // A refused request must not count as a comparison, or the next call would not ask again.
    expect(await near(gone.id, edited.id)).toBe(false);
    const answers = [near(gone.id, edited.id), near(gone.id)];
    expect(await Promise.all(answers)).toEqual([true, true]);
    expect(held(GROUP).entities.get(edited.id)?.text).toBe('Привет!');
    expect(held(GROUP).entities.has(gone.id)).toBe(false);
    // One request was refused, and the two calls made at the same time shared the other.
    expect(asked()).toBe(2);
    reconnect();
    await near(edited.id);
    expect(asked()).toBe(3);
  });

  test('that leads no further back is not asked for again and again', async () => {
    await loadAll(110);
    const newest = chatAt(GROUP).messages.slice(-50);
    const same = newest.map((message) => messageRecord(message, ANNA));
    // Five equal answers are ready, so a client that kept asking would get the same page each time
    // and show up in the count.
    for (let i = 0; i < 5; i++) client.server.faults.answerNext('getChatHistory', same);
    expect(await near(held(GROUP).ids[40])).toBe(true);
    expect(asked()).toBe(1);
  });

  test('leaves no hole in a chat that began anew meanwhile', async () => {
    await loadAll(210);
    const { faults } = client.server;
    faults.holdAnswers('getChatHistory');
    // The message at index 20 of 210 is far from the newest 50. If its page were merged after the
    // new start, a hole would follow it.
    const compared = near(held(GROUP).ids[20]);
    await vi.waitFor(() => expect(asked()).toBe(1));
    faults.answerNext('sync', [{ ...GROUP, hasMore: false, resetRequired: true }]);
    const anew = client.dispatch(syncChat(GROUP.chatId, 'group'));
    // The first request is the comparison, the second the load of the new start. Both are open
    // when the answers are released.
    await vi.waitFor(() => expect(asked()).toBe(2));
    faults.releaseAnswers('getChatHistory');
    await Promise.all([compared, anew]);
    expect(held(GROUP).ids).toEqual(sentTo(GROUP).slice(-50));
  });

  test('takes away what the server still lists as deleted, and be it all', async () => {
    await loadAll(60);
    // `loadAll` ends with a catch-up on its own connection; a new one makes the newest messages
    // due for comparison again.
    reconnect();
    const gone = chatAt(GROUP).messages.splice(-50);
    const listed = gone.map((message) => messageRecord(message, ANNA));
    for (let i = 0; i < 5; i++) {
      const page = listed.map((message) => ({ ...message, deletedAt: message.date }));
      client.server.faults.answerNext('getChatHistory', page);
    }
    await near(gone[49].id);
    // The 50 listed as deleted go and the 10 before them stay, though the page names no message
    // that still exists.
    expect(held(GROUP).ids).toEqual(sentTo(GROUP));
    expect(asked()).toBe(1);
  });
});
