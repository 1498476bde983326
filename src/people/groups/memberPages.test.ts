// @vitest-environment jsdom
import { loadTimeline } from '@/chats/timeline';
import { Messenger } from '@/lib/messenger';
import { handleServerEvent } from '@/sync/serverEvents';

import { loadGroupUsers, loadMoreGroupUsers, refreshGroupUsers } from './memberPages';
import { addUsersToRoom } from './requests';
import { signedIn } from '../../../test/signedIn';

const CROWD = 777;
/**
 * Ids 1000 to 1249. Together with user 1, who stands first, the group gets 251 members, which
 * makes pages of 100, 100 and 51.
 */
const crowd = Array.from({ length: 250 }, (_, n) => 1000 + n);

let client: Awaited<ReturnType<typeof signedIn>>;
let deafen: () => void;
/** How the events with the pages come. */
let deliver: (event: () => void) => void;
beforeEach(async () => {
  // Set anew before each test, since some tests replace it. The listener below looks it up at
  // every event, so a replacement made later still takes effect.
  deliver = (event) => event();
  client = await signedIn(1);
  const { world } = client.server;
  for (const id of crowd) world.people.set(id, { ...world.people.get(2)!, id });
  world.groups.set(CROWD, { ...world.groups.get(101)!, id: CROWD, owner: 1 });
  world.addChat(1, { chatId: CROWD, chatType: 'group' }, [1, ...crowd]);
  deafen = Messenger.on('message', (event) =>
    deliver(() => handleServerEvent(client.store, event as { type: string })),
  );
});
afterEach(async () => {
  deafen();
  await client.close();
});

const chat = () => client.server.world.findChat(1, { chatId: CROWD, chatType: 'group' })!;
/**
 * Undefined until a first page has come, hence the optional access in the tests.
 */
const members = () => client.state().chats.members[CROWD];
const offsets = () => client.sent('groupUsers').map(({ offset }) => offset);
const everybody = () => [...chat().members];

test('pages come one by one, and only while there are more', async () => {
  const { dispatch } = client;
  // Without a first page nothing says that there are more, so this asks for nothing.
  await dispatch(loadMoreGroupUsers(CROWD));
  expect(offsets()).toEqual([]);
  await dispatch(loadGroupUsers(CROWD));
  // The second call finds the group in loadingMore and returns at once; it isn't queued. So the
  // list grows to 200, not to 251.
  await Promise.all([dispatch(loadMoreGroupUsers(CROWD)), dispatch(loadMoreGroupUsers(CROWD))]);
  expect(members()).toEqual(everybody().slice(0, 200));
  await dispatch(loadMoreGroupUsers(CROWD));
  // The third page has ended the list at 251, so no fourth offset turns up below.
  await dispatch(loadMoreGroupUsers(CROWD));
  expect(members()).toEqual(everybody());
  expect(offsets()).toEqual([0, 100, 200]);
});

test('who left while nobody was told disappears, however far the list was read', async () => {
  const { dispatch, server } = client;
  await dispatch(loadGroupUsers(CROWD));
  await dispatch(loadMoreGroupUsers(CROWD));
  // They go from the server's list without an event: two from the first page, one from the second.
  // The store still holds all three until it refreshes.
  for (const id of [1000, 1050, 1150]) server.world.leave(chat(), id);
  await dispatch(refreshGroupUsers(CROWD));
  expect(members()).toEqual(everybody().slice(0, members()!.length));
  expect(offsets()).toEqual([0, 100, 0, 100]);

  // Opened anew, the list has to be no longer than its first page.
  await dispatch(loadGroupUsers(CROWD));
  // The members behind the first 100 are dropped before the refresh, so its loop has nothing left
  // to confirm after one page.
  expect(members()).toEqual(everybody().slice(0, 100));
});

/** Told at once. */
const change = (userId: number, isMember: boolean) => {
  const { server, store } = client;
  if (isMember) server.world.join(chat(), userId);
  else server.world.leave(chat(), userId);
  // Given straight to the store, past the socket and deliver, so the change is complete when this
  // function returns.
  const data = { chatId: CROWD, chatType: 'group', userId, status: { isMember } };
  handleServerEvent(store, { type: 'chatMemberStatus', data });
};

