// @vitest-environment jsdom
import { pauses } from '@/lib/keepTrying';
import { Messenger } from '@/lib/messenger';
import type { Change } from '@/store/change';
import { connectionActions } from '@/store/connectionSlice';
import { endSession } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

import { loadPostCommentCounts, openPostComments } from './comments';
import {
  createChannel,
  deleteChannel,
  deleteChannelPost,
  editChannel,
  leaveChannelStaff,
  loadChannelInfo,
  loadChannelRoles,
  loadMyChannels,
  reloadChannel,
  searchNativeChannels,
  setChannelHandle,
  setChannelRole,
  setChannelSticky,
  subscribeChannel,
  transferChannelOwnership,
} from './requests';
import { channelsActions } from './slice';
import { TestClient } from '../../server/testClient';
import { signedIn } from '../../test/signedIn';

let client: Awaited<ReturnType<typeof signedIn>>;
beforeAll(async () => {
  // Some tests lose an answer on purpose, and the next try should come soon. A short first pause
  // keeps them quick.
  pauses.firstMs = 10;
  client = await signedIn(1);
});
afterAll(() => client.close());

const MADE = { ok: true };
const FAILED = { ok: false, code: 'UNKNOWN' };
const TRAILS = 201;
const PLANTS = 202;

const channels = () => client.state().channels;
/**
 * The store holds a channel in two places: the list of those where the user has a role, read here,
 * and `infoById`, which also has channels that are only read. Many tests check both, because a
 * change has to reach each of them.
 */
const own = (id: number) => channels().channels.find((channel) => channel.id === id);
/**
 * A failed creation gives 0, so the checks after it fail on a channel that isn't found.
 */
const create = async (...fields: Parameters<typeof createChannel>) => {
  const made = await client.dispatch(createChannel(...fields));
  return made.ok ? made.id : 0;
};
const isListed = (id: number) => !!client.state().chats.items.get(`channel:${id}`);

test('a channel from its creation to its end', async () => {
  const { dispatch, state } = client;
  const id = await create('Клумба', 'О цветах');
  expect(own(id)).toMatchObject({ title: 'Клумба', description: 'О цветах', role: 'owner' });
  expect(isListed(id)).toBe(true);

  expect(await dispatch(editChannel(id, { title: 'Грядка' }))).toMatchObject(MADE);
  expect(own(id)?.title).toBe('Грядка');
  // The server answers with the handle in lower case, and the store has to take that form, not the
  // one typed in: 'Gryadka' becomes 'gryadka'.
  expect(await dispatch(setChannelHandle(id, 'Gryadka'))).toMatchObject({
    ok: true,
    handle: 'gryadka',
  });
  expect(own(id)?.handle).toBe('gryadka');
  expect(await dispatch(searchNativeChannels('Грядка'))).toMatchObject([{ id }]);

  expect(await dispatch(setChannelRole(id, 8, 'staff'))).toMatchObject(MADE);
  expect(channels().rolesByChannel[id]).toContainEqual({ userId: 8, role: 'staff' });
  // The name of the new staff member isn't part of the role change. It arrives in the store some
  // time later, so it is waited for.
  await vi.waitFor(() => expect(state().users.entities.get(8)?.name).toBeTruthy());

  expect(await dispatch(deleteChannel(id))).toMatchObject(MADE);
  expect([own(id), isListed(id)]).toEqual([undefined, false]);
});

test('ownership goes to another of the staff, and the former owner can leave', async () => {
  const { dispatch } = client;
  const id = await create('Смена');
  await dispatch(setChannelRole(id, 8, 'admin'));
  expect(await dispatch(transferChannelOwnership(id, 8))).toMatchObject(MADE);
  // The former owner stays on the staff as an admin, and both places in the store must say so.
  expect(own(id)?.role).toBe('admin');
  expect(channels().infoById[id].role).toBe('admin');
  // User 1 is the one signed in, so this is leaving, not dismissing someone else. Without a role
  // the channel drops out of the user's own list.
  expect(await dispatch(leaveChannelStaff(id, 1))).toMatchObject(MADE);
  expect(own(id)).toBeUndefined();
});

