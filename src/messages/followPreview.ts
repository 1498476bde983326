import { chatsActions } from '@/chats/slice';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { answersUnderWay } from '@/store/load';
import type { AppThunk, RootState } from '@/store/types';

import { previewFromTail } from './previewFromTail';
import { loadHistory } from './requests';

type MessageRef = ChatRef & { messageId: number };

/** Nothing when the list shows another message. */
const listedPreview = ({ chats }: RootState, { chatId, chatType, messageId }: MessageRef) => {
  const preview = chats.previews.get(chatKey(chatId, chatType));
  return preview?.id === messageId ? preview : undefined;
};

const replacePreview =
  (deleted: MessageRef): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { chatId, chatType } = deleted;
    const key = chatKey(chatId, chatType);
    const held = () => getState().messages.byChat.get(key);
    if (!listedPreview(getState(), deleted)) return;
    if (!held()?.loaded) await dispatch(loadHistory(chatId, chatType));
    // A new message may have taken its place meanwhile.
    if (!listedPreview(getState(), deleted)) return;
    dispatch(chatsActions.setPreview({ chatKey: key, preview: previewFromTail(held()) }));
  };

/** The chat list shows a chat's last message, so it needs another when that one is deleted. */
export const followDeletion =
  (deleted: MessageRef): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const earlierAnswers = answersUnderWay();
    await dispatch(replacePreview(deleted));
    // They may bring it back.
    await earlierAnswers;
    await dispatch(replacePreview(deleted));
  };
