/*
 * Checks the chat list and the two selectors built on it, for forward targets and known people.
 * The tests fill a real store through its actions and read the selectors from its state. Besides
 * the contents of rows they check identity: an unchanged row must stay the same object, and an
 * unchanged list the same array. A long run of pseudo-random changes compares the kept list with
 * one made from nothing.
 */
import { chatMemberActions } from '@/chats/member/slice';
import { chatsActions } from '@/chats/slice';
import type { ChatPreview } from '@/chats/types';
import { typingActions } from '@/chats/typing/slice';
import { unreadActions } from '@/chats/unread/slice';
import { draftsActions } from '@/messages/drafts/slice';
import { usersActions } from '@/people/slice';
import { authActions } from '@/session/slice';
import { chatKey, type ChatKey, type ChatType, parseChatKey } from '@/store/chatKey';
import { resetData } from '@/store/rootReducer';
import { createStore } from '@/store/store';

import { selectChatList, selectForwardTargets, selectKnownPeople } from './chatList';
import { createChatList } from './createChatList';

const ME = 9;
const TYPES: ChatType[] = ['user', 'group', 'channel', 'bot', 'external-resource'];

/** Signed in as `ME`, with these chats from the top down. */
const storeWith = (...keys: ChatKey[]) => {
  const store = createStore();
  store.dispatch(authActions.tokenReceived({ jwt: '', userId: ME }));
  // The order falls by one per key (1000, 999, 998), so the chats stand as they were passed.
  const items = keys.map(parseChatKey).map(({ chatId: id, chatType: type }, i) => {
    return { id, type, order: 1000 - i };
  });
  store.dispatch(chatsActions.addTimeline({ items, rooms: {} }));
  return store;
};

/**
 * Only builds the action, so that it can be dispatched at once or handed to `newRows`.
 */
const setPreview = (key: ChatKey, preview: Partial<ChatPreview>) =>
  chatsActions.setPreview({ chatKey: key, preview: { id: 1, date: 5, ...preview } });

// Chat 9 is the user's own: it is called "Избранное" and shows no picture, although the user's
// record has one.
test('chats without a record still have a name', () => {
  const store = storeWith('user:1', 'group:1', 'channel:1', 'bot:1', 'user:9');
  store.dispatch(usersActions.upsertMany([{ id: ME, name: 'Я', avatar: '/me.jpg' }]));
  const faces = selectChatList(store.getState()).map(({ title, avatar, saved }) => ({
    title,
    avatar: avatar ?? null,
    saved,
  }));
  expect(faces).toEqual(
    ['Пользователь', 'Группа', 'Канал', 'Бот', 'Избранное'].map((title) => ({
      title,
      avatar: null,
      saved: title === 'Избранное',
    })),
  );
});

