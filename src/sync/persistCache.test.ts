// @vitest-environment jsdom
import type { ChatPreview } from '@/chats/types';
import type { Message } from '@/messages/types';
import type { ChatKey, ChatType } from '@/store/chatKey';

import { aMoment } from '../../test/aMoment';

const ANNA = 42;
const NOW = 1_800_000_000;
/**
 * Spelled out here and not built with the cache's own functions, so a changed key format makes
 * these tests fail.
 */
const INDEX = 'chatcache:1:42:index';
const tailOf = (id: number) => `chatcache:1:42:tail:user:${id}`;

/**
 * The date grows with the id, so a higher id is also a later message.
 */
const message = (id: number, more: Partial<Message> = {}): Message => ({
  id,
  from: 7,
  date: NOW + id,
  text: 'Привет',
  ...more,
});

/** A phone's storage, with its hand on the writes. */
class Disk {
  /**
   * The keys in the order in which their writes were finished, including repeated ones.
   */
  readonly writes: string[] = [];
  /**
   * Removing this key fails, while writing it still works.
   */
  stuckKey?: string;
  /**
   * While this is unsettled, a write has begun but has stored nothing yet.
   */
  hold?: Promise<void>;

  /**
   * The map is used as it is, not copied: a second `Disk` over the same entries is the same
   * storage seen by a later run, with a fresh list of writes.
   */
  constructor(readonly entries = new Map<string, string>()) {}

  /**
   * The methods are arrow functions, so they keep their `this` when one is taken off the object,
   * as a test below does with `get`.
   */
  get = async (key: string) => this.entries.get(key) ?? null;
  keys = async () => [...this.entries.keys()];
  set = async (key: string, value: string) => {
    await this.hold;
    this.writes.push(key);
    this.entries.set(key, value);
  };
  remove = async (key: string) => {
    if (key === this.stuckKey) throw new Error('the disk is tired');
    this.entries.delete(key);
  };
  read = (key: string) => JSON.parse(this.entries.get(key) ?? 'null');
}

/** A run of the app, as far as the cache goes. */
const start = async (disk = new Disk()) => {
  // `persistCache` keeps its timer, its queue and its record of writes at module level. Dropping
  // the loaded modules gives each run its own, as a restart would. The imports must follow the
  // mock, which only affects modules loaded after it.
  vi.resetModules();
  vi.doMock('@/platform/storage/keyValueStore', () => ({ keyValueStore: disk }));
  const { createStore } = await import('@/store/store');
  const { authActions } = await import('@/session/slice');
  const { chatMemberActions } = await import('@/chats/member/slice');
  const { chatsActions } = await import('@/chats/slice');
  const { messagesActions } = await import('@/messages/slice');
  const { rememberCursors } = await import('./catchUp/cursors');
  const cache = await import('./persistCache');
  const { forgetUsersBut } = await import('@/lib/userStorage');
  const store = createStore();
  store.dispatch(authActions.tokenRestored({ jwt: 'token', userId: ANNA }));
  cache.attachPersistCache(store);

  return {
    ...cache,
    disk,
    store,
    // The writer has to stop first: a write still under way would otherwise put data back after
    // the removal.
    async logOut() {
      await cache.stopPersistCache();
      await forgetUsersBut(null);
    },
    hydrate: () => cache.hydrateFromCache(store.dispatch, ANNA),
    // A smaller id gets a higher order and so counts as newer: the chats stand in the order of
    // their ids.
    list: (ids: number[], type: ChatType = 'user') =>
      store.dispatch(
        chatsActions.addTimeline({
          items: ids.map((id) => ({ id, type, order: NOW - id })),
          rooms: {},
          users: Object.fromEntries(
            ids.map((id) => [id, { id, message: { id: 1, date: NOW } satisfies ChatPreview }]),
          ),
        }),
      ),
    open: (id: number, messages: Message[]) =>
      store.dispatch(
        messagesActions.historyLoaded({ chatKey: `user:${id}`, messages, hasMore: false }),
      ),
    mark(keys: ChatKey[]) {
      store.dispatch(chatMemberActions.setPinnedKeys(keys));
      store.dispatch(chatMemberActions.setMutedKeys(keys));
    },
    // Does only the part of a reconnect that notes where each chat stands; nothing is caught up.
    reconnect: () => rememberCursors(store),
    receive: (id: number, received: Message) =>
      store.dispatch(messagesActions.received({ chatKey: `user:${id}`, message: received })),
    edit: (id: number, messageId: number, text: string) =>
      store.dispatch(messagesActions.edited({ chatKey: `user:${id}`, messageId, text })),
    /** The writer doesn't wait when the app leaves the screen. */
    async leave() {
      // The listener runs during the dispatch, so the mock can go right after it, and the next
      // `leave` starts from a visible page again.
      const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
      document.dispatchEvent(new Event('visibilitychange'));
      visibility.mockRestore();
      // The flush gives back nothing to wait for, so the queued writes just get some time.
      await aMoment(5);
    },
  };
};

