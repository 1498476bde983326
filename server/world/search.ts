/** Words in any order, each from its beginning; "ё" is found by "е". */
import type { Channel, Person } from './records';
import { refFor, type World } from './world';

const wordsOf = (text: string) =>
  text
    .toLowerCase()
    .replaceAll('ё', 'е')
    .match(/[\p{L}\p{N}_]+/gu) ?? [];

const fits = (text: string, query: string) => {
  const words = wordsOf(text);
  const asked = wordsOf(query);
  return asked.length > 0 && asked.every((part) => words.some((word) => word.startsWith(part)));
};

export const peopleNamed = ({ people }: World, query: string): Person[] =>
  [...people.values()].filter(
    ({ name, lastname, handle = '', deleted }) =>
      !deleted && fits(`${name} ${lastname} ${handle}`, query),
  );

export const channelsNamed = ({ channels }: World, query: string): Channel[] =>
  [...channels.values()].filter(({ title, handle = '' }) => fits(`${title} ${handle}`, query));

/** Whom somebody has written with. */
export const correspondentsOf = (world: World, userId: number): Person[] =>
  [...world.chatsOf(userId)].flatMap((chat) => {
    const { chatId } = refFor(chat, userId);
    const person = chat.type === 'user' && chat.messages.length && world.people.get(chatId);
    return person && !person.deleted && chatId !== userId ? [person] : [];
  });