test('subscribing puts the channel on the chat list, unsubscribing takes it off', async () => {
  const { dispatch } = client;
  // The subscription is kept in the channel's info, so that has to be loaded before it can be
  // checked.
  await dispatch(loadChannelInfo(TRAILS));
  expect(await dispatch(subscribeChannel(TRAILS, false))).toMatchObject(MADE);
  expect([channels().infoById[TRAILS].isSubscribed, isListed(TRAILS)]).toEqual([false, false]);
  expect(await dispatch(subscribeChannel(TRAILS, true))).toMatchObject(MADE);
  expect([channels().infoById[TRAILS].isSubscribed, isListed(TRAILS)]).toEqual([true, true]);
});

test('a late answer to unsubscribing leaves a channel that has been subscribed to anew', async () => {
  const { dispatch, server } = client;
  await dispatch(loadChannelInfo(TRAILS));
  // Holding this answer turns the order round: the request to unsubscribe goes out first, but is
  // answered after the newer subscription is done. Taking the channel off the list on that late
  // answer would undo what the user wanted last.
  server.faults.holdAnswers('unsubscribeChannel');
  const left = dispatch(subscribeChannel(TRAILS, false));
  await dispatch(subscribeChannel(TRAILS, true));
  server.faults.releaseAnswers('unsubscribeChannel');
  await left;
  expect(isListed(TRAILS)).toBe(true);
});

test('what is shown before the answer is taken back on a refusal', async () => {
  const { dispatch, server, state } = client;
  await dispatch(loadMyChannels());
  await dispatch(loadChannelInfo(PLANTS));
  // The pinned post is set in the store alone, to give the refusal something to restore. If it
  // were null already, pinning null would change nothing and the test would prove nothing.
  dispatch(channelsActions.setSticky({ channelId: PLANTS, stickyPostId: 7 }));
  const before = state();

  server.faults.refuseNext('setChannelSticky', ['FORBIDDEN']);
  // The promise is kept, not awaited, so the checks right below see the store before the answer
  // has come.
  const pinned = dispatch(setChannelSticky(PLANTS, null));
  expect([own(PLANTS)?.stickyPostId, channels().infoById[PLANTS].stickyPostId]).toEqual([
    null,
    null,
  ]);
  expect(await pinned).toMatchObject({ ok: false });

  server.faults.refuseNext('unsubscribeChannel', ['INTERNAL']);
  const subscribed = dispatch(subscribeChannel(PLANTS, false));
  expect(channels().infoById[PLANTS].isSubscribed).toBe(false);
  expect(await subscribed).toMatchObject({ ok: false });
  // The whole state is compared, not only the two fields, so whatever else was changed ahead of
  // the answer has to be back as well.
  expect(state()).toEqual(before);
});

test('a refused change is none, and a reply without a status confirms nothing', async () => {
  const { dispatch, server } = client;
  await dispatch(loadMyChannels());
  await dispatch(loadChannelRoles(PLANTS));
  await dispatch(loadChannelInfo(PLANTS));
  const before = channels();
  // Each row has the type of the request, the thunk that sends it and what it gives on failure:
  // the changes resolve to a result with a code, the two loads to false.
  const changes: [string, AppThunk<Promise<unknown>>, unknown][] = [
    ['setChannelRole', setChannelRole(PLANTS, 8, null), FAILED],
    ['transferChannelOwnership', transferChannelOwnership(PLANTS, 8), FAILED],
    ['editChannel', editChannel(PLANTS, { title: 'Х' }), FAILED],
    ['deleteChannel', deleteChannel(PLANTS), FAILED],
    ['deleteChannelPost', deleteChannelPost(5), FAILED],
    ['createChannel', createChannel('Х'), FAILED],
    ['setChannelHandle', setChannelHandle(PLANTS, 'x'), FAILED],
    ['getChannelRoles', loadChannelRoles(PLANTS), false],
    ['getChannelInfo', loadChannelInfo(PLANTS), false],
  ];
  for (const [type, ask, failure] of changes) {
    // The reply carries the very fields that these requests could read, but no `status`. Taking it
    // for a success would, for example, empty the roles of the channel.
    server.faults.answerNext(type, { channel: { id: PLANTS }, roles: [], handle: 'x' });
    // The type stands on both sides so that a failed check names its request.
    expect([type, await dispatch(ask)]).toMatchObject([type, failure]);
  }
  expect(channels()).toEqual(before);
});

