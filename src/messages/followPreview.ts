import { chatsActions } from '@/chats/slice';
import type { ChatPreview } from '@/chats/types';
import { loadUnknownUsers } from '@/people/requests';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { selectIsConnected } from '@/store/connectionSlice';
import { answersUnderWay, load } from '@/store/load';
import { needed } from '@/store/needed';
import type { AppThunk } from '@/store/types';
import { isBehind } from '@/sync/catchUp/cursors';

import { previewOf } from './previewFacts';
import { isThere } from './readers';
import { loadHistory, requestHistory } from './requests';
import { isPersisted } from './rights';
import type { Message } from './types';

const isShown = (message: Message) => isPersisted(message) && isThere(message);

/** The newest of the messages, as the list shows it; null when there is nothing to show. */
const newestOf = (messages: readonly Message[] = []): ChatPreview | null => {
  const shown = messages.filter(isShown);
  const [newest] = shown.sort((a, b) => (b.date || 0) - (a.date || 0) || b.id - a.id);
  return newest ? previewOf(newest) : null;
};

export type MessageRef = ChatRef & { messageId: number };

const replacePreview = needed((deleted: MessageRef) => async (dispatch, getState) => {
  const { chatId, chatType } = deleted;
  const key = chatKey(chatId, chatType);
  const held = () => getState().messages.byChat.get(key);
  // A new message may take its place meanwhile.
  const isListed = () => getState().chats.previews.get(key)?.id === deleted.messageId;
  const replaceBy = (messages?: readonly Message[]) =>
    isListed() ? [chatsActions.setPreview({ chatKey: key, preview: newestOf(messages) })] : [];

  if (!isListed()) return true;
  if (!held()?.loaded) {
    if (!(await dispatch(loadHistory(chatId, chatType)))) return false;
  } else if (isBehind(key) && selectIsConnected(getState())) {
    // What the chat holds may end before what it has missed, or be gone by now.
    const answer = await dispatch(
      load(requestHistory(chatId, chatType), ({ page, decided }) =>
        decided ? replaceBy(page?.messages) : [],
      ),
    );
    void dispatch(loadUnknownUsers([getState().chats.previews.get(key)?.from]));
    return !!answer?.decided;
  }
  for (const action of replaceBy(held()?.entities.values())) dispatch(action);
  return true;
});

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