test('a row joins all that is known of its chat', () => {
  const { dispatch, getState } = storeWith('group:1', 'channel:1', 'external-resource:1');
  const author = { id: 2, name: 'Анна Ким', avatar: '/2.jpg' };
  const rooms = { 1: { id: 1, name: '', avatar: '/1.jpg' } };
  // Records can come without items: they fill in chats that are listed already.
  dispatch(chatsActions.addTimeline({ items: [], rooms, channels: { 1: { id: 1, title: 'Ж' } } }));
  dispatch(usersActions.upsertMany([author]));
  dispatch(setPreview('group:1', { from: 2, text: 'Ты &amp; я' }));
  dispatch(setPreview('channel:1', { from: 2, media: { image: 2 } }));
  dispatch(draftsActions.localEdit({ chatKey: 'group:1', text: 'Да', date: 1 }));
  dispatch(chatMemberActions.setMuted({ chatKey: 'channel:1', muted: true }));
  // Both chats get the same message with a mention, but only the group counts it. The channel's
  // number comes from the next action, hence 3 and not 1, and it shows no mentions.
  for (const key of ['group:1', 'channel:1'] as const) {
    dispatch(unreadActions.addMessage({ chatKey: key, messageId: 7, hasRef: true }));
  }
  dispatch(unreadActions.timelineChannels({ 1: { id: 1, unread: 3 } }));

  const common = { chatId: 1, isBot: false, saved: false, previewDate: 5, pinned: false };
  // The external resource gets no row. The group's empty name stays empty, as only a missing one
  // is replaced. `toEqual` ignores undefined fields, so the channel's missing picture needn't be
  // listed.
  expect(selectChatList(getState())).toEqual([
    {
      ...common,
      key: 'group:1',
      chatType: 'group',
      isGroup: true,
      isChannel: false,
      title: '',
      avatar: '/1.jpg',
      preview: 'Ты & я',
      previewAuthor: { name: 'Анна', avatar: '/2.jpg' },
      draftText: 'Да',
      unreadCount: 1,
      hasMentions: true,
      muted: false,
    },
    {
      ...common,
      key: 'channel:1',
      chatType: 'channel',
      isGroup: false,
      isChannel: true,
      title: 'Ж',
      preview: '📷 2 фото',
      previewAuthor: null,
      draftText: null,
      unreadCount: 3,
      hasMentions: false,
      muted: true,
    },
  ]);
});

test('a change gives one new row, and one that nobody sees gives none', () => {
  const { dispatch, getState } = storeWith('user:1', 'user:2', 'group:3', 'user:4');
  dispatch(setPreview('group:3', { from: 4 }));
  dispatch(chatMemberActions.setPinnedKeys(['user:4', 'user:2']));
  const keys = () => selectChatList(getState()).map(({ key }) => key);
  // Pinned chats keep the order of the list among themselves, not the one in which they were
  // pinned.
  expect(keys()).toEqual(['user:2', 'user:4', 'user:1', 'group:3']);

  /** The chats with a new row, or nothing when the list is the same. */
  const newRows = (...actions: Parameters<typeof dispatch>[0][]) => {
    const before = selectChatList(getState());
    for (const action of actions) dispatch(action);
    const after = selectChatList(getState());
    if (after === before) return null;
    return after.filter((row) => !before.includes(row)).map(({ key }) => key);
  };

  expect(newRows(setPreview('user:1', { text: 'Привет' }))).toEqual(['user:1']);
  // Person 4 is also the last author in the group, so two rows change.
  expect(newRows(usersActions.upsertMany([{ id: 4, name: 'Анна' }]))).toEqual([
    'user:4',
    'group:3',
  ]);
  // 2000 lifts the group above `user:1` with its 1000, yet it stays below the pinned chats. The
  // rows only change places.
  expect(newRows(chatsActions.bump({ chatId: 3, chatType: 'group', order: 2000 }))).toEqual([]);
  expect(keys()).toEqual(['user:2', 'user:4', 'group:3', 'user:1']);

  // The group already leads the chats that aren't pinned, so a higher order moves nothing.
  expect(newRows(chatsActions.bump({ chatId: 3, chatType: 'group', order: 3000 }))).toBeNull();
  // Neither a phone number nor typing is part of a row.
  expect(newRows(usersActions.upsertMany([{ id: 1, phone: '+7' }]))).toBeNull();
  expect(newRows(typingActions.setTyping({ chatKey: 'user:1', userId: 1 }))).toBeNull();
});

