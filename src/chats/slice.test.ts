/*
 * Checks the chats reducer as a pure function, together with the readers and merge helpers that
 * feed it. Small factories build items and previews, a fold runs actions from the initial state,
 * and the outcome is compared by value. Where an action must change nothing, the very same state
 * object is expected back, since a new one would count as a change for whatever reads the store.
 */
import { messagesActions } from '@/messages/slice';
import type { Message } from '@/messages/types';
import { chatKey, type ChatType } from '@/store/chatKey';

import { takeOff } from './hasGone';
import { mergeBotInfo } from './mergeTimeline';
import { readTimeline, stickyIdsOf } from './readers';
import { chatsActions, chatsReducer, type ChatsState } from './slice';
import { staleKeys } from './staleKeys';
import type { ChatPreview, TimelineItem } from './types';

type Action = Parameters<typeof chatsReducer>[1];

/**
 * The reducer has no case for the 'start' action, so the fold begins with the initial state and no
 * test inherits anything from another.
 */
const after = (...actions: Action[]) =>
  actions.reduce<ChatsState>(chatsReducer, chatsReducer(undefined, { type: 'start' }));

const item = (id: number, order: number, type: ChatType = 'user'): TimelineItem => ({
  id,
  type,
  order,
});

/**
 * The id serves as the date too, so a higher id is a newer message in either comparison.
 */
const preview = (id: number): ChatPreview => ({ id, date: id, from: 1, text: `№ ${id}` });

/**
 * The keys come in list order, highest `order` first, so comparing them checks the sorting as
 * well.
 */
const keysOf = (state: ChatsState) =>
  state.items.toArray().map(({ id, type }) => chatKey(id, type));

const room = { id: 7, name: 'Дача', avatar: '', author: 1, message: preview(70) };

describe('a chat list from the cache', () => {
  const cached = chatsActions.hydrated({
    items: [item(1, 900), item(7, 1100, 'group'), item(3, 1200, 'bot')],
    rooms: { 7: room },
    channels: {},
    bots: {},
    previews: { 'group:7': preview(70), 'user:1': preview(10) },
  });
  // The orders rise from 1000. A page of 25 therefore sets the floor at 1000, between the cached
  // user at 900 and the group at 1100.
  const page = (length: number) => Array.from({ length }, (_, i) => item(100 + i, 1000 + i));

  // Three listed chats are fewer than a page, so all cached ones are stale. With 25 the floor is
  // 1000: the group at 1100 and the bot at 1200 go, while the user at 900 stays. Without `bots`
  // the bot is spared even though the list lacks it.
  test.each<[string, Parameters<typeof staleKeys>[1], string[]]>([
    ['a short list is the whole one', { items: page(3), bots: {} }, []],
    ['below a first page nothing is known', { items: page(25), bots: {} }, ['user:1']],
    ['without bots nothing is known of them', { items: page(3) }, ['bot:3']],
    ['what is listed stays', { items: [item(1, 900)], bots: {} }, ['user:1']],
  ])('%s', (_, listed, left) => {
    const before = after(cached);
    // The stale keys become a list of actions, run one after another through the reducer, so this
    // covers the removal as well as the choice.
    const state = takeOff(...staleKeys(before, listed)).reduce(chatsReducer, before);
    expect(keysOf(state)).toEqual(left);
    expect(7 in state.rooms).toBe(left.includes('group:7'));
    expect(state.previews.has('group:7')).toBe(left.includes('group:7'));
  });

  test('is confirmed by a full list, after which only groups and channels may be stale', () => {
    // `full` empties the keys held from the cache. The user and the bot are still listed but no
    // longer in doubt; the group stays so by its type.
    const state = after(cached, chatsActions.addTimeline({ items: [], rooms: {}, full: true }));
    expect(staleKeys(state, { items: [], bots: {} })).toEqual(['group:7']);
  });

  test('never replaces what the server sent', () => {
    // One item from the server sets `loaded`, after which the cache is ignored as a whole and not
    // merged around it.
    const loaded = after(chatsActions.addTimeline({ items: [item(5, 1)], rooms: {} }));
    expect(chatsReducer(loaded, cached)).toBe(loaded);
  });
});

