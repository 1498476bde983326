import { asIdText } from '@/lib/readers';
import { asChatType } from '@/store/chatKey';

/** What an address says to its screen; every value is text. */
export type Params = Record<string, string>;

/** Anybody may have written the address. What it repeats comes as a list, and counts as missing. */
export const textsIn = (params: object = {}): Params =>
  Object.fromEntries(Object.entries(params).filter(([, value]) => typeof value === 'string'));

/** The id of a post in a link; a repeated parameter is no text. */
export const sanitizePostParam = (value: unknown) =>
  typeof value === 'string' && /^[1-9]\d{0,15}$/.test(value) ? value : undefined;

/** The only start parameter that a link may carry into a bot's chat. */
export const sanitizeStartPayload = (value: unknown) =>
  typeof value === 'string' && /^[A-Za-z0-9_-]{1,64}$/.test(value) ? value : undefined;

/** The story that a comment thread was opened from. */
export interface StoryBack {
  authorId: number;
  postId: number;
  thumb: string | null;
}

/** A story's thread has the id of its post. */
export const storyBackOf = ({ id, storyAuthor, storyThumb }: Params): StoryBack | undefined => {
  const authorId = asIdText(storyAuthor);
  return authorId ? { authorId, postId: Number(id), thumb: storyThumb || null } : undefined;
};

export const anchorPostIdOf = ({ post }: Params) => {
  const accepted = sanitizePostParam(post);
  return accepted ? Number(accepted) : undefined;
};

/** Nothing where they name none. */
export const chatOf = ({ chatId, chatType }: Params) => {
  const [id, type] = [asIdText(chatId), asChatType(chatType)];
  return id && type ? { chatId: id, chatType: type } : undefined;
};
