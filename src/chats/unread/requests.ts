import { request } from '@/lib/request';
import { load } from '@/store/load';
import { needed } from '@/store/needed';
import type { AppThunk } from '@/store/types';

import { unreadActions, unreadReducer } from './slice';
import { asUnreadSnapshot, type UnreadSnapshot } from './snapshot';

/** How often the user has read something. A server that is asked before may not have known it yet. */
let readings = 0;
/** How many of them came before the last question. */
let readingsAsked = 0;
/** How many snapshots the server has sent by itself. */
let snapshots = 0;

export const noteReading = () => {
  readings += 1;
};

/** In doubt it asks again, which a busy server mustn't hear all the time. */
export const loadUnread = needed(() => async (dispatch, getState) => {
  const asked = { readings, snapshots, channels: getState().unread.channels };
  readingsAsked = readings;
  let isCertain = false;
  const reply = await dispatch(
    load(request('getUnread'), ({ ok, raw }) => {
      const snapshot = ok ? asUnreadSnapshot(raw) : undefined;
      const { unread } = getState();
      // Without a total it is no count.
      if (snapshot?.total === undefined) return [];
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
  return isCertain || (!!reply?.refused && reply.decided);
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