describe('a timeline', () => {
  // User 5 has neither a message nor a place in the list, and must bring no preview.
  const timeline = {
    items: [item(7, 5, 'group'), item(2, 9), item(3, 4, 'bot'), item(4, 3, 'channel')],
    rooms: { 7: room },
    users: { 2: { message: preview(20) }, 5: {} },
    channels: { 4: { id: 4, title: 'Новости', unread: 2, message: preview(40) } },
    bots: { 3: { id: 3, name: 'Погода', handle: 'pogoda', message: preview(30) } },
  };

  test('brings chats, records and previews, and changes nothing when it comes again', () => {
    const state = after(chatsActions.addTimeline(timeline));
    expect(keysOf(state)).toEqual(['user:2', 'group:7', 'bot:3', 'channel:4']);
    expect(new Map(state.previews.entries())).toEqual(
      new Map([
        ['group:7', preview(70)],
        ['user:2', preview(20)],
        ['bot:3', preview(30)],
        ['channel:4', preview(40)],
      ]),
    );
    // The bot's id is the key of its record and its message has become the preview, so the record
    // holds neither.
    expect(state.bots[3]).toEqual({ name: 'Погода', handle: 'pogoda' });
    // The clone shares no object with the first payload, so the state can only stay the same if
    // values are compared and not references.
    expect(chatsReducer(state, chatsActions.addTimeline(structuredClone(timeline)))).toBe(state);
  });

  describe('that tells only of some records', () => {
    const photo = { avatar: 'photo.jpg' };
    const before = after(
      chatsActions.addTimeline({
        ...timeline,
        rooms: { 7: { ...room, ...photo } },
        channels: { 4: { ...timeline.channels[4], ...photo } },
        bots: { 3: { ...timeline.bots[3], ...photo } },
      }),
    );
    // A field left out, a field emptied on purpose, and a last message given: these are the three
    // things a record can say.
    const [bare, none, named] = [{}, { message: null, avatar: '' }, { message: preview(90) }];

    const all = ['bot:3', 'channel:4', 'group:7', 'user:2'];
    const others = ['bot:3', 'user:2'];

    // `one` goes to the group and the channel, `other` to the user and the bot. In the second row
    // null and '' clear two previews and two photos, leaving the bot's photo. In the third the
    // others do carry messages, so a missing one means none, yet a missing avatar still means
    // unchanged. `isBrief` in the last row turns the missing message back into unchanged.
    test.each<[string, boolean, object, object, string[], number]>([
      ['what all leave out stays', false, bare, bare, all, 3],
      ['null and an empty text take away', true, none, bare, others, 1],
      ['beside other last messages, none is none', false, bare, named, others, 3],
      ['except where the device is known to have the list', true, bare, named, all, 3],
    ])('%s', (_, isBrief, one, other, previews, photos) => {
      const list = readTimeline({
        items: timeline.items,
        groups: { 7: { id: 7, name: 'Дача', ...one } },
        users: { 2: { id: 2, ...other } },
        channels: { 4: { id: 4, title: 'Новости', ...one } },
        bots: { 3: { id: 3, name: 'Погода', ...other } },
      });
      const state = chatsReducer(before, chatsActions.addTimeline({ ...list, isBrief }));
      expect([...state.previews.keys()].sort()).toEqual(previews);
      const shown = [state.rooms[7], state.channels[4], state.bots[3]].map((chat) => chat?.avatar);
      expect(shown.filter(Boolean)).toHaveLength(photos);
    });
  });

  test('leaves out what it cannot place', () => {
    // Only chat 3 has an id, a type and a usable order. No preview gets in either: group 8 lacks
    // its id, the message of user 2 is plain text, and 'x' is no user id.
    const broken = {
      items: [null, { id: 1 }, item(2, NaN), item(3, 1)],
      groups: { 7: null, 8: { name: 'Дача', message: preview(80) } },
      users: { 2: { message: 'Привет' }, 3: null, x: { message: preview(30) } },
    };
    const state = after(chatsActions.addTimeline(readTimeline(broken)));
    expect(keysOf(state)).toEqual(['user:3']);
    expect(state.previews.size).toBe(0);
  });

  test('a change of one room keeps the others', () => {
    const rooms = { 7: room, 8: { ...room, id: 8 } };
    const before = after(chatsActions.addTimeline({ items: [], rooms }));
    const renamed = chatsReducer(before, chatsActions.patchRoom({ id: 8, name: 'Работа' }));
    expect(renamed.rooms[8]).toEqual({ ...room, id: 8, name: 'Работа' });
    // The untouched room must be the same object, not an equal copy.
    expect(renamed.rooms[7]).toBe(before.rooms[7]);
    // A patch needs a held record; for an unknown id it must not create a half-filled one.
    expect(chatsReducer(before, chatsActions.patchRoom({ id: 9, name: 'Никто' }))).toBe(before);
  });
});

test('a deletion up to a floor takes the preview and the pins below it', () => {
  const state = after(
    chatsActions.bump({ chatId: 1, chatType: 'user', order: 1, preview: preview(50) }),
    chatsActions.setSticky({ chatKey: 'user:1', stickyMessageIds: [40, 60] }),
  );
  // Each floor is applied to the same starting state, so the three results don't build on one
  // another.
  const floored = (floor: number | null) => {
    const { previews, sticky } = chatsReducer(
      state,
      chatsActions.dialogFloored({ id: 1, type: 'user', floor }),
    );
    return [previews.has('user:1'), sticky['user:1']];
  };
  expect(floored(30)).toEqual([true, [40, 60]]);
  // The floor itself is included: preview 50 goes at floor 50, as does pin 40, while pin 60 stays.
  // Null counts as infinity and removes the entry for the pins altogether.
  expect(floored(50)).toEqual([false, [60]]);
  expect(floored(null)).toEqual([false, undefined]);
});

