// @vitest-environment jsdom
import { randomUUID } from 'node:crypto';

import { Messenger } from '@/lib/messenger';
import { authActions } from '@/session/slice';
import type { ChatKey } from '@/store/chatKey';

import { chatsActions } from './slice';
import {
  applyTimeline,
  clearTimelineLoadMark,
  loadTimeline,
  shouldPrefetchTimeline,
} from './timeline';
import { unreadActions } from './unread/slice';
import { TestClient } from '../../server/testClient';
import { aMoment } from '../../test/aMoment';
import { signedIn } from '../../test/signedIn';

/**
 * Each test gets a new client, signed in as person 1, with a store and a server of its own to
 * steer.
 */
let client: Awaited<ReturnType<typeof signedIn>>;
beforeEach(async () => {
  client = await signedIn(1);
  // The mark of the last full load lives outside the store, so a new client alone would not reset
  // it. Left over, it could make the next test's catch-up load ask for less.
  clearTimelineLoadMark();
});
afterEach(() => client.close());

const MINUTE = 60_000;

// Each row changes one field of the base case, a catch-up with 30 chats ten minutes after the last
// full load. At minute 25 that load is exactly 15 minutes old and still counts; one millisecond
// more is too much. At minute 9 the load lies in the future, so its age can't be relied on. 25
// chats are still too few to ask for less.
test.each([
  ['a load on demand', { catchUp: false }, true],
  ['the first load', { lastFullLoadAt: null }, true],
  ['a short list', { loadedItems: 25 }, true],
  ['a long list that was loaded a while ago', {}, false],
  ['the last moment of that while', { now: 25 * MINUTE }, false],
  ['a long list that was loaded long ago', { now: 25 * MINUTE + 1 }, true],
  ['a clock that was put back', { now: 9 * MINUTE }, true],
])('%s', (_, fields, prefetch) => {
  const catchUp = { catchUp: true, loadedItems: 30, lastFullLoadAt: 10 * MINUTE, now: 20 * MINUTE };
  expect(shouldPrefetchTimeline({ ...catchUp, ...fields })).toBe(prefetch);
});

test('the list comes with its people, with what is unread, and with subscriptions', async () => {
  const { dispatch, sent, server, state } = client;
  const { id } = server.say(2, { chatId: 1, chatType: 'user' }, 'Ты где?');
  await dispatch(loadTimeline());

  const { chats, unread, users } = state();
  expect(chats.items.toArray(1)).toMatchObject([{ id: 2, type: 'user' }]);
  expect(chats.previews.get('user:2')).toMatchObject({ id, text: 'Ты где?' });
  // The last message arrives inside the person's record but belongs to the previews, so the person
  // must not keep a second copy that would go out of date.
  expect(users.entities.get(2)).toMatchObject({ name: 'Максим Дроздов', message: undefined });
  expect(unread.byChat.get('user:2')).toContain(id);
  // The deleted chats are asked for without the load waiting for it, hence the wait here.
  await vi.waitFor(() => expect(sent('getDeletedChats')).toHaveLength(1));
  expect(sent('subscribeOnline')).toEqual([{ data: expect.arrayContaining([2, 3]) }]);
});

test.each([
  ['held', true],
  ['not known yet', false],
])(
  'a last message that is listed as deleted gives way to the one before, which is %s',
  async (_, isHeld) => {
    const { dispatch, server, state } = client;
    const { id, date } = server.say(2, { chatId: 1, chatType: 'user' }, 'Ты где?');
    if (isHeld) await dispatch(loadTimeline());
    // The list names a newer message that is already deleted, one id above the real last one.
    const message = { id: id + 1, date, from: 2, text: 'Ой', deletedAt: date };
    const items = [{ id: 2, type: 'user', order: date }];
    server.faults.answerNext('getGroupsAndContacts', { items, users: { 2: { id: 2, message } } });
    await dispatch(loadTimeline());
    const shown = () => state().chats.previews.get('user:2');
    // The deleted text may not show even for a moment. The message before it may still have to be
    // fetched, so only that one is waited for.
    expect(shown()?.text).not.toBe('Ой');
    await vi.waitFor(() => expect(shown()).toMatchObject({ id, text: 'Ты где?' }));
  },
);

