import { pause } from '@/lib/pause';
import { request } from '@/lib/request';
import { load } from '@/store/load';
import { needed } from '@/store/needed';
import type { AppThunk } from '@/store/types';

import { unreadActions, unreadReducer } from './slice';
import { asUnreadSnapshot, isUnreadSnapshot, type UnreadSnapshot } from './snapshot';

/** How often the user has read something. A server that is asked before may not have known it yet. */
let readings = 0;
/** How many of them came before the last question. */
let readingsAsked = 0;
/** How many snapshots the server has sent by itself. */
let snapshots = 0;
let questions = 0;
/** The number of the latest question with an answer. */
let answered = 0;

/** Longer than events take. */
const SHORTEST_DOUBT_MS = 2000;
const LONGEST_DOUBT_MS = 60_000;
let doubtMs = SHORTEST_DOUBT_MS;

export const noteReading = () => {
  readings += 1;
};

export const loadUnread = needed(() => async (dispatch, getState) => {
  const asked = { readings, snapshots, channels: getState().unread.channels };
  const question = ++questions;
  readingsAsked = readings;
  let isCertain = false;
  const reply = await dispatch(
    load(request('getUnread'), ({ ok, raw }) => {
      const snapshot = ok ? asUnreadSnapshot(raw) : undefined;
      const { unread } = getState();
      if (!isUnreadSnapshot(snapshot) || question < answered) return [];
      answered = question;
      isCertain = unreadReducer(unread, unreadActions.setAll(snapshot)) === unread;
      if (isCertain) return [];
      // Nobody can tell which of two snapshots is newer, nor which posts a mere number counts.
      const hasSnapshot = snapshots !== asked.snapshots;
      const isMiscounted = readings !== asked.readings || unread.channels !== asked.channels;
      isCertain = !hasSnapshot && !isMiscounted;
      if (hasSnapshot) return [];
      return [unreadActions.setAll(isMiscounted ? withoutPosts(snapshot) : snapshot)];
    }),
  );
  if (answered === question) void dispatch(countAgainInDoubt(question, isCertain));
  return answered >= question || !!reply?.ok;
});

/**
 * The answer may have counted a post whose event comes only after it, and a snapshot that comes then may be older.
 * Then it asks once more, of a busy server ever more rarely.
 */
const countAgainInDoubt =
  (question: number, isCertain: boolean): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { channels } = getState().unread;
    const snapshotsBefore = snapshots;
    await pause(doubtMs);
    if (question !== questions) return;
    const isSame = getState().unread.channels === channels && snapshots === snapshotsBefore;
    const isSettled = isCertain && isSame;
    doubtMs = isSettled ? SHORTEST_DOUBT_MS : Math.min(2 * doubtMs, LONGEST_DOUBT_MS);
    if (!isSettled) await dispatch(loadUnread());
  };

const withoutPosts = (snapshot: UnreadSnapshot) => ({ ...snapshot, channelsUnread: undefined });

/** Takes a snapshot that the server has sent by itself. */
export const applySnapshot =
  (snapshot: UnreadSnapshot): AppThunk =>
  (dispatch) => {
    snapshots += 1;
    dispatch(unreadActions.setAll(snapshot));
    if (readings > readingsAsked) void dispatch(loadUnread());
  };
