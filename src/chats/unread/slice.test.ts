/*
 * Checks how the reducer turns snapshots, events, cached data and reading into unread state, and
 * how the boundary helpers choose a message in an opened chat. Many tests fold actions over the
 * initial state from a shared snapshot, so the order of the arguments is the order of events.
 * Where state is compared with `toBe`, identity itself matters, not just equal content.
 */
import type { ChatKey } from '@/store/chatKey';

import { boundaryFromCount, boundaryFromIds, mayPinBoundary, pickMentionTarget } from './boundary';
import { unreadActions, unreadReducer, type UnreadState } from './slice';
import type { UnreadSnapshot } from './snapshot';

type Action = Parameters<typeof unreadReducer>[1];

const after = (...actions: Action[]) =>
  actions.reduce<UnreadState>(unreadReducer, unreadReducer(undefined, { type: 'start' }));

/**
 * Only channel 2 is kept from `channelsUnread`: 4 has a count of 0, -1 is no positive id and 1.5
 * is no whole count. The badge starts at 2 + 1 + 0 = 3, without channels because `chatsChannels`
 * is absent.
 */
const snapshot: UnreadSnapshot = {
  total: 8,
  items: { 7: [4, 5, 6], 8: [9] },
  itemsRoom: { 1: [10, 11] },
  itemsResource: { 900: [12] },
  itemsBot: { 3: [] },
  refMessageIds: [5, 10],
  channelsUnread: { 2: 3, 4: 0, '-1': 2, 5: 1.5 },
  chatsUsers: 2,
  chatsGroups: 1,
  chatsBots: 0,
};

describe('a snapshot', () => {
  const state = after(unreadActions.setAll(snapshot));

  test('tells what is unread in every chat', () => {
    expect(Object.fromEntries(state.byChat.entries())).toEqual({
      'user:7': [4, 5, 6],
      'user:8': [9],
      'group:1': [10, 11],
      'external-resource:900': [12],
      'bot:3': [],
    });
    expect(state.refsByChat).toEqual({ 'user:7': [5], 'group:1': [10] });
    expect(state.channels).toEqual({ 'channel:2': 3 });
  });

  test('that says the same again changes nothing', () => {
    // The clone is equal but shares no object with the first snapshot, so the reducer has to reuse
    // what it holds. `loadUnread` relies on this: it compares states with `===` to tell whether an
    // answer was news.
    expect(unreadReducer(state, unreadActions.setAll(structuredClone(snapshot)))).toBe(state);
  });

  test('changes only the chats that it changes', () => {
    const { items, ...rest } = structuredClone(snapshot);
    const next = unreadReducer(state, unreadActions.setAll({ ...rest, items: { 7: [4, 5] } }));
    expect(next.byChat.get('user:7')).toEqual([4, 5]);
    expect(next.byChat.has('user:8')).toBe(false);
    expect(next.byChat.get('group:1')).toBe(state.byChat.get('group:1'));
    expect(next.refsByChat['group:1']).toBe(state.refsByChat['group:1']);
    expect(next.channels).toBe(state.channels);
  });

  test('leaves an open chat its mentions, though they are read', () => {
    // The boundary is what marks a chat as open. Reading leaves mention 5 in place, and the
    // snapshot's 20 is merged into it; `group:1` has no boundary, so its mention 10 goes once the
    // snapshot no longer names it.
    const open = unreadActions.setBoundary({ chatKey: 'user:7', messageId: 4 });
    const read = unreadActions.clearChat('user:7');
    const next = unreadActions.setAll({ ...snapshot, items: { 7: [20] }, refMessageIds: [20] });
    const { refsByChat } = after(unreadActions.setAll(snapshot), open, read, next);
    expect(refsByChat).toEqual({ 'user:7': [5, 20] });
  });

  test('with fields that make no sense tells what the others say', () => {
    // The entries of the string 'x' are '0' with 'x', dropped because that is no list, just like
    // the 6 of chat 8. The key `x` is dropped because it is no number.
    const broken = { items: { 7: [4], x: [5], 8: 6 }, itemsRoom: 'x', refMessageIds: 4 };
    const next = after(unreadActions.setAll(broken as never));
    expect(next.byChat.entries()).toEqual([['user:7', [4]]]);
  });

  test.each([
    [{}, 3, false],
    [{ chatsChannels: 4 }, 7, true],
    [{ chatsBots: undefined }, null, false],
    [{ chatsUsers: -1 }, null, false],
  ])('with %j counts for the badge', (fields, badgeChats, channelsInBadge) => {
    const next = after(unreadActions.setAll({ ...snapshot, ...fields }));
    expect(next).toMatchObject({ badgeChats, channelsInBadge });
  });
});

test.each<[string, ChatKey, object, number]>([
  ['the first unread message of a chat', 'user:1', {}, 4],
  ['not a further one', 'user:7', {}, 3],
  ['not a muted chat', 'user:1', { muted: true }, 3],
  ['not a comment thread', 'external-resource:1', {}, 3],
])('the badge grows by %s', (_, chatKey, fields, badge) => {
  const message = unreadActions.addMessage({ chatKey, messageId: 100, ...fields });
  const state = after(unreadActions.setAll(snapshot), message, message);
  expect(state.badgeChats).toBe(badge);
  expect(state.byChat.get(chatKey)?.filter((id) => id === 100)).toEqual([100]);
});

