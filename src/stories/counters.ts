/*
 * Turns the raw reaction and comment counts of a story into the counters worth showing. Values
 * pass `isCount` first, so missing, negative or non-finite ones add nothing, and a last filter
 * drops a counter that comes to zero.
 */
import { REACTIONS, type ReactionKey } from '@/messages/reactions/available';
import type { ReactionSummary } from '@/messages/types';

/**
 * `Number.isFinite` doesn't convert, so a string such as '5' fails.
 */
const isCount = (value: unknown): value is number => Number.isFinite(value) && Number(value) > 0;

/** Of those that the app can show. */
export const totalReactions = (counts?: ReactionSummary['reactions'] | null) =>
  REACTIONS.map(({ key }) => counts?.[key])
    .filter(isCount)
    .reduce((sum, count) => sum + count, 0);

/** What the heart of a story gives. */
export const HEART_REACTION: ReactionKey = 'like';

/** Filled by any reaction of one's own. */
export const isHeartFilled = (myReaction: unknown) => typeof myReaction === 'string';

interface StoryCounter {
  kind: 'reactions' | 'comments';
  /** Above 0. */
  count: number;
  mine: boolean;
}

export const storyCounters = (
  counts: ReactionSummary['reactions'] | null,
  myReaction: unknown,
  commentCount: unknown,
): StoryCounter[] => {
  // 0.4 passes `isCount` but is cut to 0, and the filter below removes it.
  const comments = isCount(commentCount) ? Math.trunc(commentCount) : 0;
  const counters: StoryCounter[] = [
    { kind: 'reactions', count: totalReactions(counts), mine: isHeartFilled(myReaction) },
    { kind: 'comments', count: comments, mine: false },
  ];
  return counters.filter(({ count }) => count > 0);
};