test('a chat without a last message in a further part of the list has none, unless only news were asked for', async () => {
  const { dispatch, server, state } = client;
  const message = { id: 5, date: 5, text: 'Привет' };
  // Group 8 carries a message every time. That is what makes a missing one in group 7 mean that
  // there is none.
  const groups = (one: object) => ({ 7: { id: 7, name: 'Дача', ...one }, 8: { id: 8, message } });
  // Thirty chats are more than one page, so the second round's catch-up counts as having the list
  // and asks only for news.
  const items = Array.from({ length: 30 }, (_, i) => ({ id: i + 1, type: 'group', order: i }));
  const whole = { items, groups: groups({ message }) };
  const part = { items, groups: groups({}) };
  // The first round loads everything, so the part without a message takes group 7's preview away.
  // The second only catches up, and the same part leaves it in place.
  for (const isHeld of [false, true]) {
    server.faults.answerNext('getGroupsAndContacts', whole);
    await dispatch(loadTimeline({ catchUp: isHeld }));
    dispatch(applyTimeline(part));
    expect(state().chats.previews.has('group:7')).toBe(isHeld);
  }
});

test('a group or channel that was left while this device was away goes, with what was unread in it', async () => {
  const { dispatch, server, state } = client;
  const left = [
    { chatId: 101, chatType: 'group' },
    { chatId: 201, chatType: 'channel' },
  ] as const;
  for (const chat of left) server.say(2, chat, 'Всем привет');
  await dispatch(loadTimeline());
  const marks = () => {
    const { chats, unread } = state();
    const isListed = left.map(({ chatId, chatType }) => !!chats.items.get(`${chatType}:${chatId}`));
    // Unread messages of a group are kept as ids by chat, those of a channel as a count, so the
    // two are looked up in different places.
    return [...isListed, unread.byChat.has('group:101'), 'channel:201' in unread.channels];
  };
  expect(marks()).toEqual([true, true, true, true]);

  for (const chat of left) server.world.leave(server.world.findChat(1, chat)!, 1);
  // With the unread reply refused, the marks can't vanish through a newer count; they have to go
  // along with their chats.
  server.faults.refuseNext('getUnread', ['BUSY']);
  await dispatch(loadTimeline());
  expect(marks()).toEqual([false, false, false, false]);
});

test('what comes while the list is loading leaves its chat whole, however far down that stood', async () => {
  const { dispatch, sent, server, state } = client;
  const place = (id: number) => ({ id, type: 'group' as const, order: id });
  const rooms = { 7: { id: 7, name: 'Дача' } };
  dispatch(chatsActions.addTimeline({ items: [place(7), place(8)], rooms }));
  // A full page with orders from 1000 to 1024 sets the floor at 1000, far above groups 7 and 8.
  const items = Array.from({ length: 25 }, (_, i) => place(1000 + i));
  server.faults.answerNext('getGroupsAndContacts', { items });
  server.faults.holdAnswers('getGroupsAndContacts');
  const loading = dispatch(loadTimeline());
  await vi.waitFor(() => expect(sent('getGroupsAndContacts')).toHaveLength(1));
  // This lifts group 7 above the floor while the answer is held back. The list lacks it, and it is
  // spared only because its item is no longer the one that stood there when the list was asked
  // for.
  dispatch(chatsActions.bump({ chatId: 7, chatType: 'group', order: 2000 }));
  dispatch(unreadActions.addMessage({ chatKey: 'group:7', messageId: 1e9 }));
  server.faults.releaseAnswers('getGroupsAndContacts');
  await loading;
  expect(state().chats.items.toArray(1)).toEqual([{ ...place(7), order: 2000 }]);
  expect(state().chats.rooms[7]).toEqual(rooms[7]);
  // The 25 listed chats and both groups: 8 never moved, but it lies below the floor, where the
  // list says nothing.
  expect(state().chats.items.size).toBe(27);
});

