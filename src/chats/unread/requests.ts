import { keepTrying } from '@/lib/keepTrying';
import { request } from '@/lib/request';
import { load } from '@/store/load';
import type { AppThunk } from '@/store/types';

import { unreadActions, unreadReducer } from './slice';
import { asUnreadSnapshot, type UnreadSnapshot } from './snapshot';

/** How often the user has read something. A server that is asked before may not have known it yet. */
let readings = 0;
/** How many of them came before the last question. */
let readingsAsked = 0;
/** How many snapshots the server has sent by itself. */
let snapshots = 0;
let stopAsking = () => {};

export const noteReading = () => {
  readings += 1;
};

/** Tells whether the answer leaves a doubt. */
const askUnread = (): AppThunk<Promise<boolean>> => async (dispatch, getState) => {
  const asked = { readings, snapshots, channels: getState().unread.channels };
  readingsAsked = readings;
  let isUncertain = false;
  await dispatch(
    load(request('getUnread'), ({ ok, raw }) => {
      const snapshot = ok ? asUnreadSnapshot(raw) : undefined;
      const { unread } = getState();
      // Without a total it is no count.
      if (snapshot?.total === undefined) return [];
      if (unreadReducer(unread, unreadActions.setAll(snapshot)) === unread) return [];
      // Nobody can tell which of two snapshots is newer, nor which posts a mere number counts.
      const hasSnapshot = snapshots !== asked.snapshots;
      const isMiscounted = readings !== asked.readings || unread.channels !== asked.channels;
      isUncertain = hasSnapshot || isMiscounted;
      if (hasSnapshot) return [];
      return [unreadActions.setAll(isMiscounted ? withoutPosts(snapshot) : snapshot)];
    }),
  );
  return isUncertain;
};

/**
 * Tells after the first answer whether the server has counted yet. In doubt it asks again, which a busy server
 * mustn't hear all the time.
 */
export const loadUnread = (): AppThunk<Promise<boolean>> => (dispatch, getState) =>
  new Promise((resolve) => {
    stopAsking();
    stopAsking = keepTrying(async () => {
      const isUncertain = await dispatch(askUnread());
      resolve(getState().unread.live);
      return !isUncertain;
    });
  });

const withoutPosts = (snapshot: UnreadSnapshot) => ({ ...snapshot, channelsUnread: undefined });

/** Takes a snapshot that the server has sent by itself. */
export const applySnapshot =
  (snapshot: UnreadSnapshot): AppThunk =>
  (dispatch) => {
    snapshots += 1;
    dispatch(unreadActions.setAll(snapshot));
    if (readings > readingsAsked) void dispatch(loadUnread());
  };
