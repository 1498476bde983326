import { isTabPath } from '@/navigation/routes';
import { chatKey, type ChatKey, type ChatRef, type ChatType } from '@/store/chatKey';

interface Situation extends ChatRef {
  currentPath: string;
  focusedKey: ChatKey | null;
  /** A chat can be open beside the tabs, or above them. */
  hasPane: boolean;
}

interface PushOpening {
  /** The screen is there already and won't load anything by itself. */
  catchUp: boolean;
  nav: 'none' | 'replace' | 'navigate';
}

/** A chat's path as the navigator reports it. */
const webPushChatUrl = (chatType: ChatType, chatId: number) =>
  chatType === 'channel' ? `/channel/${chatId}` : `/chat/${chatType}/${chatId}`;

/** Opens a chat without putting a second copy of it, or a pile of chats, on the screen. */
export const decidePushOpen = (situation: Situation): PushOpening => {
  const { currentPath, focusedKey, hasPane, chatId, chatType } = situation;
  const isFocused = focusedKey === chatKey(chatId, chatType);
  if (currentPath === webPushChatUrl(chatType, chatId)) return { catchUp: true, nav: 'none' };
  if (isFocused && hasPane && isTabPath(currentPath)) return { catchUp: true, nav: 'none' };

  const isOnChannel = currentPath.startsWith('/channel/');
  if (!isOnChannel && !currentPath.startsWith('/chat/')) {
    return { catchUp: isFocused, nav: 'navigate' };
  }
  return isOnChannel === (chatType === 'channel')
    ? { catchUp: isFocused, nav: 'replace' }
    : { catchUp: true, nav: 'navigate' };
};
