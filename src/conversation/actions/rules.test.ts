import type { Message } from '@/messages/types';

import { formatMessagesForCopy } from './copyFormat';
import { messageButtons, type MessageCommands, type MessageRights } from './messageButtons';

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

describe('the menu of a message', () => {
  const rights = { ownId: ME, isSavedChat: false, isSupportChat: false, isPinned: false };
  const offered = (fields: Partial<Message>, more: Partial<MessageRights> = {}, link?: string) =>
    messageButtons(message(fields), { ...rights, ...more }, {} as MessageCommands, link).map(
      ({ text }) => text,
    );

  test('of somebody else’s message', () => {
    expect(offered({})).toEqual([
      'Ответить',
      'Копировать',
      'Переслать',
      'В избранное',
      'Выбрать',
      'Пожаловаться',
    ]);
  });

  test('of an own photo with a link, pinned, where one may pin', () => {
    const photo: Partial<Message> = { from: ME, attachments: [{ type: 'image', url: '/a.jpg' }] };
    expect(offered(photo, { mayPin: true, isPinned: true }, 'site.ru')).toEqual([
      'Открыть ссылку',
      'Копировать ссылку',
      'Ответить',
      'Редактировать',
      'Копировать',
      'Копировать изображение',
      'Переслать',
      'В избранное',
      'Выбрать',
      'Открепить',
      'Удалить',
    ]);
  });

  test.each<[string, Partial<Message>, Partial<MessageRights>, boolean]>([
    ['of others', {}, {}, false],
    ['of others, for whoever runs the chat', {}, { mayDeleteOthers: true }, true],
    ['without an author', { from: null }, { ownId: null }, false],
    ['already deleted', { from: ME, deletedAt: 5 }, {}, false],
    ['that the system wrote', { from: ME, system: true }, { mayDeleteOthers: true }, false],
    ['not yet sent', { from: ME, id: -1, pending: true }, {}, false],
  ])('offers to delete a message %s: %j, %j: %s', (_, fields, more, isOffered) => {
    expect(offered(fields, more).includes('Удалить')).toBe(isOffered);
  });

  test('keeps to the answer when the message is deleted, and to what makes sense in its chat', () => {
    const all = { mayPin: true, mayDeleteOthers: true };
    expect(offered({ deletedAt: 5 }, all)).toEqual(['Ответить']);
    expect(offered({}, { isSupportChat: true })).not.toContain('Пожаловаться');
    expect(offered({}, { isSavedChat: true })).not.toContain('В избранное');
  });
});
