// A group as two people see it: one of them runs it on a phone, the other looks on, on a tablet.
import type { Page } from 'playwright-core';

import { startApp, TABLET, type App } from './browser';
import { ANYA, MAXIM, TIMUR } from './people';
import { button, isGone, message, press } from './steps';

const TRIP = 55_555;

let app: App;

beforeAll(async () => {
  app = await startApp();
  const { world } = app.server;
  const group = { id: TRIP, name: 'Байдарки', owner: ANYA, avatar: '', photos: [] };
  // Without administrators at first, so Maxim has to be promoted before he may change anything.
  world.groups.set(TRIP, { ...group, admins: new Set() });
  const chat = { chatId: TRIP, chatType: 'group' } as const;
  world.addChat(ANYA, chat, [ANYA, MAXIM]);
  // Written before the guest joins by link, who must find it all the same.
  app.server.say(ANYA, chat, 'Кто берёт котелок?');
});
afterAll(() => app.close());

/**
 * Matches a part of the text, and the same name may stand in several places, hence the first() and
 * last() where it is used.
 */
const member = (page: Page, name: string | RegExp) =>
  page.getByRole('button').filter({ hasText: name });

const openProfile = async (page: Page) => {
  // The first match is the chat in the list. The message field shows that the conversation is
  // open, and only then is the last match the one that leads to the profile.
  await page.getByText('Байдарки', { exact: true }).first().click();
  await page.getByRole('textbox', { name: 'Сообщение' }).waitFor();
  await page.getByText('Байдарки', { exact: true }).last().click();
  await page.getByRole('tablist', { name: 'Разделы группы' }).waitFor();
};

test('what the owner does in a group shows at once at the others, until everybody has left', async () => {
  const owner = await app.openAs(ANYA, '/');
  const friend = await app.openAs(MAXIM, '/', { viewport: TABLET, screen: TABLET });
  for (const page of [owner, friend]) await openProfile(page);
  // The friend is a plain member so far.
  expect(await button(friend, 'Изменить группу').isDisabled()).toBe(true);

  const add = async (name: string) => {
    await press(owner, 'Добавить участников');
    await owner.getByPlaceholder('Поиск пользователя').fill(name);
    await member(owner, name).last().click();
    await press(owner, 'Добавить · 1');
  };
  await add('Тимур Валеев');
  for (const page of [owner, friend]) {
    await member(page, 'Тимур Валеев').last().waitFor();
    await page.getByText('3 участника').last().waitFor();
  }

  await member(owner, 'Максим Дроздов').last().click();
  await press(owner, 'Назначить администратором');
  // One row has to hold both the mark for oneself and the one for an administrator, so the friend
  // sees his own promotion.
  await member(friend, /Максим Дроздов \(вы\).*админ/).waitFor();
  await press(friend, 'Изменить группу');
  await friend.getByPlaceholder('Название группы').fill(' Поход ');
  // It stays until it is saved.
  app.server.faults.refuseNext('renameRoom', ['INTERNAL']);
  await press(friend, 'Готово');
  // The first press met the refusal. The second sends the same name without its being typed again.
  await press(friend, 'Готово');
  await owner.getByRole('heading', { name: 'Поход' }).waitFor();

  await member(friend, 'Тимур Валеев').last().click();
  await press(friend, 'Удалить из группы');
  for (const page of [owner, friend]) await page.getByText('2 участника').last().waitFor();

  await member(owner, 'Максим Дроздов').last().click();
  await press(owner, 'Удалить из группы');
  // Once removed, the friend no longer sees the group's name, only a general word. Being added
  // again brings the name back without his opening anything.
  await friend.getByRole('heading', { name: 'Группа' }).waitFor();
  await add('Максим Дроздов');
  await friend.getByRole('heading', { name: 'Поход' }).waitFor();
  await member(friend, 'Максим Дроздов (вы)').waitFor();

  await press(owner, 'Ещё');
  await press(owner, 'Пригласить по ссылке');
  const link = await owner.getByText(/\/s\//).innerText();
  // Only the path is taken from the link, as openAs opens it as another user, who isn't a member
  // yet.
  const guest = await app.openAs(TIMUR, new URL(link).pathname);
  await message(guest, 'Кто берёт котелок?').waitFor();
  await press(owner, 'Отмена');
  // The owner, the friend who was added again, and the guest.
  for (const page of [owner, friend]) await page.getByText('3 участника').last().waitFor();

  await press(friend, 'Ещё');
  await press(friend, 'Покинуть группу');
  await press(friend, 'Покинуть');
  // On a tablet the list stays beside the conversation, so the emptied half asks for a chat and
  // the group must vanish from the list too.
  await friend.getByText('Выберите чат').waitFor();
  await friend.getByText('Поход', { exact: true }).waitFor(isGone);
  // The owner and the guest remain.
  await owner.getByText('2 участника').last().waitFor();

  // From a screen above the conversation straight to the chats, with nothing left in between.
  await press(owner, 'Ещё');
  await press(owner, 'Удалить группу');
  // The first press chooses it in the menu, the second confirms.
  await press(owner, 'Удалить группу');
  await owner.waitForURL(`${app.server.url}/`);
  await owner.getByText('Поход', { exact: true }).waitFor(isGone);
  // Whoever is reading there still sees where, and can't call anybody.
  await button(guest, 'Групповой звонок').waitFor(isGone);
  await guest.getByText('Поход', { exact: true }).waitFor();
});

test('a refusal changes nothing and is told', async () => {
  const page = await app.openAs(ANYA, '/group/101');
  const { faults, world } = app.server;
  world.groups.get(101)!.owner = ANYA;
  // The owner was changed directly in the server's world, after the page had loaded, so the page
  // has to ask again.
  await page.reload();
  // Once it is known who manages the group.
  await button(page, 'Добавить участников').waitFor();
  await member(page, 'Максим Дроздов').click();
  // Planned right before the press that is to meet it, since it is spent on the next such request.
  faults.refuseNext('setRoomRole', ['NOT_A_MEMBER']);
  await press(page, 'Назначить администратором');
  await page.getByText('Пользователь не в группе').waitFor();
  await press(page, 'OK');
  // The whole text has to match, or the menu's longer words would count as the mark. It is looked
  // for after the message is closed, when a role shown too early would have to be gone.
  expect(await page.getByText('админ', { exact: true }).count()).toBe(0);

  faults.refuseNext('getRoomInvite', ['FORBIDDEN']);
  await press(page, 'Ещё');
  await press(page, 'Пригласить по ссылке');
  await page.getByText(/Не удалось получить ссылку-приглашение/).waitFor();
  // The server itself must hold no invitation, so the refused request has left nothing behind.
  expect(world.groups.get(101)?.invitation).toBeUndefined();
});