test('a call that came last has a name once its chat has been loaded, whatever the list says', () => {
  // The list describes the call by an empty text alone; its kind is known only from the message's
  // attachment.
  const last = { ...preview(10), text: '' };
  const listed = chatsActions.addTimeline({
    items: [item(1, 900)],
    rooms: {},
    users: { 1: { message: last } },
  });
  const messages: Message[] = [
    { id: 9, date: 9, text: 'Раньше' },
    {
      id: 10,
      date: 10,
      text: '',
      attachments: [{ type: 'call', media: 'video', outcome: 'busy' }],
    },
  ];
  const loaded = messagesActions.historyLoaded({ chatKey: 'user:1', messages, hasMore: false });
  // The second listing brings the bare preview again and must not wipe out the call learned from
  // the history.
  const state = after(listed, loaded, listed);
  expect(state.previews.get('user:1')).toEqual({ ...last, call: 'video' });
});

test('only chats deleted on this device get a number', () => {
  const remove = (id: number, origin: 'here' | 'elsewhere') =>
    chatsActions.removeDialog({ id, type: 'user', origin });
  const state = after(remove(1, 'here'), remove(2, 'elsewhere'), remove(3, 'here'));
  // The deletion from elsewhere takes no number and uses none up, so chat 3 gets 2.
  expect(state.deleted).toEqual({ 'user:1': 1, 'user:3': 2 });
});

test('a group counts its members with what is known', () => {
  const append = (userIds: number[], total?: number) =>
    chatsActions.appendMembers({ roomId: 7, userIds, total });
  const change = { roomId: 7, userId: 9 };
  const counted = (...actions: Action[]) => {
    const { members, memberCounts } = after(...actions);
    return [members[7], memberCounts[7]];
  };
  // Without a total the count is the number of distinct members, here 3 of 4 ids. A total given
  // later wins over it, as 10 does over the 4 held below.
  expect(counted(append([1, 2, 2, 3]))).toEqual([[1, 2, 3], 3]);
  expect(counted(append([1, 2, 3]), append([3, 4], 10))).toEqual([[1, 2, 3, 4], 10]);
  expect(counted(append([1]), chatsActions.addMember(change))).toEqual([[1, 9], 2]);
  // With no page loaded there is nothing to add to, and starting a list with this one member would
  // pass them off as the whole group.
  expect(counted(chatsActions.addMember(change))).toEqual([undefined, undefined]);
  // The count stops at 0 rather than going to -1. Below, user 9 isn't among those held, so the 5
  // stays.
  expect(counted(append([9], 0), chatsActions.removeMember(change))).toEqual([[], 0]);
  expect(counted(append([1], 5), chatsActions.removeMember(change))).toEqual([[1], 5]);
});

test('a screen that lost the front cannot clear it', () => {
  const state = after(
    chatsActions.setFocused({ key: 'user:1', token: 'a' }),
    chatsActions.setFocused({ key: 'user:2', token: 'b' }),
    chatsActions.clearFocused('a'),
  );
  // Token 'a' is taken off the open screens, and the last one left is still 'b'.
  expect(state.focused).toEqual({ key: 'user:2', token: 'b' });
});

test('a bot keeps what a later reply leaves out', () => {
  const held = { name: 'Погода', handle: 'pogoda', about: 'Прогноз' };
  // Undefined keeps what is held in any field. Null clears `about` but not `handle`, which is kept
  // once known.
  expect(mergeBotInfo(held, { name: undefined, handle: null, about: null })).toEqual({
    name: 'Погода',
    handle: 'pogoda',
    about: null,
  });
  expect(mergeBotInfo(undefined, { handle: null })).toEqual({ handle: null });

  const link = { botId: 3, handle: 'pogoda' };
  // The payload is trimmed, and a blank one counts as left out, so the second link doesn't erase
  // the first one's.
  const state = after(
    chatsActions.rememberBot({ ...link, startPayload: ' зима ' }),
    chatsActions.rememberBot({ ...link, startPayload: '  ' }),
  );
  expect(state.bots[3]).toEqual({ handle: 'pogoda', startPayload: 'зима' });
});

test('pinned messages come as a list or as one', () => {
  expect(stickyIdsOf({ stickyMessageId: 7 })).toEqual([7]);
  // An empty list is an answer in itself, so the single id beside it is not used.
  expect(stickyIdsOf({ stickyMessageIds: [], stickyMessageId: 7 })).toEqual([]);
  expect(stickyIdsOf({ stickyMessageId: null })).toEqual([]);
});
