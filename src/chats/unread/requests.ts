import { request } from '@/lib/request';
import { load } from '@/store/load';
import type { AppThunk } from '@/store/types';

import { unreadActions, unreadReducer } from './slice';
import { asUnreadSnapshot, type UnreadSnapshot } from './snapshot';

/** Since the last question, the user has read something, which the server may not have known yet. */
let hasRead = false;
/** Since the last question, the server has sent a snapshot by itself. */
let hasSnapshot = false;

export const noteReading = () => {
  hasRead = true;
};

export const loadUnread = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  hasRead = hasSnapshot = false;
  const { channels } = getState().unread;
  let isUncertain = false;
  await dispatch(
    load(request('getUnread'), ({ ok, raw }) => {
      const snapshot = ok ? asUnreadSnapshot(raw) : undefined;
      const { unread } = getState();
      // Without a total it is no count.
      if (snapshot?.total === undefined) return [];
      if (unreadReducer(unread, unreadActions.setAll(snapshot)) === unread) return [];
      // Nobody can tell which of two snapshots is newer, nor which posts a mere number counts.
      const isMiscounted = hasRead || unread.channels !== channels;
      isUncertain = hasSnapshot || isMiscounted;
      if (hasSnapshot) return [];
      return [unreadActions.setAll(isMiscounted ? withoutPosts(snapshot) : snapshot)];
    }),
  );
  if (isUncertain) await dispatch(loadUnread());
};

const withoutPosts = (snapshot: UnreadSnapshot) => ({ ...snapshot, channelsUnread: undefined });

/** Takes a snapshot that the server has sent by itself. */
export const applySnapshot =
  (snapshot: UnreadSnapshot): AppThunk =>
  (dispatch) => {
    hasSnapshot = true;
    dispatch(unreadActions.setAll(snapshot));
    if (hasRead) void dispatch(loadUnread());
  };