// Either sign is enough for a refusal: errors count even beside a true status. The code that comes
// back is the error in the reply.
test.each([
  [{ status: true, errors: ['RESERVED'] }, 'RESERVED'],
  [{ status: false, errors: ['TAKEN'] }, 'TAKEN'],
])('a handle answered with %j is not set', async (reply, code) => {
  client.server.faults.answerNext('setChannelHandle', reply);
  expect(await client.dispatch(setChannelHandle(PLANTS, 'plants'))).toMatchObject({
    ok: false,
    code,
  });
});

test('comments are counted for published posts, and only numbers are taken', async () => {
  const { dispatch, sent, server } = client;
  // Negative ids belong to posts that aren't published, and when no others are left, no request is
  // sent at all.
  await dispatch(loadPostCommentCounts([-1, -2]));
  expect(sent('getChatMessageCountMulti')).toEqual([]);
  dispatch(channelsActions.setCommentCounts({ 11: 4, 13: 1 }));
  // The counts answer the published ids in order, so -1 has to be dropped before asking. Post 10
  // gets 0, 11 gets 'x', which is no number, and keeps its 4, 12 gets 3, and 13 gets nothing and
  // keeps its 1.
  server.faults.answerNext('getChatMessageCountMulti', [0, 'x', 3]);
  await dispatch(loadPostCommentCounts([-1, 10, 11, 12, 13]));
  expect(channels().commentCountByPost).toEqual({ 10: 0, 11: 4, 12: 3, 13: 1 });
  await dispatch(openPostComments(10));
});

test('a broken record is taken for what is sound in it', async () => {
  const { dispatch, server } = client;
  const broken = { id: 5, title: 'Двор', description: null, avatar: {}, role: 'king', pinned: 1 };
  // Of the three entries only the first has an id, and the other two are left out without spoiling
  // the list.
  server.faults.answerNext('getMyChannels', { channels: [broken, null, { title: 'Х' }] });
  await dispatch(loadMyChannels());
  // These are the fields that came in a wrong form or didn't come. They fall back to empty values,
  // and 'king' is no known role, so it becomes null. The unknown field `pinned` passes through as
  // it came.
  const sound = { description: '', avatar: '', stickyPostId: null, role: null };
  expect(channels().channels).toEqual([{ ...broken, ...sound, commentsAllowed: true }]);
});

test('channels of the user stay when they cannot be had, and nobody waits for them any longer', async () => {
  const { dispatch, server } = client;
  await dispatch(loadMyChannels());
  const held = channels().channels;
  expect(held).not.toEqual([]);
  server.faults.refuseNext('getMyChannels', ['INTERNAL']);
  await dispatch(loadMyChannels());
  // `toBe` asks for the same array, so a refusal may not even replace the list with an equal one.
  expect(channels().channels).toBe(held);
  // An answer without a list is still an answer: it is read as no channels and empties the list,
  // unlike the refusal above.
  server.faults.answerNext('getMyChannels', {});
  await dispatch(loadMyChannels());
  expect(channels().channels).toEqual([]);
});

