/*
 * Puts photo and video lines on the walls of three people, as plain data worked out once when the
 * module loads. In each `talk` a `day` or `ago` entry sets the time for the lines after it, so its
 * place among them matters. Numbers in `got` are ids of people, as is `of`, which matches the id
 * that the wall's voice gives its lines.
 */
import { photo, video } from './media';
import { ago, day, talk } from './talk';
import type { ConversationContent } from './types';
import { anya, dasha, lesha } from './voices';

/**
 * Lines go from the oldest to the newest, since `talk` keeps the order of its entries and doesn't
 * sort them.
 */
export const stories: ConversationContent[] = [
  {
    kind: 'wall',
    of: 1,
    lines: talk(
      day(4, '21:15'),
      anya('Вид из окна, за который я готова мыть посуду', {
        media: [photo('night-city', 900, 1600)],
        got: { love: [2, 7], like: [5] },
      }),
    ),
  },
  {
    kind: 'wall',
    of: 5,
    lines: talk(
      day(6, '23:55'),
      dasha('я: лягу пораньше\nтоже я:', {
        media: [photo('night-city:2', 900, 1600)],
        got: { lol: [1, 3, 7], love: [2] },
      }),
      ago(190),
      dasha('кот проверяет подоконник на прочность', {
        media: [photo('cat-on-sill', 900, 1600)],
        got: { love: [1, 3] },
      }),
    ),
  },
  {
    kind: 'wall',
    of: 6,
    lines: talk(
      day(9, '06:40'),
      lesha('Шесть утра, плюс четыре, кофе из кружки с отбитой ручкой', {
        media: [photo('misty-mountains', 900, 1600)],
        got: { like: [1, 2], love: [7, 10] },
      }),
      day(3, '20:30'),
      lesha('', { media: [photo('lake-sunset', 900, 1600)], got: { love: [1] } }),
      ago(300),
      lesha('Палатка держится. Я тоже', { media: [video('tent')] }),
      ago(150),
      lesha('Тропа зовёт', { media: [photo('forest-road', 900, 1600)] }),
    ),
  },
];
