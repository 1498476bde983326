import { photo } from './media';
import { ago, day, talk } from './talk';
import type { ConversationContent } from './types';
import { anya, lesha, max, olga, timur } from './voices';

/** What people keep for themselves in "Избранное". */
export const notes: ConversationContent[] = [
  {
    kind: 'saved',
    of: 1,
    lines: talk(
      day(23, '10:12'),
      anya('пароль от вайфая у бабушки: <code>ogurcy1964</code>'),
      day(17, '21:50'),
      anya(
        'идеи подарков\n\n<s>бабушка — плед</s>\nмама — керамика (записаться с Катей!)\nпапа — ничего не надо, значит, фонарик\nДаша — спать',
      ),
      day(13, '22:05'),
      anya('', { media: [photo('lake-sunset')] }),
      day(10, '16:30'),
      anya('посмотреть потом: https://example.com/stati/kak-risovat-teni'),
      day(7, '16:50'),
      anya('огурцы: соль НЕ йодированная. три дня не трогать. НЕ ТРОГАТЬ'),
      day(2, '16:05'),
      anya('<b>квартира</b>\nпонедельник, 19:00\nспросить: коты, стиральная машина, соседи сверху'),
      ago(240),
      anya(
        '<b>в поход</b>\n\n✅ спальник\n✅ носки (мамины)\n✅ носки (бабушкины)\n◻️ дождевик\n◻️ крем от солнца\n◻️ два будильника для Макса',
      ),
    ),
  },
  {
    kind: 'saved',
    of: 2,
    lines: talk(
      day(6, '23:40'),
      max('третий куплет:\n\n<quote>и пусть дорога далека,\nно в доме светится окно</quote>'),
      day(4, '19:10'),
      max('размер 16,5. проверено по кольцу с полки. положить обратно!!'),
      ago(128),
      max('сказать просто. без речи. <s>речь</s>'),
    ),
  },
  {
    kind: 'saved',
    of: 6,
    lines: talk(
      day(9, '14:20'),
      lesha('Каменный лоб: старт у шлагбаума, родник на 4-м км, площадка смотрит на восток'),
      day(3, '20:00'),
      lesha('Шутка про бревно. Использовать в пятницу'),
    ),
  },
  {
    kind: 'saved',
    of: 8,
    lines: talk(
      day(11, '16:20'),
      timur('<pre>git log --since="2 weeks" --oneline | wc -l</pre>'),
      day(2, '13:30'),
      timur('артёму: книга про тесты, вторая полка, синяя'),
    ),
  },
  {
    kind: 'saved',
    of: 9,
    lines: talk(
      day(5, '09:05'),
      olga(
        'Вопросы к планированию:\n\n1. Семейный доступ — кому он нужен на самом деле?\n2. Сколько стоит одно лишнее уведомление?\n3. Купить печенье',
      ),
    ),
  },
];
