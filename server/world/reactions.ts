import type { ReactionSummary } from '@/messages/types';

import type { StoredMessage } from './records';
import { now } from './world';

export const REACTIONS = ['like', 'love', 'lol', 'norm', 'sad', 'angry', 'dislike'] as const;

export type Reaction = (typeof REACTIONS)[number];

const MOST_OF_ONE_PERSON = 3;

const reactionsOf = ({ reactionsGiven }: StoredMessage, userId: number) =>
  reactionsGiven.flatMap((given) => (given.userId === userId ? [given.reaction] : []));

/** Whoever has given as many as one may gives no more. */
export const toggleReaction = (message: StoredMessage, userId: number, reaction: Reaction) => {
  const own = reactionsOf(message, userId);
  if (own.includes(reaction)) {
    message.reactionsGiven = message.reactionsGiven.filter(
      (given) => given.userId !== userId || given.reaction !== reaction,
    );
  } else if (own.length < MOST_OF_ONE_PERSON) {
    message.reactionsGiven.push({ userId, reaction, ts: now() });
  }
};

/** In place of all that the person gave before; null takes them back. */
export const setReaction = (message: StoredMessage, userId: number, reaction: Reaction | null) => {
  message.reactionsGiven = message.reactionsGiven.filter((given) => given.userId !== userId);
  if (reaction) message.reactionsGiven.push({ userId, reaction, ts: now() });
};

/** What is the same for everybody; those given first stand first. */
export const reactionCounts = ({ reactionsGiven }: StoredMessage) => {
  const reactions: Record<string, number> = {};
  for (const { reaction } of reactionsGiven) reactions[reaction] = (reactions[reaction] ?? 0) + 1;
  return { reactions, reactionsOrder: Object.keys(reactions) };
};

export const reactionSummary = (message: StoredMessage, viewer: number): ReactionSummary => {
  const userReactions = reactionsOf(message, viewer);
  return { ...reactionCounts(message), userReactions, userReaction: userReactions[0] ?? null };
};
