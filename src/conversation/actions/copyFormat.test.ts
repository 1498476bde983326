import type { Message } from '@/messages/types';

import { formatMessagesForCopy } from './copyFormat';

const ME = 1;
const message = (fields: Partial<Message> = {}): Message => ({
  id: 10,
  date: 100,
  from: 2,
  text: 'Привет',
  ...fields,
});

describe('copied text', () => {
  const at = (...time: [hours: number, minutes: number]) =>
    new Date(2026, 2, 5, ...time).getTime() / 1000;
  const copy = (...messages: Message[]) =>
    formatMessagesForCopy(messages, ({ from }) => (from === ME ? 'Вы' : 'Максим'));

  test('of one message is its text alone', () => {
    expect(copy(message({ text: ' 1 &lt; 2 ' }))).toBe('1 < 2');
  });

  test('of several says who wrote them and when, the oldest first', () => {
    const newest = message({ id: 13, date: at(9, 7), from: ME, text: 'Иду' });
    const twin = message({ id: 12, date: at(9, 5), text: 'Где ты?' });
    const first = message({ id: 11, date: at(9, 5), text: 'Ау' });
    const undated = message({ id: 20, date: 0, deletedAt: 5 });
    expect(copy(newest, undated, twin, first)).toBe(
      [
        'Максим\nСообщение удалено',
        'Максим, 5 марта 2026, 09:05\nАу',
        'Максим, 5 марта 2026, 09:05\nГде ты?',
        'Вы, 5 марта 2026, 09:07\nИду',
      ].join('\n\n'),
    );
  });
});
