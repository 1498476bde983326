import { asIdText, asListOf, orNull } from '@/lib/readers';
import { handOver, isHandedOver } from '@/navigation/handedOver';
import type { ChatKey } from '@/store/chatKey';
import type { RootState } from '@/store/types';

import { selectLoadedChat } from '../selectors';

type Params = Record<string, string | undefined>;

const nameOf = ({ ids, from, postId }: Params) => `forward ${ids} ${from} ${postId}`;

/** Where the user chooses who gets the messages of a chat, or a post. */
export const forwardRoute = (params: { ids: string; from: ChatKey } | { postId: string }) => {
  handOver(nameOf(params));
  return { pathname: '/(app)/forward', params };
};

/** What is to be forwarded; nothing that only the address says: one tap would send it. */
export const toForward = (params: Params) => {
  const { ids = '', from = '', postId } = isHandedOver(nameOf(params)) ? params : {};
  return {
    messageIds: asListOf(asIdText)(ids.split(',')) ?? [],
    from: from as ChatKey,
    postId: orNull(asIdText)(postId),
  };
};

/** Those of the messages that are loaded, in the chat's order. */
export const loadedOf = (state: RootState, from: ChatKey, messageIds: readonly number[]) => {
  const { ids } = selectLoadedChat(from)(state);
  const wanted = new Set(messageIds);
  return ids.filter((id) => wanted.has(id));
};
