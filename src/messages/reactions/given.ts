/** What people have given to a message. */
import type { ReactionSummary } from '../types';
import { reactionOf, REACTIONS } from './available';

/** The reactions to show: the most frequent first, equal ones in the server's order. */
export const activeReactions = (counts: ReactionSummary['reactions'] | null, order?: unknown) => {
  if (!counts) return [];
  const keys = new Set([...(orderOf(order) ?? []), ...REACTIONS.map(({ key }) => key)]);
  return [...keys]
    .map(reactionOf)
    .filter((reaction) => reaction !== undefined)
    .map((reaction) => ({ ...reaction, count: counts[reaction.key] ?? 0 }))
    .filter(({ count }) => count > 0)
    .sort((a, b) => b.count - a.count);
};

export const orderOf = (value: unknown): string[] | undefined =>
  Array.isArray(value) ? value.filter((key) => typeof key === 'string') : undefined;

const isFilled = (value: unknown): value is string => typeof value === 'string' && value !== '';

/** An empty list means none; older records name a single reaction instead. */
export const ownReactions = ({
  userReactions,
  userReaction,
}: Pick<ReactionSummary, 'userReactions' | 'userReaction'>): string[] => {
  if (Array.isArray(userReactions)) {
    const keys = userReactions.filter(isFilled);
    if (keys.length || !userReactions.length) return keys;
  }
  return isFilled(userReaction) ? [userReaction] : [];
};
