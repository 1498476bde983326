/** Which reactions there are, and who may choose them. */
import type { Message } from '../types';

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

const MAX_OWN_REACTIONS = 3;

export const reactionOf = (key: unknown) => REACTIONS.find((reaction) => reaction.key === key);

export const canReactTo = (
  { id, from, deletedAt }: Pick<Message, 'id' | 'from' | 'deletedAt'>,
  myUserId: number | null | undefined,
) => id > 0 && !deletedAt && from != null && myUserId != null;

export const canAddReaction = (ownKeys: readonly string[]) => ownKeys.length < MAX_OWN_REACTIONS;

/** Where only one reaction is possible, tapping it again takes it back. */
export const reactionTarget = <Key extends string>(current: string | null, picked: Key) =>
  picked === current ? null : picked;