test('the list counts only posts of channels where nothing has happened since it was asked for', async () => {
  const { dispatch, sent, server, state } = client;
  // Counts become channels numbered from 1, so `channels(2, 2, 1, 5)` gives channel 4 five unread
  // posts.
  const channels = (...counts: number[]) =>
    Object.fromEntries(counts.map((unread, i) => [i + 1, { id: i + 1, unread }]));
  dispatch(unreadActions.timelineChannels(channels(2, 2, 0, 2)));
  server.faults.answerNext('getGroupsAndContacts', { items: [], channels: channels(2, 2, 1, 5) });
  server.faults.answerNext('getUnread', { total: 0 });
  server.faults.holdAnswers('getGroupsAndContacts');
  const loading = dispatch(loadTimeline());
  await vi.waitFor(() => expect(sent('getUnread')).toHaveLength(1));
  const post = (chatKey: ChatKey) =>
    dispatch(unreadActions.bumpChannel({ chatKey, postId: 50, raisesBadge: true }));
  dispatch(unreadActions.clearChat('channel:1'));
  post('channel:2');
  post('channel:3');
  // Channel 3 is back where it started, so comparing counts would miss that something happened.
  // The 1 from the list must still be ignored.
  dispatch(unreadActions.clearChat('channel:3'));
  server.faults.releaseAnswers('getGroupsAndContacts');
  await loading;
  // Channel 1 was read and stays without a count, channel 2 went from 2 to 3 by its own post, and
  // only the untouched channel 4 takes the list's 5.
  expect(state().unread.channels).toEqual({ 'channel:2': 3, 'channel:4': 5 });
});

test('the marks of muted and pinned chats are those of the whole list', async () => {
  const { dispatch, sent, server, state } = client;
  server.world.people.get(1)!.muted.add('group:101');
  await dispatch(loadTimeline());
  await vi.waitFor(() => expect(state().chatMember.muted).toHaveProperty('group:101'));
  expect(sent('getMutedChats')).toMatchObject([{ chats: { length: state().chats.items.size } }]);
  // The rest of a long list comes in parts.
  for (let id = 1000; id < 1020; id++) {
    // Twenty parts of one chat each arrive in a row, and the marks must not be asked for twenty
    // times.
    dispatch(applyTimeline({ items: [{ id, type: 'group', order: 1 }] }));
  }
  await vi.waitFor(() => expect(sent('getMutedChats').length).toBeGreaterThan(1));
  // Gives a surplus request time to show up before the requests are counted.
  await aMoment();
  // The second request names the whole list again and not just the new chats, since its answer
  // stands for all marks.
  expect(sent('getMutedChats')[1]).toMatchObject({ chats: { length: state().chats.items.size } });
  expect(sent('getMutedChats')).toHaveLength(2);
});

test('a device without stored chats learns with their list which calls go on, and which came last', async () => {
  const { dispatch, server, state } = client;
  // A second person on the same server, whose call the signed-in client learns of by loading the
  // list.
  const maxim = new TestClient(server, server.tokenFor(2));
  const dial = { chatId: 101, chatType: 'group', media: 'audio', clientCallId: randomUUID() };
  const { callId } = await maxim.ask<{ callId: string }>('callStart', dial);
  await dispatch(loadTimeline());
  await vi.waitFor(() => expect(state().calls.activeByChat['group:101']).toMatchObject({ callId }));

  await maxim.ask('callHangup', { callId });
  await dispatch(loadTimeline());
  // The ended call is now the group's last message. It has no text, so the preview has to carry
  // the kind of call.
  expect(state().chats.previews.get('group:101')).toMatchObject({ text: '', call: 'audio' });
  maxim.close();
});

test('catching up asks for less, until the user has left', async () => {
  const { dispatch, sent } = client;
  // Thirty items are enough for a catch-up to ask for less. Being neither groups, channels nor
  // from the cache, they are not taken off when the first list comes without them.
  const items = Array.from({ length: 30 }, (_, i) => ({
    id: 1000 + i,
    type: 'external-resource' as const,
    order: i,
  }));
  dispatch(chatsActions.addTimeline({ items, rooms: {} }));
  await dispatch(loadTimeline({ catchUp: true }));
  await dispatch(loadTimeline({ catchUp: true }));
  clearTimelineLoadMark();
  await dispatch(loadTimeline({ catchUp: true }));
  // The first load has no mark to go by and asks for everything, the second relies on it, and the
  // third has lost it again.
  expect(sent('getGroupsAndContacts')).toMatchObject(
    [false, true, false].map((noPrefetch) => ({ noPrefetch })),
  );
});

