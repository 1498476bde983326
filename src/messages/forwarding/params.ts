import { asIdText, asListOf, orNull } from '@/lib/readers';
import type { ChatKey } from '@/store/chatKey';
import type { RootState } from '@/store/types';

import { selectLoadedChat } from '../selectors';

/** What is to be forwarded, from the parameters of the route: messages of a chat, or a post. */
export const toForward = ({ ids = '', from = '', postId }: Record<string, string | undefined>) => ({
  messageIds: asListOf(asIdText)(ids.split(',')) ?? [],
  from: from as ChatKey,
  postId: orNull(asIdText)(postId),
});

/** Those of the messages that are loaded, in the chat's order. */
export const loadedOf = (state: RootState, from: ChatKey, messageIds: readonly number[]) => {
  const { ids } = selectLoadedChat(from)(state);
  const wanted = new Set(messageIds);
  return ids.filter((id) => wanted.has(id));
};