test('what somebody else did to a role or the channel is known after a reload', async () => {
  const { dispatch, server, loseAnswer } = client;
  const id = await create('Сад');
  await dispatch(setChannelRole(id, 8, 'staff'));
  await dispatch(transferChannelOwnership(id, 8));
  expect(channels().infoById[id]?.role).toBe('admin');
  // A second connection, signed in as user 8, who owns the channel by now. What it changes is made
  // outside the first client, whose store still shows the role 'admin'.
  const other = new TestClient(server, server.tokenFor(8));
  await other.next('start');

  await other.ask('setChannelRole', { channelId: id, userId: 1, role: null });
  dispatch(connectionActions.setStatus('connected'));
  // An answer with the info is lost on the way, and the reload has to bring the new role all the
  // same.
  loseAnswer('getChannelInfo');
  dispatch(reloadChannel(id));
  // Losing the role takes the channel off the user's own list, but its info stays, with a null
  // role, since it can still be read. Only the deletion below removes the info too.
  await vi.waitFor(() =>
    expect([own(id), channels().infoById[id]]).toMatchObject([undefined, { role: null }]),
  );
  await other.ask('deleteChannel', { channelId: id });
  dispatch(reloadChannel(id));
  await vi.waitFor(() => expect(channels().infoById[id]).toBeUndefined());
  other.close();
});

test.each([{}, { errors: ['E_1042'] }, { errors: ['FORBIDDEN'] }])(
  'a channel that is refused with %j is gone when no list holds it',
  async (refusal) => {
    const { dispatch, server } = client;
    const id = await create('Яма');
    // Answers the next request for the info with the refusal, then tells whether the channel is
    // still in each of its three places: the own list, the info and the chat list.
    const ask = async () => {
      server.faults.answerNext('getChannelInfo', { status: false, ...refusal });
      await dispatch(loadChannelInfo(id));
      return [own(id), channels().infoById[id], isListed(id)].map(Boolean);
    };
    await dispatch(loadChannelInfo(id));
    // The channel still exists on the server and is the user's own, so the refusal by itself must
    // remove nothing.
    expect(await ask()).toEqual([true, true, true]);
    // Another connection of the same user deletes the channel, so the client's store doesn't learn
    // of it. The same refusal now meets a channel that no list on the server holds, and all three
    // places are cleared.
    const owner = new TestClient(server, server.tokenFor(1));
    await owner.next('start');
    await owner.ask('deleteChannel', { channelId: id });
    expect(await ask()).toEqual([false, false, false]);
    owner.close();
  },
);

test('a change is known to be made although its answer got lost', async () => {
  const { dispatch, loseAnswer } = client;
  const id = await create('Сарай');
  const asked = async (type: string, ask: Change) => {
    // With `once` a single answer is lost, after the server was asked. The change must still be
    // reported as made, and not as a failure.
    loseAnswer(type, { once: true });
    expect([type, await dispatch(ask)]).toMatchObject([type, MADE]);
  };
  await asked('setChannelRole', setChannelRole(id, 8, 'admin'));
  expect(channels().rolesByChannel[id]).toContainEqual({ userId: 8, role: 'admin' });
  await asked('editChannel', editChannel(id, { title: 'Амбар' }));
  await asked('setChannelHandle', setChannelHandle(id, 'ambar'));
  // The order matters from here: user 8 is on the staff already and takes over the channel, and
  // only then can user 1 leave it.
  await asked('transferChannelOwnership', transferChannelOwnership(id, 8));
  // Leaving is sent as a change of one's own role, so the answer to lose is that of
  // `setChannelRole`.
  await asked('setChannelRole', leaveChannelStaff(id, 1));
  await asked('unsubscribeChannel', subscribeChannel(id, false));
  await asked('subscribeChannel', subscribeChannel(id, true));
  expect([channels().infoById[id].isSubscribed, isListed(id)]).toEqual([true, true]);
  // The first channel belongs to user 8 now, so the deletion needs a new one that user 1 owns.
  const another = await create('Погреб');
  await asked('deleteChannel', deleteChannel(another));
  expect(isListed(another)).toBe(false);
});

test('a failure that comes after a logout says nothing to the next user', async () => {
  const { dispatch, state } = client;
  await dispatch(loadChannelInfo(TRAILS));
  // Both requests are under way before the logout, and the subscription is already shown as ended.
  // `before` is taken with that change in it, so even taking it back after the logout would be
  // noticed.
  const asked = [dispatch(loadMyChannels()), dispatch(subscribeChannel(TRAILS, false))];
  const before = state();
  endSession();
  Messenger.logout();
  await Promise.all(asked);
  expect(state()).toEqual(before);
});
