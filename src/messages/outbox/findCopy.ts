import { keepTrying } from '@/lib/keepTrying';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';
import { catchUpChat } from '@/sync/catchUp/catchUpChat';

import { loadHistory } from '../requests';
import { messagesActions } from '../slice';
import type { OutboxEntry } from './outbox';

/**
 * For a message that the server took without telling its id. Mostly its copy soon comes by itself. When it
 * doesn't, the chat as the server has it tells what became of the message.
 */
export const findCopy =
  ({ chatId, chatType, chatKey, tempId, localId: clientId }: OutboxEntry): AppThunk =>
  (dispatch, getState) => {
    const isSameSession = sessionMark(getState);
    const held = () => getState().messages.byChat.get(chatKey);
    const waiting = () => {
      const own = isSameSession() ? held()?.entities.get(tempId) : undefined;
      return own?.pending ? own : undefined;
    };
    const settle = () => {
      const own = waiting();
      if (!own) return;
      // The server may have changed the words by which copies are recognised.
      const isCopied = held()!
        .entities.values()
        .some((copy) => copy.id > (own.follows ?? 0) && copy.from === own.from && !copy.clientId);
      if (isCopied) dispatch(messagesActions.optimisticDropped({ chatKey, clientId }));
      else dispatch(messagesActions.markFailed({ chatKey, tempId }));
    };

    let hasWaited = false;
    keepTrying(async () => {
      if (!waiting()) return true;
      const bringUpToDate = held()?.loaded ? catchUpChat : loadHistory;
      const isUpToDate = hasWaited && (await dispatch(bringUpToDate(chatId, chatType)));
      hasWaited = true;
      if (isUpToDate) settle();
      return isUpToDate;
    });
  };
