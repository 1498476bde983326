/*
 * Holds the fixed set of reactions and the rules for showing, reading and choosing them. What a
 * message's record says is first stripped of entries of the wrong type, then matched with the
 * known set, whose order settles what the server leaves open. Nothing here keeps state or changes
 * its input.
 */
import type { Message, ReactionSummary } from '../types';

/** The keys travel on the wire. */
export const REACTIONS = [
  { key: 'like', emoji: '👍', label: 'Нравится' },
  { key: 'love', emoji: '❤️', label: 'Прекрасно' },
  { key: 'lol', emoji: '😂', label: 'Смешно' },
  { key: 'norm', emoji: '🙂', label: 'Нормально' },
  { key: 'sad', emoji: '😢', label: 'Грустно' },
  { key: 'angry', emoji: '😠', label: 'Злюсь' },
  { key: 'dislike', emoji: '👎', label: 'Не нравится' },
] as const;

export type Reaction = (typeof REACTIONS)[number];
export type ReactionKey = Reaction['key'];

export const MAX_OWN_REACTIONS = 3;

/**
 * Undefined for a key outside the set, which is how activeReactions drops unknown ones.
 */
export const reactionOf = (key: unknown) => REACTIONS.find((reaction) => reaction.key === key);

const isFilled = (value: unknown): value is string => typeof value === 'string' && value !== '';

/**
 * The ids must be above 0, while a sender of 0 is accepted.
 */
export const canReactTo = (
  { id, from, deletedAt }: Pick<Message, 'id' | 'from' | 'deletedAt'>,
  myUserId: number | null | undefined,
) => id > 0 && !deletedAt && from != null && myUserId != null;

/** The reactions to show: the most frequent first, equal ones in the server's order. */
export const activeReactions = (counts: ReactionSummary['reactions'] | null, order?: unknown) => {
  if (!counts) return [];
  // A Set keeps the first place of a repeated key: the order ['sad'] gives sad, like, love and so
  // on.
  const keys = new Set([...(orderOf(order) ?? []), ...REACTIONS.map(({ key }) => key)]);
  // Sorting is stable, so equal counts keep the order of the keys.
  return [...keys]
    .map(reactionOf)
    .filter((reaction) => reaction !== undefined)
    .map((reaction) => ({ ...reaction, count: counts[reaction.key] ?? 0 }))
    .filter(({ count }) => count > 0)
    .sort((a, b) => b.count - a.count);
};

export const orderOf = (value: unknown): string[] | undefined =>
  Array.isArray(value) ? value.filter((key) => typeof key === 'string') : undefined;

/** An empty list means none; older records name a single reaction instead. */
export const ownReactions = ({
  userReactions,
  userReaction,
}: Pick<ReactionSummary, 'userReactions' | 'userReaction'>): string[] => {
  if (Array.isArray(userReactions)) {
    const keys = userReactions.filter(isFilled);
    // A list such as [''] has entries but no usable one, and falls through to the single reaction.
    if (keys.length || !userReactions.length) return keys;
  }
  return isFilled(userReaction) ? [userReaction] : [];
};

/**
 * Asked before adding: two own reactions leave room for one more, three don't.
 */
export const canAddReaction = (ownKeys: readonly string[]) => ownKeys.length < MAX_OWN_REACTIONS;

/** Where only one reaction is possible, tapping it again takes it back. */
export const reactionTarget = <Key extends string>(current: string | null, picked: Key) =>
  picked === current ? null : picked;
