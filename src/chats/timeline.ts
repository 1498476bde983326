import { request } from '@/lib/request';
import { subscribeOnline } from '@/people/online';
import { usersActions } from '@/people/slice';
import { notePhoneGateVerdict } from '@/session/phoneGate';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

import { reconcileDeletedChats } from './deletion/requests';
import { readTimeline } from './readTimeline';
import { chatsActions } from './slice';
import { TIMELINE_ACK_PAGE } from './staleKeys';
import type { TimelineItem } from './types';
import { subscribeTypingForChats } from './typing/subscriptions';
import { unreadActions } from './unread/slice';
import { asUnreadSnapshot } from './unread/snapshot';

const FULL_REFILL_INTERVAL_MS = 15 * 60 * 1000;

/** When the server last listed the chats and prefetched what belongs to them. */
let lastFullLoadAt: number | null = null;

export const clearTimelineLoadMark = () => {
  lastFullLoadAt = null;
};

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

export const subscribeTimelineItems =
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

/** Takes the chats that the server listed, in a reply or on its own account. */
export const applyTimeline =
  (reply: Readonly<Record<string, unknown>>, full = false): AppThunk =>
  (dispatch) => {
    const timeline = readTimeline(reply);
    dispatch(usersActions.upsertMany(withoutMessages(timeline.users)));
    dispatch(chatsActions.addTimeline({ ...timeline, full }));
    dispatch(unreadActions.timelineChannels(timeline.channels));
    dispatch(subscribeTimelineItems(timeline.items));
  };

const loadUnread = (): AppThunk<Promise<void>> => async (dispatch) => {
  const { ok, raw } = await request('getUnread');
  const snapshot = ok ? asUnreadSnapshot(raw) : undefined;
  // Without a total it is no count.
  if (snapshot?.total !== undefined) dispatch(unreadActions.setAll(snapshot));
};

/** Loads the chat list and what is unread in it. `catchUp` says that the list is only brought up to date. */
export const loadTimeline =
  ({ catchUp = false } = {}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const stillSame = sessionMark(getState);
    const loadedItems = getState().chats.items.size;
    const prefetch = shouldPrefetchTimeline({
      catchUp,
      loadedItems,
      lastFullLoadAt,
      now: Date.now(),
    });
    const listed = request('getGroupsAndContacts', {
      withChannels: true,
      withBots: true,
      noGroupUsers: true,
      noGroupMembers: true,
      noPublic: 0,
      noPrefetch: !prefetch,
    });
    const unread = dispatch(loadUnread());
    const reply = await listed;
    if (!stillSame()) return;
    if (!reply.ok && !reply.refused) {
      // The chat list mustn't wait for a server that can't be reached.
      dispatch(chatsActions.markLoaded());
      return;
    }
    const isFull = Array.isArray(reply.fields.items);
    dispatch(notePhoneGateVerdict(reply.raw));
    dispatch(applyTimeline(reply.fields, isFull));
    void dispatch(reconcileDeletedChats());
    if (prefetch && isFull) lastFullLoadAt = Date.now();
    await unread;
  };
