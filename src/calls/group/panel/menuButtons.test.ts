/*
 * Checks which entries the participant menu offers and in what order, by comparing their texts
 * alone. A helper builds one group call with fixed roles, and the cases vary who looks at whom.
 * Except in the last test the whole list is compared, so an entry that is added, lost or moved
 * shows up.
 */
import { expect, test, vi } from 'vitest';

import { menuButtons } from './menuButtons';

const [initiator, owner, admin, moderator, second, member, guest] = [1, 2, 3, 4, 5, 6, 7];

/**
 * The extra facts are spread last and replace whole fields, so a view given there must be
 * complete. The Proxy answers any action name with a fresh mock, and no button is pressed here.
 */
const textsFor = (ownUserId: number | null, target: number, facts: object = {}) =>
  menuButtons(
    {
      target,
      ownUserId,
      rights: {
        callerId: initiator,
        groupAdminIds: [owner, admin],
        moderatorIds: [moderator, second],
        memberIds: [initiator, owner, admin, moderator, second, member, guest],
      },
      spotlightUserId: null,
      view: { pinnedParticipantId: null, hiddenSelf: false, hiddenVideoIds: [] },
      ...facts,
    },
    new Proxy({} as Parameters<typeof menuButtons>[1], { get: () => vi.fn() }),
  ).map(({ text }) => text);

const VIEW = ['Закрепить для себя', 'Открыть на весь экран', 'Не показывать себя'];
const ASK = ['Показать всем', 'Попросить включить микрофон'];
const WAYS_OUT = ['Открыть профиль', 'Написать сообщение', 'Пожаловаться', 'Отмена'];
const act = (moderatorEntry: string) => ['Отключить микрофон', moderatorEntry, 'Удалить из звонка'];

// Asking depends on the actor's rank alone, acting on a rank above the target's: an administrator
// may ask the initiator but not mute them.
test.each<[string, number | null, number, string[]]>([
  ['initiator, administrator', initiator, admin, [...ASK, ...act('Назначить модератором')]],
  ['administrator, initiator', admin, initiator, ASK],
  ['administrator, owner', admin, owner, ASK],
  ['administrator, moderator', admin, moderator, [...ASK, ...act('Снять модератора')]],
  ['moderator, moderator', moderator, second, ASK],
  ['moderator, member', moderator, member, [...ASK, ...act('Назначить модератором')]],
  ['member, member', member, guest, []],
  ['nobody known, member', null, guest, []],
])('%s', (_, actor, target, moderation) =>
  expect(textsFor(actor, target)).toEqual([
    ...VIEW,
    'Скрыть видео участника',
    ...moderation,
    ...WAYS_OUT,
  ]),
);

test('the own tile offers what changes the own view', () =>
  expect(textsFor(initiator, initiator)).toEqual([...VIEW, 'Отмена']));

// The pin and the hidden videos hold '6' as a string, the spotlight holds the number 6; both must
// match the same target.
test('what is on can be turned off', () =>
  expect(
    textsFor(moderator, member, {
      spotlightUserId: member,
      view: { pinnedParticipantId: '6', hiddenSelf: true, hiddenVideoIds: ['6'] },
    }).slice(0, 5),
  ).toEqual([
    'Открепить',
    'Открыть на весь экран',
    'Показывать себя',
    'Показывать видео',
    'Не показывать всем',
  ]));
