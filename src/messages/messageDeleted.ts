import { unreadActions } from '@/chats/unread/slice';
import { dismissDeletedMessageNotification } from '@/notifications/cleanup';
import { chatKey } from '@/store/chatKey';
import type { AppThunk } from '@/store/types';

import { followDeletion, type MessageRef } from './followPreview';
import { messagesActions } from './slice';

/** Takes a message away that is gone for everybody, or that the server hides from this user. */
export const messageDeleted =
  (deleted: MessageRef): AppThunk =>
  (dispatch) => {
    const { chatId, chatType, messageId } = deleted;
    dispatch(messagesActions.deleted({ chatKey: chatKey(chatId, chatType), messageId }));
    dispatch(unreadActions.removeMessages([messageId]));
    void dispatch(followDeletion(deleted));
    void dismissDeletedMessageNotification(messageId);
  };
