import type { KeyMap } from '@/store/keyMap';

import type { Message } from './types';

type Messages = KeyMap<number, Message>;

const ID_RANGE = 10_000_000;

/** The server gets it after all that it has now, however long ago it was written. */
const isOnItsWay = ({ pending, waitsFor }: Message) => (pending && waitsFor !== 'uploads' ? 1 : 0);
const dateOf = ({ date }: Message) => (typeof date === 'number' ? date : 0);
const idPart = ({ id, follows = 0 }: Message) =>
  id > 0 ? id % ID_RANGE : (follows % ID_RANGE) + 0.5;

/** Temporary ids go downwards, so the parts of one send stay in the order in which they were written. */
const compareIds = (a: number, b: number) => (a > 0 && b > 0 ? a - b : b - a);

/**
 * The order that everybody else sees: by second, then by the server's id; what is still to be sent comes
 * last. Second and id are two parts because one number made of both would be rounded.
 */
const compareOrder = (a: Message, b: Message) =>
  isOnItsWay(a) - isOnItsWay(b) ||
  dateOf(a) - dateOf(b) ||
  idPart(a) - idPart(b) ||
  compareIds(a.id, b.id);

export const sortedIds = (messages: Messages): number[] =>
  messages
    .values()
    .sort(compareOrder)
    .map(({ id }) => id);

/** Puts an unsent message after the given one, however slow the phone's clock is. */
export const placeAfter = (
  last: Pick<Message, 'id' | 'date' | 'follows'> | undefined,
  date: number,
) => ({
  date: Math.max(date, last?.date ?? 0),
  follows: last && last.id > 0 ? last.id : last?.follows,
});

/** Searches from the end, where nearly every new message belongs. */
export const insertId = (ids: readonly number[], message: Message, messages: Messages) => {
  let at = ids.length;
  while (at > 0 && compareOrder(messages.get(ids[at - 1])!, message) > 0) at--;
  const next = ids.slice();
  next.splice(at, 0, message.id);
  return next;
};

/** Listed ids keep their order; a fresh one goes before the first that is later than it. */
export const mergePageIds = (
  ids: readonly number[],
  fresh: readonly Message[],
  messages: Messages,
): readonly number[] => {
  if (!fresh.length) return ids;
  const page = [...fresh].sort(compareOrder);
  const merged: number[] = [];
  let at = 0;
  for (const message of page) {
    while (at < ids.length && compareOrder(messages.get(ids[at])!, message) <= 0) {
      merged.push(ids[at++]);
    }
    merged.push(message.id);
  }
  return merged.concat(ids.slice(at));
};
