/** Links to a channel and its posts, and how the feed finds the post that one names. */
import { config } from '@/lib/config';
import { userLink } from '@/people/sharing/links';

export const channelLink = (channelId: number, handle?: string) =>
  handle ? userLink(handle) : `${config.webBaseUrl}/channel/${channelId}`;

/** To the channel alone while the post has no id yet. */
export const channelPostLink = (channelId: number, postId: number, handle?: string) =>
  channelLink(channelId, handle) + (postId > 0 ? `?post=${postId}` : '');

/** The feed looks no further than this for a post: 20,000 of them are years of a busy channel. */
export const POST_JUMP_MAX_PAGES = 400;

interface PostJumpProgress {
  /** The newest page has come. */
  loaded: boolean;
  /** How many older pages were asked for. */
  pagesLoaded: number;
  /** Before which post the last of them was to end. */
  lastBeforeId: number | null;
}

type GiveUpReason = 'invalid-target' | 'empty-feed' | 'missing' | 'exhausted' | 'page-cap';

export type PostJumpDecision =
  | { kind: 'jump'; index: number }
  | { kind: 'wait' }
  | { kind: 'load-older'; beforeId: number }
  | { kind: 'give-up'; reason: GiveUpReason };

const giveUp = (reason: GiveUpReason): PostJumpDecision => ({ kind: 'give-up', reason });

/** What to do next on the way to a post. `loadedIds` has the newest first. */
export const postJumpDecision = (
  target: number,
  loadedIds: readonly number[],
  { loaded, pagesLoaded, lastBeforeId }: PostJumpProgress,
): PostJumpDecision => {
  if (!Number.isInteger(target) || target <= 0) return giveUp('invalid-target');
  const index = loadedIds.indexOf(target);
  if (index >= 0) return { kind: 'jump', index };
  if (!loaded) return { kind: 'wait' };
  const beforeId = loadedIds.at(-1);
  if (beforeId === undefined) return giveUp('empty-feed');
  if (target > beforeId) return giveUp('missing');
  if (lastBeforeId !== null && beforeId >= lastBeforeId) return giveUp('exhausted');
  if (pagesLoaded >= POST_JUMP_MAX_PAGES) return giveUp('page-cap');
  return { kind: 'load-older', beforeId };
};
