/** How a finished call is told of, in its chat and among the recent calls. */
import { formatLongClock } from '@/ui/format/time';

import type { CallMedia } from '../types';

export type CallDirection = 'incoming' | 'outgoing';

interface CallLine {
  outcome: string;
  durationMs?: number | null;
}

/**
 * A Map, since a plain object would answer to inherited names: 'constructor' would find a function
 * there instead of nothing, and the fallback of callLabel would be skipped.
 */
const OUTCOMES = new Map<string, Readonly<Record<CallDirection, string>>>(
  Object.entries({
    missed: { incoming: 'Пропущенный', outgoing: 'Нет ответа' },
    cancelled: { incoming: 'Пропущенный', outgoing: 'Отменён' },
    busy: { incoming: 'Занято', outgoing: 'Занято' },
    declined: { incoming: 'Вы отклонили', outgoing: 'Отклонён' },
    failed: { incoming: 'Не удалось', outgoing: 'Не удалось' },
  }),
);

/**
 * Counted only for incoming calls. 'declined' is left out because the user turned that call down
 * and so knows of it.
 */
const MISSED = ['missed', 'cancelled', 'busy'];

export const callDirection = (myId: number, authorId: number): CallDirection =>
  authorId === myId ? 'outgoing' : 'incoming';

export const callGlyph = (outcome: string, direction: CallDirection) => {
  const missed = direction === 'incoming' && MISSED.includes(outcome);
  if (missed) return { icon: 'phone-missed', missed } as const;
  return { icon: direction === 'outgoing' ? 'phone-outgoing' : 'phone-incoming', missed } as const;
};

/** How long it lasted, or why it didn't come about. */
export const callLabel = ({ outcome, durationMs }: CallLine, direction: CallDirection) => {
  const duration = durationMs ?? 0;
  // A duration outweighs the outcome: 'failed' after 30_000 ms reads 0:30, without one 'Не
  // удалось'. 'completed' without a duration reads 0:00, as null and undefined count as 0.
  if (outcome === 'completed' || duration > 0) return formatLongClock(duration / 1000);
  return OUTCOMES.get(outcome)?.[direction] ?? 'Звонок';
};

export const callTitle = (media: CallMedia, direction: CallDirection) =>
  `${direction === 'outgoing' ? 'Исходящий' : 'Входящий'} ${media === 'video' ? 'видеозвонок' : 'аудиозвонок'}`;
