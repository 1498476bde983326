import { chatKey, type ChatType } from '@/store/chatKey';
import { createAppSelector } from '@/store/createAppSelector';
import type { RootState } from '@/store/types';

import { DEFAULT_CALL_VIEW } from './slice';
import type { CallPeer, CallView, OwnMedia } from './types';

const UNTOUCHED_VIEW: CallView = { callId: '', ...DEFAULT_CALL_VIEW };

/** How the user has arranged the current call. */
export const selectCallView = ({ calls: { current, view } }: RootState) =>
  view && view.callId === current?.callId ? view : UNTOUCHED_VIEW;

const SILENT: OwnMedia = { micOn: false, camOn: false };

/** Whether the user wants to be heard and seen in the current call. */
export const selectOwnMedia = ({ calls: { current } }: RootState) => current?.ownMedia ?? SILENT;

export const selectCallOnScreen = ({ calls: { current } }: RootState) =>
  current !== null && current.phase !== 'ended';

/** The user talks or waits for an answer; a call that only rings here doesn't count. */
export const selectIsInCall = ({ calls: { current } }: RootState) =>
  current?.phase === 'outgoing' || current?.phase === 'active';

/** The call that goes on in a chat while the user isn't in it. */
export const selectActiveCallBar = (chatId: number, chatType: ChatType) =>
  createAppSelector(
    [
      ({ calls }) => calls.activeByChat[chatKey(chatId, chatType)],
      ({ calls: { current } }) =>
        current?.chatId === chatId && current.chatType === chatType && current.phase !== 'ended',
      ({ users }) => users.entities,
    ],
    (call, isIn, users) => {
      if (!call || isIn) return null;
      const people = call.participants.map((userId): CallPeer => {
        const user = users.get(userId);
        return { userId, name: user?.name ?? null, avatar: user?.avatar ?? null };
      });
      return { callId: call.callId, media: call.media, people };
    },
  );