/**
 * A disk with nothing but this index on it.
 */
const damaged = (index: unknown) => new Disk(new Map([[INDEX, JSON.stringify(index)]]));

afterEach(() => vi.useRealTimers());

test('a new run begins where the last one ended', async () => {
  const first = await start();
  first.list(Array.from({ length: 40 }, (_, i) => i + 1));
  first.list([900], 'external-resource');
  first.open(7, [message(1), message(2, { from: 8 })]);
  first.open(50, [message(3)]);
  await first.leave();
  // Chat 50 has messages but was never listed, so no tail is kept for it.
  expect(first.disk.read(INDEX)).toMatchObject({ v: 1, userId: ANNA, tailKeys: ['user:7'] });

  const { hydrate, store } = await start(new Disk(first.disk.entries));
  await hydrate();
  const { chats, messages } = store.getState();
  // Of the 40 chats the newest 30 are left.
  expect(chats.items.toArray().map(({ id }) => id)).toEqual(
    Array.from({ length: 30 }, (_, i) => i + 1),
  );
  expect(chats.previews.get('user:3')).toEqual({ id: 1, date: NOW });
  // It was opened with `hasMore: false`, yet comes back with true: a tail holds only the newest
  // messages, so older ones must still be asked for.
  expect(messages.byChat.get('user:7')).toMatchObject({ ids: [1, 2], loaded: true, hasMore: true });
  expect(messages.byChat.size).toBe(1);
});

test('pinned and muted chats are so from the start, however far down they are in time', async () => {
  const first = await start();
  first.list(Array.from({ length: 40 }, (_, i) => i + 1));
  first.mark(['user:40', 'user:3']);
  await first.leave();

  const { hydrate, store } = await start(new Disk(first.disk.entries));
  await hydrate();
  const { chats, chatMember } = store.getState();
  // The pinned chat doesn't lengthen the list. Chat 40 is last in time and still gets one of the
  // 30 places.
  expect(chats.items.size).toBe(30);
  expect(chats.items.get('user:40')).toBeDefined();
  expect(Object.keys(chatMember.pinned)).toEqual(['user:3', 'user:40']);
  expect(Object.keys(chatMember.muted)).toEqual(['user:3', 'user:40']);
});

test('only what has changed is written, at most every one and a half seconds', async () => {
  vi.useFakeTimers({ now: NOW * 1000 });
  const { disk, edit, list, open, store } = await start();
  list([7, 8]);
  open(7, [message(1)]);
  open(8, [message(2), message(-1, { pending: true })]);
  // The first change starts the timer and later ones don't restart it. At 1499 ms nothing is
  // written, at 1500 ms everything is.
  await vi.advanceTimersByTimeAsync(1499);
  expect(disk.writes).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  // The index goes first, then the tails one after another in the order of its `tailKeys`.
  expect(disk.writes).toEqual([INDEX, tailOf(7), tailOf(8)]);
  // The message still being sent isn't kept.
  expect(disk.read(tailOf(8))).toEqual([message(2)]);

  const { savedAt } = disk.read(INDEX);
  edit(8, 2, 'Пока');
  store.dispatch({ type: 'anything' });
  await vi.advanceTimersByTimeAsync(1500);
  // The edit touches one tail. The index is compared with `savedAt` set to 0, so the passing of
  // time alone doesn't make it a change, and its old `savedAt` stays on the disk.
  expect(disk.writes.slice(3)).toEqual([tailOf(8)]);
  expect(disk.read(INDEX).savedAt).toBe(savedAt);
});

