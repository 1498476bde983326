import type { LocalServer } from '../../server/start';
import { messageRecord } from '../../server/world/views';
import { ANYA } from '../browser/people';

const WORDS =
  'доброе утро мама звонила просила купить хлеб и что-нибудь к чаю а ещё забрать посылку до шести'.split(
    ' ',
  );
/** Of one to sixty words, the same in each run. */
const textOf = (i: number) =>
  Array.from({ length: 1 + ((i * 7919) % 60) }, (_, k) => WORDS[(i * 31 + k * k) % WORDS.length]);

/** All at once: what the page then holds is the same as after hundreds of pages. */
export const fillChat = ({ world, faults }: LocalServer, friend: number, count: number) => {
  const chat = world.openChat(ANYA, { chatId: friend, chatType: 'user' })!;
  const start = Math.floor(Date.now() / 1000) - count * 600;
  const messages = Array.from({ length: count }, (_, i) =>
    world.write(chat, {
      from: i % 3 ? friend : ANYA,
      text: textOf(i).join(' '),
      date: start + i * 600,
    }),
  );
  faults.answerNext(
    'getChatHistory',
    messages.map((message) => messageRecord(message, ANYA)),
  );
};
