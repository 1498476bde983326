/** The calls that go on in chats, whether this device takes part or not. */
import { asListOf } from '@/lib/readers';
import { request } from '@/lib/request';
import { loadUnknownUsers } from '@/people/requests';
import type { ChatRef } from '@/store/chatKey';
import type { AppThunk } from '@/store/types';

import { asChatCall } from './activeChatCall';
import { callsActions } from './slice';

/**
 * The promise settles only after the names have been asked for too, while the calls are in the
 * store before that.
 */
export const loadActiveCalls =
  (chats: ChatRef[]): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!chats.length) return;
    const { ok, errors, fields } = await request('getActiveCalls', { chats });
    // Any error leaves the store as it was.
    if (!ok || errors.length) return;
    const calls = asListOf(asChatCall)(fields.calls) ?? [];
    // The calls alone would not tell which chats were asked about and have none.
    dispatch(callsActions.chatCallsSynced({ asked: chats, calls }));

    await dispatch(loadUnknownUsers(calls.flatMap(({ call }) => call.participants)));
  };
