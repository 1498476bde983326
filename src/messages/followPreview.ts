/** The chat list shows a chat's last message, so it has to follow when that one changes. */
import { chatsActions } from '@/chats/slice';
import { chatKey, type ChatRef } from '@/store/chatKey';
import type { AppThunk, RootState } from '@/store/types';

import { previewMediaCounts } from './previewFacts';
import { previewFromTail } from './previewFromTail';
import { loadHistory } from './requests';
import type { Attachment } from './types';

type MessageRef = ChatRef & { messageId: number };

/** Nothing when the list shows another message. */
const listedPreview = ({ chats }: RootState, { chatId, chatType, messageId }: MessageRef) => {
  const preview = chats.previews.get(chatKey(chatId, chatType));
  return preview?.id === messageId ? preview : undefined;
};

/** `attachments` are left out when the edit didn't touch them. */
export const followEdit =
  (edited: MessageRef & { text: string; attachments?: Attachment[] }): AppThunk =>
  (dispatch, getState) => {
    const held = listedPreview(getState(), edited);
    if (!held) return;
    const { media: heldMedia, ...rest } = held;
    const { text, attachments } = edited;
    const media = attachments ? previewMediaCounts({ media: attachments }) : heldMedia;
    const preview = { ...rest, text, ...(media && { media }) };
    dispatch(
      chatsActions.setPreview({ chatKey: chatKey(edited.chatId, edited.chatType), preview }),
    );
  };

export const followDeletion =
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