test('whatever happens, the kept rows are those that a new start would make', () => {
  const keys = TYPES.flatMap((type) =>
    Array.from({ length: 30 }, (_, i): ChatKey => chatKey(i + 1, type)),
  );
  const { dispatch, getState } = storeWith(...keys);
  let seed = 1;
  // A fixed seed makes each run the same, so a failure can be repeated. The product stays far
  // below 2^53 and is therefore exact. The first call gives 48271, and 48271 % 4 is 3, so the
  // first step makes four changes.
  const pick = (count: number) => (seed = (seed * 48271) % 2147483647) % count;

  // Builds all the actions and then picks one, so the numbers drawn for the others are used up as
  // well. The count in `pick(14)` must equal the length of the list: a smaller one would leave the
  // last actions untried, a larger one could pick undefined. A new own id is among them, as it can
  // change rows in many chats at once.
  const change = (key: ChatKey) => {
    const { chatId: id, chatType: type } = parseChatKey(key);
    const name = `Имя${pick(9)}`;
    return [
      chatsActions.bump({ chatId: id, chatType: type, order: 500 + pick(500) }),
      chatsActions.addTimeline({
        items: [],
        rooms: { [id]: { id, name } },
        channels: { [id]: { id, title: name } },
        bots: { [id]: { id, name, handle: null } },
      }),
      setPreview(key, { id: pick(50), from: pick(30) }),
      chatsActions.setPreview({ chatKey: key, preview: null }),
      usersActions.upsertMany([{ id, name }]),
      unreadActions.addMessage({ chatKey: key, messageId: pick(50), hasRef: pick(2) === 0 }),
      unreadActions.clearChat(key),
      unreadActions.closeChatRefs(key),
      unreadActions.bumpChannel({ chatKey: key, postId: 1, raisesBadge: false }),
      chatMemberActions.setPinned({ chatKey: key, pinned: pick(5) === 0 }),
      chatMemberActions.setMuted({ chatKey: key, muted: pick(2) === 0 }),
      draftsActions.localEdit({ chatKey: key, text: name, date: 1 }),
      chatsActions.removeDialog({ id, type, origin: 'elsewhere' }),
      authActions.tokenReceived({ jwt: '', userId: 1 + pick(30) }),
    ][pick(14)];
  };

  for (let step = 0; step < 500; step++) {
    // `pick(4)` is drawn once per step, so one to four changes come between two reads and have to
    // be taken in together.
    for (let i = pick(4); i >= 0; i--) dispatch(change(keys[pick(keys.length)]));
    // A new `createChatList()` has no rows to keep and makes them all from the state, which gives
    // the list to compare with.
    expect(selectChatList(getState())).toEqual(createChatList()(getState()));
  }
  // Chats are also removed on the way; without this check, lists that had run almost empty could
  // pass unnoticed.
  expect(selectChatList(getState()).length).toBeGreaterThan(60);
  dispatch(resetData());
  // Rows kept from before the reset must not come back.
  expect(selectChatList(getState())).toEqual([]);
});

test('a message can go to every chat but a channel, the own one first', () => {
  const targets = (...keys: ChatKey[]) =>
    selectForwardTargets(storeWith(...keys).getState()).map(({ key, title }) => [key, title]);
  // The own chat is last in the list but first among the targets, and the channel is gone.
  expect(targets('bot:1', 'channel:1', 'group:1', 'user:9')).toEqual([
    ['user:9', 'Избранное'],
    ['bot:1', 'Бот'],
    ['group:1', 'Группа'],
  ]);
  // Without any chats the own one is still offered, but without a known user there is nothing to
  // offer.
  expect(targets()).toEqual([['user:9', 'Избранное']]);
  expect(selectForwardTargets(createStore().getState())).toEqual([]);
});

// Groups, bots, channels and the own chat aren't people here. The title serves as the display
// name, and a missing picture becomes an empty string.
test('known people look like those that a search finds', () => {
  const { dispatch, getState } = storeWith('group:1', 'user:2', 'user:9', 'bot:3', 'channel:4');
  dispatch(usersActions.upsertMany([{ id: 2, name: 'Анна', handle: 'anna' }]));
  expect(selectKnownPeople(getState())).toEqual([
    {
      id: 2,
      display_name: 'Анна',
      first_name: '',
      last_name: '',
      photo_small: '',
      handle: 'anna',
    },
  ]);
});