test('a chat that may lack messages is kept up to where they are missing', async () => {
  const { disk, leave, list, open, receive, reconnect } = await start();
  list([7, 8]);
  open(7, [message(1)]);
  // Only chat 7 is loaded by now, so only it gets a remembered cursor. Message 7 comes after that
  // cursor and may have a gap before it, so it stays out of the cache; chat 8 was opened later and
  // keeps its message 8.
  reconnect();
  open(8, [message(2)]);
  for (const id of [7, 8]) receive(id, message(id));
  await leave();
  expect(disk.read(tailOf(7))).toEqual([message(1)]);
  expect(disk.read(tailOf(8))).toEqual([message(2), message(8)]);
});

test('the first write clears away what nobody will read again', async () => {
  // One key each of another version, another user and a chat no longer listed, and one that isn't
  // the cache's at all.
  const leftovers = ['chatcache:0:42:index', 'chatcache:1:41:tail:user:7', tailOf(9), 'settings'];
  const { disk, leave, list, open } = await start(new Disk(new Map(leftovers.map((k) => [k, '']))));
  await leave();
  // No chats are loaded yet, so there is no snapshot to say what is current, and nothing may be
  // removed.
  expect(disk.entries.size).toBe(4);
  list([7]);
  open(7, [message(1)]);
  await leave();
  // 'settings' survives because the sweep asks only for keys with the cache's prefix.
  expect([...disk.entries.keys()]).toEqual(['settings', INDEX, tailOf(7)]);
});

test('a logout leaves no message behind, whatever is under way', async () => {
  const { disk, edit, hydrate, leave, list, logOut, open } = await start();
  list([7, 8]);
  for (const id of [7, 8]) open(id, [message(id)]);
  await leave();

  disk.writes.length = 0;
  let goOn = () => {};
  // The next write stops halfway, so the logout comes in the middle of a save.
  disk.hold = new Promise((resolve) => (goOn = resolve));
  // A key that can't be removed must at least be emptied.
  disk.stuckKey = INDEX;
  edit(7, 7, 'Тайна');
  edit(8, 8, 'Тайна');
  // The index hasn't changed, so the save goes straight to the tail of chat 7 and waits there.
  await leave();
  const isOut = logOut();
  goOn();
  await isOut;
  // The held write of chat 7 still ends and is removed afterwards. Chat 8 comes after the block
  // and isn't written. The index appears because it was overwritten with an empty text when its
  // removal failed.
  expect(disk.writes).toEqual([tailOf(7), INDEX]);
  expect([...disk.entries]).toEqual([[INDEX, '']]);

  edit(7, 7, 'И это');
  // The store still changes after the logout, but the block stays until the next start.
  await leave();
  expect([...disk.entries]).toEqual([[INDEX, '']]);
  // Hydrating lifts the block, even though it finds only the emptied index.
  await hydrate();
  edit(7, 7, 'И то');
  await leave();
  expect(disk.entries.has(tailOf(7))).toBe(true);
});

test('a chat whose messages cannot be read keeps none of the others away', async () => {
  const first = await start();
  first.list([7, 8]);
  for (const id of [7, 8]) first.open(id, [message(id)]);
  await first.leave();

  const { disk, hydrate, store } = await start(new Disk(first.disk.entries));
  const { get } = disk;
  // Just this one read fails; the index and the other tail are read as usual.
  disk.get = (key) => (key === tailOf(7) ? Promise.reject(new Error('damaged')) : get(key));
  await hydrate();
  expect(store.getState().messages.byChat.keys()).toEqual(['user:8']);
});

