/*
 * Plays one long story between two pages of one app: a sender whose uploads, connection and
 * answers are broken in turn, and a receiver who must still get everything once and in order. A
 * recorder running inside the sender's page notes each change in the album's row, and the test
 * reads its notes at the very end. The faults belong to the shared server, so they are cleared
 * after each test.
 */
import type { Page } from 'playwright-core';

import { startApp, type App } from './browser';
import { ANYA, MAXIM } from './people';
import { button, isGone, message, press } from './steps';

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());
afterEach(() => app.server.faults.clear());

const openSheet = async (page: Page) => {
  await press(page, 'Вложение');
  const sheet = page.getByRole('dialog', { name: 'Вложение' });
  await sheet.getByRole('checkbox').first().waitFor();
  return sheet;
};

/** How the row looks from now on: a new line for each change of its element, its height or its pictures. */
const watchRow = (page: Page, text: string) =>
  page.evaluate((caption) => {
    const looks: string[] = [];
    // Elements keep their place here for good, so a row that is rebuilt shows up as "rows 1"
    // instead of "rows 0", and a doubled one as "rows 0,1".
    const rows: Element[] = [];
    const look = () => {
      const found = Array.from(document.querySelectorAll('[id^=zl-msg-]')).filter((row) =>
        row.textContent?.includes(caption),
      );
      for (const row of found) if (!rows.includes(row)) rows.push(row);
      const [row] = found;
      const pictures = row ? Array.from(row.querySelectorAll('img')) : [];
      // A picture that failed to load is complete, too; only its width of 0 tells it apart.
      const shown = pictures.filter(({ complete, naturalWidth }) => complete && naturalWidth > 0);
      const places = found.map((one) => rows.indexOf(one)).join();
      const line = `rows ${places}, ${row?.clientHeight} high, ${shown.length} pictures`;
      if (looks.at(-1) !== line) looks.push(line);
      requestAnimationFrame(look);
    };
    // The first look is taken before evaluate returns, so what is pressed next can't slip by
    // unseen.
    look();
    Object.assign(window, { looks });
  }, text);

const looks = (page: Page) => page.evaluate(() => (window as { looks?: string[] }).looks);

test('an album on a bad line stays as it is from the tap to the last tick, and arrives in order', async () => {
  const { faults } = app.server;
  const [anya, maxim] = await Promise.all([
    app.openAs(ANYA, `/chat/user/${MAXIM}`),
    app.openAs(MAXIM, `/chat/user/${ANYA}`),
  ]);
  faults.holdVideos();
  faults.delayUploads(600_000);
  const sheet = await openSheet(anya);
  for (let i = 0; i < 10; i++) await sheet.getByRole('checkbox').nth(i).click();
  await sheet.getByRole('textbox', { name: 'Подпись' }).fill('Альбом');
  await press(anya, 'Отправить');
  await sheet.waitFor(isGone);
  const field = anya.getByRole('textbox', { name: 'Сообщение' });
  await field.fill('Как вам?');
  await anya.keyboard.press('Enter');
  await message(anya, 'Как вам?').waitFor();

  // One of the ten is taken out, which is why nine are expected below.
  await button(anya, 'Отменить загрузку').last().click();
  // Set before the delay goes, or the next photo could get through unrefused.
  faults.refuseNextPhoto();
  faults.delayUploads(0);
  await button(anya, 'Повторить загрузку').waitFor();
  faults.cut(ANYA);
  await watchRow(anya, 'Альбом');
  faults.dropAnswers('message', 1);
  await press(anya, 'Повторить загрузку');
  await message(maxim, 'Альбом').waitFor();
  faults.cut(ANYA);
  await message(maxim, 'Как вам?').waitFor();
  faults.releaseVideos();

  await button(maxim, /^Открыть .* 9 из 9$/).waitFor();
  const [album, text] = await Promise.all(
    ['Альбом', 'Как вам?'].map((words) => message(maxim, words).boundingBox()),
  );
  // The smaller y is the higher one on the screen: the album stands above the text, although the
  // text had no uploads to wait for.
  expect(album!.y).toBeLessThan(text!.y);
  expect(await message(maxim, 'Альбом').count()).toBe(1);
  // A single line means that nothing changed in any frame watched: one element, one height, all
  // nine pictures.
  expect(await looks(anya)).toEqual([expect.stringMatching(/^rows 0, \d+ high, 9 pictures$/)]);
});
