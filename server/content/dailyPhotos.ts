/** A channel that has been written for months, a post or two a day: what an old link leads into. */
import { photo, video, videoNote, voice } from './media';
import { day, talk } from './talk';
import type { ConversationContent, Line } from './types';
import { anya } from './voices';

const DAYS = 200;

const PLACES: [scene: string, place: string][] = [
  ['lake-sunset', 'Озеро Тихое'],
  ['night-city', 'Вид с балкона'],
  ['misty-mountains', 'Каменный лоб'],
  ['forest-road', 'Просека у Верхних Пней'],
  ['sea-sail', 'Лысая коса'],
  ['tent', 'Северный берег'],
  ['plants', 'Мой подоконник'],
];

const REMARKS = [
  'Ждала сорок минут. Не жалею.',
  'Ничего не правила, честно.',
  'Термос пуст, память телефона полна.',
  'Сосед спросил, что я там увидела. Показала.',
  'Ветер стих ровно на один кадр.',
  'Вчера отсюда было видно хуже.',
  'Кадр номер два был смазан, но смешнее.',
  'Проходила мимо и вернулась.',
  'Первый раз сняла это место с другой стороны.',
  'Тихо так, что слышно затвор.',
  'Если присмотреться, в углу есть птица.',
  'Руки замёрзли, настроение нет.',
  'Обещала себе снимать каждый день. Снимаю.',
];

const EXTRAS: Record<number, () => Line['media']> = {
  9: () => [video('tent')],
  23: () => [voice('high-voice')],
  31: () => [videoNote('cat-on-sill')],
};

/** Each has a look of its own: the number varies the scene. Some posts sum up what was seen lately. */
const picturesOf = (number: number) => {
  const count = number % 8 === 0 ? 4 : number % 5 === 0 ? 2 : 1;
  const [width, height] = number % 3 ? [960, 720] : [720, 960];
  return Array.from({ length: count }, (_, at) => {
    const [scene] = PLACES[(number + at) % PLACES.length];
    return photo(`${scene}:${number + at}`, width, height);
  });
};

const postsOf = (number: number) => {
  const pictures = picturesOf(number);
  const place = pictures.length > 1 ? 'Где я была на днях' : PLACES[number % PLACES.length][1];
  const caption = `<b>№ ${number}.</b> ${place}. ${REMARKS[number % REMARKS.length]}`;
  const got = { love: [2, 5, 7].slice(number % 3), like: number % 4 ? [10] : [] };
  const extra = EXTRAS[number % 40]?.();
  return [
    day(DAYS + 1 - number, `${8 + (number % 3)}:${10 + (number % 49)}`),
    anya(caption, { media: pictures, got }),
    ...(extra ? [day(DAYS + 1 - number, '20:15'), anya('', { media: extra })] : []),
  ];
};

export const dailyPhotos: ConversationContent = {
  kind: 'channel',
  id: 203,
  lines: talk(...Array.from({ length: DAYS }, (_, at) => postsOf(at + 1)).flat()),
};