test('nobody is passed over because others come and go between two pages', async () => {
  const { dispatch } = client;
  await dispatch(loadTimeline());
  await dispatch(loadGroupUsers(CROWD));
  // User 3 joins at the end and is listed at once, which makes 101. The offset of the next page
  // must still be 100, as newcomers don't count as read.
  change(3, true);
  expect(members()?.at(-1)).toBe(3);
  // Bound before the spy takes its place, so that the real function can still be called from
  // within the mock.
  const emit = Messenger.emit.bind(Messenger);
  vi.spyOn(Messenger, 'emit').mockImplementationOnce((...request) => {
    // Runs when offset 100 has been chosen but not yet sent. Everybody behind 1000 moves up by
    // one, so the page skips whoever now stands at 99. With 99 left of the first page, the loop
    // asks again from 99, and the last page follows from 199.
    change(1000, false);
    return emit(...request);
  });
  await dispatch(loadMoreGroupUsers(CROWD));
  await dispatch(loadMoreGroupUsers(CROWD));
  expect(members()).toEqual(everybody());
  expect(offsets()).toEqual([0, 100, 99, 199]);
});

test('nor is somebody who has joined in the middle, while all pages are refreshed', async () => {
  const { dispatch, server } = client;
  await dispatch(loadGroupUsers(CROWD));
  await dispatch(loadMoreGroupUsers(CROWD));
  server.world.join(chat(), 3);
  const inOrder = everybody();
  // Moves user 3 from the end to index 100, the first place of the second page. A set keeps the
  // order of insertion, so it has to be emptied and filled again.
  inOrder.splice(100, 0, inOrder.pop()!);
  chat().members.clear();
  for (const id of inOrder) chat().members.add(id);
  const emit = Messenger.emit.bind(Messenger);
  vi.spyOn(Messenger, 'emit')
    .mockImplementationOnce(emit)
    .mockImplementationOnce((...request) => {
      // The first request passes unchanged; this one is for the second page. User 3 slips to index
      // 99 just before it, and has to be found by asking again from there.
      change(1000, false);
      return emit(...request);
    });
  await dispatch(refreshGroupUsers(CROWD));
  expect(members()).toEqual(everybody().slice(0, members()!.length));
});

test('whoever is added although they stand on a later page is counted once', async () => {
  const { dispatch, state } = client;
  await dispatch(loadGroupUsers(CROWD));
  // User 1249 is a member already, but the store has read only the first 100 and can't tell.
  // Counted again, they would make 252 instead of 251.
  await dispatch(addUsersToRoom(CROWD, [crowd.at(-1)!]));
  expect(state().chats.memberCounts[CROWD]).toBe(everybody().length);
});

test('a page that comes twice is not taken for the next one', async () => {
  const { dispatch } = client;
  let copy = () => {};
  deliver = (event) => {
    // Repeats the previous event ahead of the new one, while the next page is being waited for.
    // Taken for that page, the first 100 ids would be placed at offset 100.
    copy();
    event();
    copy = event;
  };
  await dispatch(loadGroupUsers(CROWD));
  await dispatch(loadMoreGroupUsers(CROWD));
  await dispatch(refreshGroupUsers(CROWD));
  expect(members()).toEqual(everybody().slice(0, 200));
});

test('a page that comes late answers its own question', async () => {
  // Only the event is late, not the answer to the request, so the loader has to go on waiting
  // after the answer.
  deliver = (event) => void setTimeout(event, 1200);
  expect(await client.dispatch(loadGroupUsers(CROWD))).toBe(true);
  expect(members()).toEqual(everybody().slice(0, 100));
});

test('a page that its connection took along is not waited for', async () => {
  // The event is dropped and the socket closed instead. The disconnect settles the page with null,
  // and as the request itself wasn't refused, the loader gives false.
  deliver = () => void setTimeout(() => Messenger.socket?.io.engine.close(), 50);
  expect(await client.dispatch(loadGroupUsers(CROWD))).toBe(false);
});
