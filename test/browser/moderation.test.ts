// A group call of three people with tablets, where the controls stay in sight.
import type { Page } from 'playwright-core';

import { startApp, TABLET, type App } from './browser';
import { ANYA, MAXIM, NIKOLAI } from './people';
import { button, isGone, press } from './steps';

const FAMILY = 101;

/**
 * These four are filled once and shared by both tests, which work in one and the same call. The
 * second test ends with Nikolai removed from it, so a test that needs all three in the call has to
 * stand before that one.
 */
let app: App;
let starter: Page;
let maxim: Page;
let nikolai: Page;

const open = (userId: number, path: string) => {
  const permissions = ['camera', 'microphone'];
  return app.openAs(userId, path, { permissions, viewport: TABLET, screen: TABLET });
};

// The rings can be answered only after both other pages show the group, so the press that starts
// the call comes after those waits.
beforeAll(async () => {
  app = await startApp();
  [starter, maxim, nikolai] = await Promise.all([
    open(ANYA, `/chat/group/${FAMILY}`),
    open(MAXIM, '/'),
    open(NIKOLAI, '/'),
  ]);
  // A ring reaches only those who are there.
  for (const page of [maxim, nikolai]) await page.getByText('Семья').first().waitFor();
  await press(starter, 'Групповой звонок');
  for (const page of [maxim, nikolai]) await press(page, 'Принять');
});
afterAll(() => app.close());

/** Instead of the browser's question which screen to share. */
const offerScreen = (page: Page) =>
  page.evaluate(() => {
    // The browser's own picker lies outside the page, so a test couldn't answer it. The
    // replacement hands the app a real video stream, drawn on a canvas that is never added to the
    // page.
    const canvas = document.createElement('canvas');
    Object.assign(canvas, { width: 640, height: 360 });
    const context = canvas.getContext('2d')!;
    // A captured canvas yields a new frame only when something is painted on it. One drawing per
    // 200 ms keeps pace with the five frames a second asked for below.
    setInterval(() => context.fillText(String(Date.now()), Math.random() * 640, 150), 200);
    navigator.mediaDevices.getDisplayMedia = async () => canvas.captureStream(5);
  });

const shareScreen = async (page: Page) => {
  // The replacement has to be in place before the press, which is what makes the app ask for a
  // screen.
  await offerScreen(page);
  await press(page, 'Показать экран');
  await button(page, 'Остановить показ экрана').waitFor();
};

test('two people share their screens: the first one stays in sight, and is enlarged by two taps', async () => {
  await shareScreen(starter);
  await starter.getByText('Вы показываете свой экран').waitFor();
  // Playwright refuses to act on a locator that matches several elements, so measuring and tapping
  // this one also demands that Nikolai sees a single video, even while two people share.
  const screen = nikolai.locator('video');
  await screen.waitFor();
  await shareScreen(maxim);
  const choice = (name: string) => nikolai.getByRole('tab', { name, exact: true, selected: true });
  // Maxim's tab is awaited first: it proves that the second screen has arrived. Only then does it
  // mean something that Anya's is still the selected one.
  await nikolai.getByRole('tab', { name: 'Максим Дроздов' }).waitFor();
  await choice('Аня Верескова').waitFor();

  // A video without a box counts as 0 wide, and rounding keeps fractions of a pixel out of the
  // comparison: 500 before the taps has to become exactly 1000 after them.
  const width = async () => Math.round((await screen.boundingBox())?.width ?? 0);
  const before = await width();
  await screen.dblclick();
  await expect.poll(width).toBe(2 * before);
  // Choosing the other screen also ends the enlargement, so the width has to come back to what it
  // was before.
  await nikolai.getByRole('tab', { name: 'Максим Дроздов' }).click();
  await choice('Максим Дроздов').waitFor();
  await expect.poll(width).toBe(before);

  for (const page of [starter, maxim]) await press(page, 'Остановить показ экрана');
  await screen.waitFor(isGone);
});

/** What the list of participants says of Nikolai. */
const inList = (page: Page, status: RegExp) =>
  page
    .locator('div')
    .filter({ has: button(page, 'Действия: Николай Вересков') })
    .last()
    .getByText(status)
    .waitFor();

const moderate = async (page: Page, name: string, action: string) => {
  await press(page, `Действия: ${name}`);
  await press(page, action);
};

test('whoever began a call mutes, appoints, shows and removes people, and all see it', async () => {
  // Both lists must say that the microphone is on before it is turned off, so that the later
  // status is a change they were told of and not their first state.
  for (const page of [starter, maxim]) {
    await press(page, 'Все участники');
    await inList(page, /микрофон включён/i);
  }

  await moderate(starter, 'Николай Вересков', 'Отключить микрофон');
  for (const page of [starter, maxim]) await inList(page, /микрофон выключен/i);
  // Nikolai's own button now offers to turn the microphone on, so the muting has reached his side,
  // not just the lists of the others.
  await button(nikolai, 'Включить микрофон').waitFor();

  await moderate(starter, 'Максим Дроздов', 'Назначить модератором');
  // Maxim acts here by the right he was given one line above, and the starter then undoes it from
  // another page, which takes a state that both of them share.
  await moderate(maxim, 'Николай Вересков', 'Показать всем');
  await moderate(starter, 'Николай Вересков', 'Не показывать всем');

  await moderate(starter, 'Николай Вересков', 'Удалить из звонка');
  // Removal asks for confirmation, and the warning has to be there before the second press.
  await starter.getByText('Вернуться в этот звонок он не сможет.').waitFor();
  await press(starter, 'Удалить');
  for (const page of [starter, maxim]) {
    await button(page, 'Действия: Николай Вересков').waitFor(isGone);
  }
  const call = nikolai.getByRole('dialog', { name: 'Семья' });
  await call.waitFor(isGone);

  // There is no way back.
  await nikolai.getByText('Семья').first().click();
  await press(nikolai, /Присоединиться/);
  await button(nikolai, 'Отмена').waitFor();
  await press(nikolai, 'Присоединиться');
  // The attempt is over when this step closes. Without the wait the count below, which is read at
  // once, would be 0 even if the call were about to open.
  await button(nikolai, 'Отмена').waitFor(isGone);
  expect(await call.count()).toBe(0);
});
