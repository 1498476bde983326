/*
 * Joins the reducers of all slices into one and adds two actions that concern the whole state: one
 * that empties it and one that carries several others. It also tells which actions are facts, and
 * which of them a later action makes outdated. The loading code beside it uses both answers to
 * decide what to apply again after a late answer.
 */
import { combineReducers, createAction, type UnknownAction } from '@reduxjs/toolkit';

import { unfurlReducer } from '@/bubble/linkPreview/slice';
import { callsReducer, isCallFact } from '@/calls/slice';
import { channelsReducer, isChannelFact } from '@/channels/slice';
import { chatMemberReducer, isMemberFact } from '@/chats/member/slice';
import { isChatFact, chatsReducer } from '@/chats/slice';
import { typingReducer } from '@/chats/typing/slice';
import { isUnreadFact, unreadActions, unreadReducer } from '@/chats/unread/slice';
import { writingReducer } from '@/conversation/writing/slice';
import { uploadsReducer } from '@/media/uploads/slice';
import { draftsReducer } from '@/messages/drafts/slice';
import { isScheduledFact, scheduledReducer } from '@/messages/scheduled/slice';
import { isMessageFact, messagesReducer } from '@/messages/slice';
import { inAppNotifyReducer } from '@/notifications/banner/slice';
import { pushReducer } from '@/notifications/registration/slice';
import { isUserFact, usersReducer } from '@/people/slice';
import { authReducer, isAccountFact } from '@/session/slice';
import { supportReducer } from '@/shell/support/slice';
import { storiesReducer } from '@/stories/row/slice';
import { audioPlaybackReducer } from '@/voice/playback/slice';

import { connectionActions, connectionReducer } from './connectionSlice';
import { presenceReducer } from './presenceSlice';

/**
 * The keys are the names under which the state is read elsewhere, such as `getState().auth` for
 * the session mark. `rootReducer` relies on `auth`, too, when it resets the rest.
 */
const slices = combineReducers({
  auth: authReducer,
  connection: connectionReducer,
  support: supportReducer,
  chats: chatsReducer,
  messages: messagesReducer,
  users: usersReducer,
  unread: unreadReducer,
  drafts: draftsReducer,
  typing: typingReducer,
  presence: presenceReducer,
  chatMember: chatMemberReducer,
  push: pushReducer,
  unfurl: unfurlReducer,
  channels: channelsReducer,
  uploads: uploadsReducer,
  audioPlayback: audioPlaybackReducer,
  inAppNotify: inAppNotifyReducer,
  calls: callsReducer,
  scheduled: scheduledReducer,
  writing: writingReducer,
  stories: storiesReducer,
});

/** What holds over an answer that was asked for before it. */
export const isFact = (action: UnknownAction) =>
  isChatFact(action) ||
  isMessageFact(action) ||
  isUnreadFact(action) ||
  isMemberFact(action) ||
  isChannelFact(action) ||
  isScheduledFact(action) ||
  isCallFact(action) ||
  isUserFact(action) ||
  isAccountFact(action);

/** Which facts have nothing to say any more, since the action tells afresh what they had changed. */
export const outdatedBy = (action: UnknownAction) => {
  // Answers come over the new connection, and it knows all that happened before.
  if (connectionActions.setStatus.match(action) && action.payload === 'connected') return isFact;
  // A full unread count replaces only unread facts, so a deleted message or a muted chat still
  // holds. Undefined means that nothing is outdated, and the caller keeps its list as it is.
  return unreadActions.setAll.match(action) ? isUnreadFact : undefined;
};

/** Empties every slice but `auth`, which logout resets by an action of its own. */
export const resetData = createAction('app/resetData');

/** Several actions in one step. */
export const together = createAction<UnknownAction[]>('app/together');

type State = ReturnType<typeof slices>;

export const rootReducer = (state: Parameters<typeof slices>[0], action: UnknownAction): State => {
  // Runs the actions in order, each on the state the one before left, so subscribers see only the
  // end result. They go straight to `slices`: a `resetData` or another `together` inside the list
  // would not be treated specially.
  if (together.match(action)) return action.payload.reduce(slices, state as State);
  // With only `auth` handed over, every other slice receives undefined and returns its initial
  // state. At the very start the state itself is undefined, and then there is no `auth` to keep.
  return slices(state && resetData.match(action) ? { auth: state.auth } : state, action);
};
