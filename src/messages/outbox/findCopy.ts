import { keepTrying } from '@/lib/keepTrying';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';
import { catchUpChat } from '@/sync/catchUp/catchUpChat';

import { loadHistory } from '../requests';
import { messagesActions } from '../slice';
import type { OutboxEntry } from './outbox';

/**
 * For a message that the server took without telling its id. Mostly its copy soon comes by itself. When it
 * doesn't, the chat as the server has it counts: the copy is there in other words, or was deleted at once.
 * While `mayMistake`, the copy of an equal message may have been taken for it.
 */
export const findCopy =
  (
    { chatId, chatType, chatKey, tempId, localId: clientId }: OutboxEntry,
    mayMistake: () => boolean,
  ): AppThunk =>
  (dispatch, getState) => {
    const isSameSession = sessionMark(getState);
    const held = () => getState().messages.byChat.get(chatKey);
    const isWaiting = () => !!held()?.entities.get(tempId)?.pending;
    let hasWaited = false;
    keepTrying(async () => {
      if (!isSameSession()) return true;
      if (!isWaiting()) return !mayMistake();
      const bringUpToDate = held()?.loaded ? catchUpChat : loadHistory;
      const isUpToDate = hasWaited && (await dispatch(bringUpToDate(chatId, chatType)));
      hasWaited = true;
      if (!isUpToDate || !isSameSession() || !isWaiting()) return false;
      dispatch(messagesActions.optimisticDropped({ chatKey, clientId }));
      return true;
    });
  };
