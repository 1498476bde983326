/*
 * Checks which buttons a message gets, and in what order, by their labels. The helper offered
 * starts from a sent message by somebody else, applies the given fields and rights, and reads only
 * the texts. No button is pressed, so the commands can be empty functions.
 */
import type { Message } from '@/messages/types';

import { messageButtons, type MessageCommands, type MessageRights } from './messageButtons';

const ME = 1;
const message = (fields: Partial<Message> = {}): Message => ({
  id: 10,
  date: 100,
  from: 2,
  text: 'Привет',
  ...fields,
});

describe('the menu of a message', () => {
  const rights = { ownId: ME, isPinned: false };
  const act = () => {};
  // An optional command has to be present for its button to appear, so these five are given. The
  // required ones are absent behind the cast: their buttons depend on the message, the rights and
  // the link.
  const commands = {
    ...{ reply: act, copy: act, keep: act, select: act, report: act },
  } as Partial<MessageCommands> as MessageCommands;
  const offered = (fields: Partial<Message>, more: Partial<MessageRights> = {}, link?: string) =>
    messageButtons(message(fields), { ...rights, ...more }, commands, link).map(({ text }) => text);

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

  // The message is the user's own, so reporting isn't offered although its command is there. Being
  // pinned turns the pin button into one that unpins.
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

  // In the row without an author both ids are null, and two nulls must not count as ownership. The
  // last row has a negative id and is still pending, so there is nothing sent to delete.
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

  // Replying survives because the early return for deleted messages comes before any right is
  // looked at.
  test('keeps to the answer when the message is deleted', () => {
    const all = { mayPin: true, mayDeleteOthers: true };
    expect(offered({ deletedAt: 5 }, all)).toEqual(['Ответить']);
  });
});
