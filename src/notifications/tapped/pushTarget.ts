/** What a push announces, read from its data, whose values may all come as texts. */
import { asIdText } from '@/lib/readers';
import { chatSurfaceRoute, storyRoute } from '@/navigation/routes';
import type { NotificationData } from '@/platform/push/notifications.types';
import type { ChatRef, ChatType } from '@/store/chatKey';

import { FOREIGN_PUSH } from '../cleanupRules';

/**
 * The kind decides which ids are there: a chat has its type and id, a story its author and post.
 */
export type PushTarget =
  ({ kind: 'chat' } & ChatRef) | { kind: 'story'; authorId: number; postId: number };

/**
 * Looks only at whether id and type are present, so an id of '0' passes here and is turned away by
 * parsePushTarget.
 */
export const isMessagePush = (data?: NotificationData | null): data is NotificationData =>
  data != null && data.zlType !== FOREIGN_PUSH && data.id != null && data.type != null;

export const parsePushTarget = (data?: NotificationData | null): PushTarget | null => {
  if (!isMessagePush(data)) return null;
  const postId = asIdText(data.storyPostId);
  const authorId = asIdText(data.storyAuthorId);
  // A story wins over the chat only when both of its ids are valid. With post 17 but no author, a
  // push from user 7 opens chat 7.
  if (postId && authorId) return { kind: 'story', authorId, postId };
  const chatId = asIdText(data.id);
  return chatId ? { kind: 'chat', chatType: String(data.type) as ChatType, chatId } : null;
};

export const pushTargetRoute = (target: PushTarget) => {
  if (target.kind === 'chat') return chatSurfaceRoute(target.chatType, target.chatId);
  return storyRoute(target.authorId, target.postId);
};
