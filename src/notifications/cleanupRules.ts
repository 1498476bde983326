/** Which notifications belong to which chat, and which of them go. */
import { selectChatFace } from '@/chats/chatFace';
import { decodeEntities } from '@/messages/decodeEntities';
import type { NotificationData, PresentedNotification } from '@/platform/push/notifications.types';
import { type ChatKey, parseChatKey } from '@/store/chatKey';
import type { RootState } from '@/store/types';

/** Marks the pushes of another app of the same house, which is none of ours to open or to remove. */
export const FOREIGN_PUSH = 'orbisfeed';

const isStoryOrForeign = ({ zlType, storyPostId }: NotificationData) =>
  zlType === FOREIGN_PUSH || storyPostId != null;

/** Notifications that the push service showed by itself come without data and are told by their title. */
export const notificationBelongsToChat = (
  { sticky, data, title: shown }: PresentedNotification,
  key: ChatKey,
  title: string | null,
) => {
  if (sticky || (data && isStoryOrForeign(data))) return false;
  if (data?.id != null && data.type != null) return `${data.type}:${data.id}` === key;
  return title !== null && shown === title;
};

/** Whether it can go once no chat is unread; channels and comment threads don't count as such. */
export const isSweepableNotification = ({ sticky, data }: PresentedNotification) => {
  if (sticky) return false;
  if (!data) return true;
  return !isStoryOrForeign(data) && data.type !== 'channel' && data.type !== 'external-resource';
};

type UnreadByChat = RootState['unread']['byChat'];

export const clearedChatKeys = (before: UnreadByChat, after: UnreadByChat) =>
  before.keysChangedIn(after).filter((key) => before.get(key)?.length && !after.get(key)?.length);

/** The chat's name as a push gives it; null when it isn't known here. */
export const pushTitleOf = (state: RootState, key: ChatKey) => {
  const { title } = selectChatFace(state, parseChatKey(key));
  return title ? decodeEntities(title) : null;
};
