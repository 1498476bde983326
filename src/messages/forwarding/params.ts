import type { ChatKey } from '@/store/chatKey';
import type { RootState } from '@/store/types';

import { selectLoadedChat } from '../selectors';

const idOf = (text: string | undefined) => {
  const id = Number(text);
  return Number.isInteger(id) && id > 0 ? id : null;
};

/** What is to be forwarded, from the parameters of the route: messages of a chat, or a post. */
export const toForward = ({ ids = '', from = '', postId }: Record<string, string | undefined>) => ({
  messageIds: ids
    .split(',')
    .map(idOf)
    .filter((id) => id !== null),
  from: from as ChatKey,
  postId: idOf(postId),
});

/** Those of the messages that are loaded, in the chat's order. */
export const loadedOf = (state: RootState, from: ChatKey, messageIds: readonly number[]) => {
  const { ids } = selectLoadedChat(from)(state);
  const wanted = new Set(messageIds);
  return ids.filter((id) => wanted.has(id));
};
