import { asId } from '@/lib/readers';
import { bufferUserHydration } from '@/people/batching';
import { chatFields, chatKey, type ChatType } from '@/store/chatKey';
import { type EventHandlers, on } from '@/store/onEvent';

import { typingActions } from './slice';

/** In a one-to-one chat the event may name either side; the chat goes by the other person. */
const typingChatKey = (chatId: number, chatType: ChatType, userId: number) =>
  chatKey(chatType === 'user' ? userId : chatId, chatType);

export const typingEvents: EventHandlers = {
  typing: on({ ...chatFields, userId: asId }, ({ chatId, chatType, userId }, store) => {
    const { dispatch, getState } = store;
    if (userId === getState().auth.userId) return;
    dispatch(typingActions.setTyping({ chatKey: typingChatKey(chatId, chatType, userId), userId }));
    if (chatType === 'group') void bufferUserHydration(store, userId);
  }),
};
