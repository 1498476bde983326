import { loadNewestActiveCalls } from '@/calls/control/chatCalls';
import { pause } from '@/lib/pause';
import { request } from '@/lib/request';
import { messageDeleted } from '@/messages/messageDeleted';
import { subscribeOnline } from '@/people/online';
import { usersActions } from '@/people/slice';
import { notePhoneGateVerdict } from '@/session/phoneGate';
import { load } from '@/store/load';
import { needed } from '@/store/needed';
import { atLogout, sessionMark } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

import { reconcileDeletedChats } from './deletion/requests';
import { takeOff } from './hasGone';
import { loadMutedChats, loadPinnedChats } from './member/requests';
import { lastMessagesIn, type Timeline } from './mergeTimeline';
import { readTimeline } from './readers';
import { chatsActions } from './slice';
import { staleKeys, TIMELINE_ACK_PAGE } from './staleKeys';
import type { TimelineItem } from './types';
import { subscribeTypingForChats } from './typing/subscriptions';
import { loadUnread } from './unread/requests';
import { countsStillTrue, unreadActions } from './unread/slice';

const FULL_REFILL_INTERVAL_MS = 15 * 60 * 1000;

/** When the server last listed the chats and prefetched what belongs to them. */
let lastFullLoadAt: number | null = null;

export const clearTimelineLoadMark = () => {
  lastFullLoadAt = null;
};
atLogout('timeline', clearTimelineLoadMark);

/** Whether the server was last told that this device has the list. Further parts of it come as events. */
let isListHeld = false;

/** Catching up spares the server the prefetch of a long list that it did a short while ago. */
export const shouldPrefetchTimeline = ({
  catchUp,
  loadedItems,
  lastFullLoadAt: last,
  now,
}: {
  catchUp: boolean;
  loadedItems: number;
  lastFullLoadAt: number | null;
  now: number;
}) => {
  if (!catchUp || last === null || !(loadedItems > TIMELINE_ACK_PAGE)) return true;
  const elapsed = now - last;
  // A negative time means that the clock was put back, and says nothing.
  return !(elapsed >= 0 && elapsed <= FULL_REFILL_INTERVAL_MS);
};

const subscribeTimelineItems =
  (items: readonly TimelineItem[]): AppThunk =>
  (dispatch, getState) => {
    subscribeOnline(items.filter(({ type }) => type === 'user').map(({ id }) => id));
    subscribeTypingForChats(getState().chats.items.toArray());
  };

/** The last message becomes the chat's preview; another copy here would outlive a deleted chat. */
const withoutMessages = (users: object) =>
  Object.fromEntries(
    Object.entries(users).map(([id, user]) => [id, { ...user, message: undefined }]),
  );

const newsIn = (timeline: Required<Timeline>, counts = timeline.channels) => [
  usersActions.upsertMany(withoutMessages(timeline.users)),
  chatsActions.addTimeline(timeline),
  unreadActions.timelineChannels(counts),
];

/** The last message of a chat may be listed as deleted. Then another one takes its place. */
const followDeletions =
  (timeline: Timeline): AppThunk =>
  (dispatch) => {
    for (const { message, ...chat } of lastMessagesIn(timeline)) {
      if (message?.deletedAt) dispatch(messageDeleted({ ...chat, messageId: message.id }));
    }
  };

/** Takes a part of the chat list that the server sends on its own account. */
export const applyTimeline =
  (body: Readonly<Record<string, unknown>>): AppThunk =>
  (dispatch, getState) => {
    const timeline = readTimeline(body);
    const known = getState().chats.items.size;
    for (const action of newsIn({ ...timeline, full: false, isBrief: isListHeld }))
      dispatch(action);
    dispatch(followDeletions(timeline));
    dispatch(subscribeTimelineItems(timeline.items));
    if (getState().chats.items.size > known) void dispatch(loadMarksAfterAll());
  };

const loadChatMarks = (): AppThunk => (dispatch) => {
  void dispatch(loadMutedChats());
  void dispatch(loadPinnedChats());
};

/** Longer than from one part of a list to the next. */
const PARTS_PAUSE_MS = 300;
let parts = 0;

/** They are asked for by naming every chat. So a long list that comes in many parts asks once, after the last. */
const loadMarksAfterAll = (): AppThunk<Promise<void>> => async (dispatch) => {
  const part = ++parts;
  await pause(PARTS_PAUSE_MS);
  if (part === parts) dispatch(loadChatMarks());
};

/** After a break, one answer is for all who asked before. The latest of them hears it first, and does the work. */
const workedThrough = new WeakSet<object>();

const loadList = needed((catchUp: boolean) => async (dispatch, getState) => {
  const stillSame = sessionMark(getState);
  const asked = getState();
  const loadedItems = asked.chats.items.size;
  const prefetch = shouldPrefetchTimeline({
    catchUp,
    loadedItems,
    lastFullLoadAt,
    now: Date.now(),
  });
  isListHeld = !prefetch;
  const answer = request('getGroupsAndContacts', {
    withChannels: true,
    withBots: true,
    noGroupUsers: true,
    noGroupMembers: true,
    noPublic: 0,
    noPrefetch: !prefetch,
  }).then((reply) => {
    if (reply.ok && workedThrough.has(reply.fields)) return null;
    workedThrough.add(reply.fields);
    const full = prefetch && Array.isArray(reply.fields.items);
    return { ...reply, timeline: { ...readTimeline(reply.fields), full, isBrief: !prefetch } };
  });
  const reply = await dispatch(
    load(answer, (received) => {
      if (!received?.ok) return [];
      const { timeline } = received;
      const { chats, unread } = getState();
      const lost = timeline.full ? staleKeys(chats, timeline, asked.chats.items) : [];
      const counts = countsStillTrue(timeline.channels, asked.unread, unread);
      return [...newsIn(timeline, counts), ...takeOff(...lost)];
    }),
  );
  if (reply === null) return true;
  if (!reply || !stillSame()) return false;
  dispatch(notePhoneGateVerdict(reply.raw));
  // Every user has a list, whatever the server says for the moment.
  if (!reply.ok) return false;
  dispatch(followDeletions(reply.timeline));
  dispatch(subscribeTimelineItems(reply.timeline.items));
  dispatch(loadChatMarks());
  // A new connection asks for the calls of the chats that are known by then.
  if (!loadedItems) dispatch(loadNewestActiveCalls());
  void dispatch(reconcileDeletedChats());
  if (reply.timeline.full) lastFullLoadAt = Date.now();
  return true;
});

/**
 * Loads the chat list and what is unread in it. `catchUp` says that the list is only brought up to date. Tells whether
 * the list has come.
 */
export const loadTimeline =
  ({ catchUp = false } = {}): AppThunk<Promise<boolean>> =>
  async (dispatch) => {
    const [isListed] = await Promise.all([dispatch(loadList(catchUp)), dispatch(loadUnread())]);
    return !!isListed;
  };
