/** The calls that go on in chats, whether this device takes part or not. */
import { asListOf, asFilledText, asId, asOneOf, asRecord } from '@/lib/readers';
import { request } from '@/lib/request';
import { loadUnknownUsers } from '@/people/requests';
import { type ChatRef, chatFields } from '@/store/chatKey';
import { load } from '@/store/load';
import { needed } from '@/store/needed';
import type { AppThunk } from '@/store/types';

import { callsActions } from '../slice';
import type { ActiveChatCall, CallMedia } from '../types';

/** Reads the server's record of a running call, whose participants may hold anything. */
export const toActiveChatCall = ({
  callId,
  media,
  participants,
  createdAt,
}: Omit<ActiveChatCall, 'participants'> & { participants?: unknown }): ActiveChatCall => ({
  callId,
  media,
  participants: [...new Set(asListOf(asId)(participants))],
  createdAt,
});

const asKnown = asRecord({
  ...chatFields,
  callId: asFilledText,
  media: asOneOf<CallMedia>('audio', 'video'),
});

/** The same record together with the chat, as the server sends it. */
export const asChatCall = (value: unknown): (ChatRef & { call: ActiveChatCall }) | undefined => {
  const known = asKnown(value);
  if (!known) return undefined;
  const { participants, createdAt } = value as Partial<Record<string, unknown>>;
  const { chatId, chatType, ...call } = known;
  return { chatId, chatType, call: toActiveChatCall({ ...call, participants, createdAt }) };
};

const NEWEST = 100;

/** For the marks in the chat list. */
export const loadNewestActiveCalls = (): AppThunk => (dispatch, getState) => {
  const newest = getState().chats.items.toArray(NEWEST);
  void dispatch(loadActiveCalls(newest.map(({ id, type }) => ({ chatId: id, chatType: type }))));
};

export const loadActiveCalls = needed((chats: ChatRef[]) => async (dispatch) => {
  if (!chats.length) return true;
  const answer = request('getActiveCalls', { chats });
  const listed = answer.then(({ ok, errors, fields }) =>
    ok && !errors.length ? (asListOf(asChatCall)(fields.calls) ?? []) : null,
  );
  const loaded = await dispatch(
    load(listed, (calls) => (calls ? [callsActions.chatCallsSynced({ asked: chats, calls })] : [])),
  );
  // The call can be joined before its people have names.
  void dispatch(loadUnknownUsers((loaded ?? []).flatMap(({ call }) => call.participants)));
  return (await answer).decided;
});
