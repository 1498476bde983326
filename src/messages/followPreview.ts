import { chatsActions } from '@/chats/slice';
import type { ChatPreview } from '@/chats/types';
import { chatKey, type ChatRef, type ChatType } from '@/store/chatKey';
import { answersUnderWay } from '@/store/load';
import { needed } from '@/store/needed';
import type { AppThunk, RootState } from '@/store/types';

import type { ChatMessages } from './chatMessages';
import { previewOf } from './previewFacts';
import { loadHistory } from './requests';
import { isPersisted } from './rights';
import type { Message } from './types';

const isShown = (message: Message) => isPersisted(message) && !message.deletedAt;

/** The preview that a chat's loaded messages give it; null when there is nothing to show. */
const previewFromTail = (chat: ChatMessages | undefined): ChatPreview | null => {
  const shown = chat?.entities.values().filter(isShown) ?? [];
  const [newest] = shown.sort((a, b) => (b.date || 0) - (a.date || 0) || b.id - a.id);
  return newest ? previewOf(newest) : null;
};

export type MessageRef = ChatRef & { messageId: number };

/** Nothing when the list shows another message. */
const listedPreview = ({ chats }: RootState, { chatId, chatType, messageId }: MessageRef) => {
  const preview = chats.previews.get(chatKey(chatId, chatType));
  return preview?.id === messageId ? preview : undefined;
};

const loadTail = needed((chatId: number, chatType: ChatType) => loadHistory(chatId, chatType));

const replacePreview =
  (deleted: MessageRef): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { chatId, chatType } = deleted;
    const key = chatKey(chatId, chatType);
    const held = () => getState().messages.byChat.get(key);
    if (!listedPreview(getState(), deleted)) return;
    if (!held()?.loaded) await dispatch(loadTail(chatId, chatType));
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