describe('a cache', () => {
  // A sound index from which each case spoils something. It has no pinned or muted keys, and the
  // later cases show that it is accepted without them.
  const index = {
    v: 1,
    userId: ANNA,
    savedAt: Date.now(),
    items: [{ id: 7, type: 'user', order: 5 }],
    rooms: {},
    channels: {},
    bots: {},
    previews: { 'user:7': { id: 1, date: 5 } },
    users: { 7: { id: 7, name: 'Илья' } },
    unreadByChat: { 'user:7': [1] },
    tailKeys: ['user:7'],
  };

  test.each<[string, unknown]>([
    ['of another user', { ...index, userId: 41 }],
    ['whose user is a text', { ...index, userId: '42' }],
    ['of another version', { ...index, v: 2 }],
    ['without chats', { ...index, items: undefined }],
    ['with a list for a record', { ...index, previews: [] }],
    ['that is no record', [index]],
  ])('%s isn’t shown', async (_, stored) => {
    const { hydrate, store } = await start(damaged(stored));
    const before = store.getState();
    await hydrate();
    // Compares identity, so not even a hydration with empty content may have taken place.
    expect(store.getState().chats).toBe(before.chats);
    expect(store.getState().users).toBe(before.users);
  });

  test('from the day before yesterday shows the chats without their messages', async () => {
    // 25 hours, one more than a tail may be old.
    const disk = damaged({ ...index, savedAt: Date.now() - 25 * 60 * 60 * 1000 });
    // The tail is there and can be read, so only its age keeps it out.
    disk.entries.set(tailOf(7), JSON.stringify([message(1)]));
    const { hydrate, store } = await start(disk);
    await hydrate();
    const { chats, messages, unread, users } = store.getState();
    expect(chats.items.size).toBe(1);
    expect(unread.byChat.get('user:7')).toEqual([1]);
    expect(users.entities.get(7)?.name).toBe('Илья');
    expect(messages.byChat.size).toBe(0);
  });

  test('with damaged records shows the others', async () => {
    // Unlike the cases above, the frame of the index holds here, so damage costs only the entry or
    // field it is in.
    const disk = damaged({
      ...index,
      savedAt: 'now',
      items: [...index.items, null, { id: 8 }, { id: 9, type: 'planet', order: 5 }],
      rooms: { 1: null, 2: { id: 2, name: 5 } },
      channels: { 3: 'x' },
      bots: 5,
      previews: { 'user:7': { id: 1, date: 5, text: {} }, 'user:8': 7 },
      users: { 7: { id: 7, name: ['x'] }, 8: null },
      unreadByChat: { 'user:7': ['x', 1], 'user:8': 5 },
      tailKeys: [5, 'user:7', 'user:8'],
    });
    const { hydrate, store } = await start(disk);
    await hydrate();
    const { chats, unread, users } = store.getState();
    expect(chats.items.toArray()).toEqual(index.items);
    expect(chats).toMatchObject({ rooms: { 2: { id: 2 } }, channels: {}, bots: {} });
    // The preview loses only its bad `text`, while the one that is a number goes altogether.
    expect(chats.previews.entries()).toEqual([['user:7', { id: 1, date: 5 }]]);
    expect(unread.byChat.entries()).toEqual([['user:7', [1]]]);
    // User 7 stays without the name that wasn't a text; user 8 was null and is dropped.
    expect(users.entities.values()).toEqual([{ id: 7 }]);
  });

  // In the last row the null is skipped and the two unfit fields are left out, so message 5
  // remains with its id and date.
  test.each([
    ['{"id"', undefined],
    ['[{"id":-5,"date":1},{"id":0,"date":1}]', undefined],
    ['[null,{"id":5,"date":1,"text":{},"attachments":"x"}]', { id: 5, date: 1 }],
  ])('with the messages %s gives %j', async (tail, expected) => {
    const disk = damaged(index);
    disk.entries.set(tailOf(7), tail);
    const { hydrate, store } = await start(disk);
    await hydrate();
    expect(store.getState().messages.byChat.get('user:7')?.entities.get(5)).toEqual(expected);
  });
});
