import { REACTIONS } from '@/messages/reactions/available';
import type { ReactionSummary } from '@/messages/types';

const isCount = (value: unknown): value is number => Number.isFinite(value) && Number(value) > 0;

/** Of those that the app can show. */
export const totalReactions = (counts?: ReactionSummary['reactions'] | null) =>
  REACTIONS.map(({ key }) => counts?.[key])
    .filter(isCount)
    .reduce((sum, count) => sum + count, 0);