test('an answer that came only after some breaks is worked through once for all who asked', async () => {
  const { dispatch, sent, server } = client;
  // Reconnecting soon keeps the two breaks below short.
  Messenger.socket!.io.reconnectionDelay(10);
  server.faults.holdAnswers('getGroupsAndContacts');
  const loads = [dispatch(loadTimeline())];
  // Every new connection asks for the list again while the earlier loads are still waiting, which
  // makes three loads in the end.
  const stop = Messenger.on('connect', () => loads.push(dispatch(loadTimeline())));
  for (const times of [1, 2, 3]) {
    await vi.waitFor(() => expect(sent('getGroupsAndContacts')).toHaveLength(times));
    // The connection is cut after the first and second request, so only the third can be answered.
    if (times < 3) server.faults.cut();
  }
  server.faults.releaseAnswers('getGroupsAndContacts');
  // The one answer settles all three loads, and the follow-up requests below still go out once
  // each.
  expect(await Promise.all(loads)).toEqual([true, true, true]);
  // The listener sits on the shared messenger and would go on loading lists in later tests.
  stop();
  await aMoment();
  for (const type of ['getMutedChats', 'getPinnedChats', 'getDeletedChats'])
    expect(sent(type)).toHaveLength(1);
});

test('a refused or broken list takes nothing away', async () => {
  const { dispatch, server, state } = client;
  await dispatch(loadTimeline());
  const { items, previews } = state().chats;
  const { byChat } = state().unread;
  // A refusal, a reply that is no record, and a record whose fields have the wrong types.
  for (const reply of [{ status: false, errors: ['BUSY'] }, [5], { items: 'x', users: [null] }]) {
    server.faults.answerNext('getGroupsAndContacts', reply);
    server.faults.answerNext('getUnread', { status: false });
    await dispatch(loadTimeline());
  }
  // The same objects, not equal ones: a bad reply must not even rebuild what is held.
  expect(state().chats.items).toBe(items);
  expect(state().chats.previews).toBe(previews);
  expect(state().unread.byChat).toBe(byChat);

  // A reply that is partly broken is used as far as it can be read: of the three ids only 8 is a
  // number, and 'x' names no user.
  server.faults.answerNext('getUnread', { total: 2, items: { 2: ['7', null, 8], x: [9] } });
  await dispatch(loadTimeline());
  expect(state().unread.byChat.entries()).toEqual([['user:2', [8]]]);

  // This refusal is told apart from the others: it moves the session on to the phone step.
  server.faults.refuseNext('getGroupsAndContacts', ['PHONE_NUMBER_NOT_VERIFIED']);
  await dispatch(loadTimeline());
  expect(state().auth.phase).toBe('phoneRequired');
});

test('a lost list is no empty one, and the unread messages come all the same', async () => {
  const { dispatch, loseAnswer, state } = client;
  loseAnswer('getGroupsAndContacts');
  await dispatch(loadTimeline());
  // `loaded` stays false, so the missing list isn't taken for a user without chats.
  expect(state().chats).toMatchObject({ loaded: false, items: { size: 0 } });
  await vi.waitFor(() => expect(state().unread.live).toBe(true));
});

test('answers that come after a logout are for nobody', async () => {
  const { dispatch, sent, server, state } = client;
  // Both requests are held, since either answer could write into the store after the logout.
  server.faults.holdAnswers('getGroupsAndContacts');
  server.faults.holdAnswers('getUnread');
  const loading = dispatch(loadTimeline());
  await vi.waitFor(() => expect(sent('getUnread')).toHaveLength(1));
  dispatch(authActions.loggedOut());
  const before = state();
  server.faults.releaseAnswers('getGroupsAndContacts');
  server.faults.releaseAnswers('getUnread');
  await loading;
  // The root state is the same object, so neither late answer changed any part of the store.
  expect(state()).toBe(before);
});
