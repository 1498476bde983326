import { sanitizePostParam } from '@/channels/sanitizePostParam';
import type { ChatType } from '@/store/chatKey';

/** What the router hands to a screen; every value is text. */
export type Params = Record<string, string>;

/** The story that a comment thread was opened from. */
export interface StoryBack {
  authorId: number;
  postId: number;
  thumb: string | null;
}

const positive = (value: string | undefined) => {
  const number = Number(value);
  return Number.isInteger(number) && number > 0 ? number : undefined;
};

/** A story's thread has the id of its post. */
export const storyBackOf = ({ id, storyAuthor, storyThumb }: Params): StoryBack | undefined => {
  const authorId = positive(storyAuthor);
  return authorId ? { authorId, postId: Number(id), thumb: storyThumb || null } : undefined;
};

export const anchorPostIdOf = ({ post }: Params) => {
  const accepted = sanitizePostParam(post);
  return accepted ? Number(accepted) : undefined;
};

/** Nothing stands for all chats. */
export const scheduledChatOf = ({ chatId, chatType }: Params) => {
  const id = Number(chatId);
  return Number.isFinite(id) && id > 0 && chatType
    ? { chatId: id, chatType: chatType as ChatType }
    : undefined;
};