test('a channel counts its posts, and for the badge only the first', () => {
  const chatKey = 'channel:9';
  const [bump, next] = [20, 21].map((postId) =>
    unreadActions.bumpChannel({ chatKey, postId, raisesBadge: true }),
  );
  const [drop, other] = [20, 21].map((postId) =>
    unreadActions.dropChannelPost({ chatKey, postId }),
  );
  // The badge starts at 3 + 1 = 4. Post 20 raises it to 5 because the channel had nothing unread;
  // post 21 finds a count of 1 and leaves it.
  const withChannels = unreadActions.setAll({ ...snapshot, chatsChannels: 1 });
  expect(after(withChannels, bump, next)).toMatchObject({ badgeChats: 5 });
  expect(after(unreadActions.setAll(snapshot), bump)).toMatchObject({ badgeChats: 3 });
  expect(after(bump, next, drop).channels).toEqual({ 'channel:9': 1 });
  expect(after(bump, drop, other).channels).toEqual({});
  const third = unreadActions.bumpChannel({ chatKey, postId: 22, raisesBadge: true });
  // Three posts less two withdrawn leave 1. The second round changes nothing, because `withdrawn`
  // still holds 20 and 21.
  const twice = [drop, other, drop, other];
  expect(after(bump, next, third, ...twice).channels).toEqual({ 'channel:9': 1 });
});

test('the chat list counts posts until a snapshot does', () => {
  const list = unreadActions.timelineChannels({ 2: { id: 2, unread: 0 }, 9: { id: 9, unread: 5 } });
  const counted = { ...snapshot, chatsChannels: 1 };
  // Without `chatsChannels` the list wins: its 0 deletes channel 2 and its 5 adds channel 9. With
  // it, the list is ignored.
  expect(after(unreadActions.setAll(snapshot), list).channels).toEqual({ 'channel:9': 5 });
  expect(after(unreadActions.setAll(counted), list).channels).toEqual({ 'channel:2': 3 });
});

test('read and deleted messages go, with their mentions', () => {
  const unread = unreadActions.setAll(snapshot);
  const read = after(unread, unreadActions.removeMessages([5, 9, 11]));
  expect(read.byChat.get('user:7')).toEqual([4, 6]);
  expect(read.byChat.has('user:8')).toBe(false);
  expect(read.refsByChat).toEqual({ 'group:1': [10] });

  // The floor itself goes too: of 4, 5 and 6 only 6 stays. A null floor counts as infinity, which
  // no id exceeds, so the chat loses its entry.
  const floored = after(unread, unreadActions.chatFloored({ chatKey: 'user:7', floor: 5 }));
  expect(floored.byChat.get('user:7')).toEqual([6]);
  expect(floored.refsByChat).toEqual({ 'group:1': [10] });
  const emptied = after(unread, unreadActions.chatFloored({ chatKey: 'user:7', floor: null }));
  expect(emptied.byChat.has('user:7')).toBe(false);
});

test('the cache fills only what is empty, and only with what it can use', () => {
  const cached = unreadActions.hydrated({
    'user:1': [1, 'x', null],
    'user:2': [],
    'user:3': ['y'],
  });
  expect(after(cached).byChat.entries()).toEqual([['user:1', [1]]]);
  // `user:1` isn't in this snapshot, yet the cache doesn't add it: a single held chat is enough to
  // refuse the whole payload.
  const state = after(unreadActions.setAll(snapshot));
  expect(unreadReducer(state, cached)).toBe(state);
});

test('the boundary is the first unread message, fixed when the chat opens', () => {
  expect(boundaryFromIds([12, 10, 15], [9, 10, 11, 12])).toBe(10);
  expect(boundaryFromIds([12], [9])).toBeNull();
  expect(boundaryFromIds(undefined, [9])).toBeNull();
  // Posts run newest first, so a count of 2 means index 1, post 29. A count of 10 is cut to the 3
  // loaded posts and gives the oldest, 28.
  expect([1, 2, 10, 0].map((count) => boundaryFromCount([30, 29, 28], count))).toEqual([
    30,
    29,
    28,
    null,
  ]);
  expect(boundaryFromCount([], 2)).toBeNull();
  expect(mayPinBoundary(null, 'user:5', true)).toBe(true);
  expect(mayPinBoundary('user:5', 'user:5', true)).toBe(false);
  expect(mayPinBoundary(null, 'user:5', false)).toBe(false);

  const state = after(
    unreadActions.setBoundary({ chatKey: 'user:5', messageId: 10 }),
    unreadActions.setBoundary({ chatKey: 'user:5', messageId: 12 }),
  );
  expect(state.boundary).toEqual({ 'user:5': 10 });
});

// Mention 12 is the lowest but isn't loaded, so 25 is chosen.
test.each([
  [[40, 12, 25], [25, 40], { id: 25 }],
  [[40, 12, 25], [7], null],
  [[], [7], null],
])('of the mentions %j with %j loaded, %j comes first', (mentions, loaded, target) => {
  expect(pickMentionTarget(mentions, loaded)).toEqual(target);
});
