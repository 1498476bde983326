import type { ChatKey } from '@/store/chatKey';
import type { AppStore } from '@/store/types';

import { loadUnread } from './requests';

/**
 * A message in a muted chat doesn't raise the badge. When the chat turns out to be no longer muted, only the server
 * knows whether it took the message for a muted one. Follows the store for the life of the app.
 */
export const attachUnmuted = (store: AppStore) => {
  let { muted } = store.getState().chatMember;
  store.subscribe(() => {
    const { chatMember, unread } = store.getState();
    if (chatMember.muted === muted) return;
    const before = Object.keys(muted) as ChatKey[];
    muted = chatMember.muted;
    const unmuted = before.filter((key) => !muted[key]);
    const isUnread = (key: ChatKey) => unread.byChat.get(key)?.length || unread.channels[key];
    if (unmuted.some(isUnread)) void store.dispatch(loadUnread());
  });
};
