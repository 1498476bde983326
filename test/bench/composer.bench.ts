// What a key costs while a long text is written in a long chat, beside a bare text field on the same page.
import type { Page } from 'playwright-core';

import { fillChat } from './longChat';
import { slowedDown } from './slowedDown';
import { report } from './table';
import { watchWork } from './work';
import { startApp, type App } from '../browser/browser';
import { ANYA, MAXIM } from '../browser/people';
import { button, press } from '../browser/steps';

const MESSAGES = 10_000;
const ROUNDS = 3;
const KEYS = 36;
/**
 * It has 36 characters, so 120 of them make 4,320, enough for the cut at 3,946. Three rounds of 36
 * keys then bring the text to 4,054, with 4,000 halfway.
 */
const SENTENCE = 'Встречаемся у входа, билеты у меня. ';
/** 4,000 characters, less half of what is typed. */
const TEXT = SENTENCE.repeat(120).slice(0, 4000 - (ROUNDS * KEYS) / 2);

/**
 * One sentence has 65 characters, so 1,600 make 104,000 before the cut. About 1,540 links remain.
 */
const LONG_TEXT = 'Вот карта: https://example.org/karty/tihoe?x=1, а билеты у меня. '
  .repeat(1600)
  .slice(0, 100_000);

let app: App;
let page: Page;

/** As wide as the composer's and with its letters, so that the browser has the same lines to lay out. */
const addBareField = () => {
  // This function runs inside the page and can't use anything from this module. The composer must
  // be there already, as its computed style is copied.
  const field = document.createElement('textarea');
  const model = document.querySelector('[id^="zl-composer-input"]')!;
  const { font, lineHeight, width } = getComputedStyle(model);
  Object.assign(field.style, { font, lineHeight, width, height: '100px' });
  // A fixed position keeps the field out of the flow, so it doesn't move the app's own layout.
  Object.assign(field.style, { position: 'fixed', top: '100px', left: '0' });
  // bothFields finds the field by this name.
  field.ariaLabel = 'Простое поле';
  document.body.append(field);
};

/** React tells its developer tools each time that it has drawn something; this listens in their place. */
const countDrawings = () => {
  // React looks for the hook while it loads, so this has to be in place before the app's scripts
  // run.
  const nothing = () => {};
  const counted = { drawings: 0 };
  Object.assign(window, {
    counted,
    __REACT_DEVTOOLS_GLOBAL_HOOK__: {
      supportsFiber: true,
      inject: () => 1,
      // It is called once per commit, however many components were drawn in it.
      onCommitFiberRoot: () => (counted.drawings += 1),
      onCommitFiberUnmount: nothing,
      onPostCommitFiberRoot: nothing,
    },
  });
};

const drawings = () =>
  page.evaluate(() => (window as unknown as { counted: { drawings: number } }).counted.drawings);

const openChat = async () => {
  await press(page, /^Максим Дроздов/);
  await page.getByRole('textbox', { name: 'Сообщение' }).waitFor();
};

beforeAll(async () => {
  app = await startApp();
  fillChat(app.server, MAXIM, MESSAGES);
  page = await app.openAs(ANYA);
  // This takes effect with the next load only. The reload also closes whatever was open, so the
  // chat is opened after it, and the bare field is added last.
  await page.addInitScript(countDrawings);
  await page.reload();
  await openChat();
  await page.locator('[id^=zl-msg-]').first().waitFor();
  await page.evaluate(addBareField);
  // If the hook were never called, the tests below would report zero drawings and look perfect.
  expect(await drawings(), 'the count works').toBeGreaterThan(0);
}, 300_000);

afterAll(() => app.close());

/**
 * The order matters: the tests take the first as the bare field and the second as the composer.
 */
const bothFields = () =>
  ['Простое поле', 'Сообщение'].map((name) => page.getByRole('textbox', { name, exact: true }));

test('a key in a text of 4,000 characters, in a chat of 10,000 messages', async () => {
  const busyTime = await watchWork(page);
  const fields = bothFields();
  for (const field of fields) await field.fill(TEXT);
  await page.waitForTimeout(3000);

  // They take turns, and the calmest round counts.
  const best = fields.map(() => Infinity);
  // For the time the best round counts, for the drawings the worst, over both fields.
  let mostDrawings = 0;
  await slowedDown(page, async () => {
    for (let round = 0; round < ROUNDS; round++) {
      for (const [i, field] of fields.entries()) {
        // Pressing a key on the field also moves the focus there, and keyboard.type writes
        // wherever the focus is.
        await field.press('End');
        await page.waitForTimeout(2500);
        // The drawings are read before the clock starts and again after it stops, so that asking
        // for them isn't counted as work of the keys.
        const drawn = await drawings();
        const start = await busyTime();
        await page.keyboard.type('а'.repeat(KEYS), { delay: 50 });
        // Busy time is in seconds: 0.18 for 36 keys would be 0.005 a key, reported as 5 ms.
        best[i] = Math.min(best[i], ((await busyTime()) - start) / KEYS);
        mostDrawings = Math.max(mostDrawings, (await drawings()) - drawn);
      }
    }
  });
  const [bare, composer] = best;
  report(`drawings while ${KEYS} keys are pressed`, mostDrawings, 'drawings', KEYS / 4);
  report('a key in a bare text field', bare * 1000, 'ms');
  report('a key in the composer', composer * 1000, 'ms');
  report('the composer beside the bare field', composer / bare, 'times', 2);
});

test('100,000 characters with links are pasted, and written on', async () => {
  const busyTime = await watchWork(page);
  const costs = { paste: [Infinity, Infinity], key: [Infinity, Infinity] };
  const costOf = async (step: () => Promise<unknown>) => {
    const start = await busyTime();
    await step();
    // The wait is part of the measured span, so work that a step puts off for up to two seconds is
    // counted as well.
    await page.waitForTimeout(2000);
    return (await busyTime()) - start;
  };
  // The waits alone take 6 seconds a field, so a minute for five rounds with two fields; hence the
  // longer timeout.
  for (let round = 0; round < 5; round++) {
    for (const [i, field] of bothFields().entries()) {
      // The send button is there already.
      await field.fill('а');
      await page.waitForTimeout(2000);
      costs.paste[i] = Math.min(costs.paste[i], await costOf(() => field.fill(LONG_TEXT)));
      // Done before the measured key, so that its own cost stays out.
      await field.press('End');
      costs.key[i] = Math.min(costs.key[i], await costOf(() => page.keyboard.type('а')));
      // Each round has to start from a short text again, and the other field is measured without
      // this one's 100,000 characters.
      await field.fill('');
    }
  }
  for (const [what, [bare, composer]] of Object.entries(costs)) {
    report(`${what}, 100,000 characters: bare field`, bare * 1000, 'ms');
    report(`${what}, 100,000 characters: composer`, composer * 1000, 'ms');
    report(`${what}, 100,000 characters: one beside the other`, composer / bare, 'times', 1.7);
  }
}, 120_000);

test('a key while photos wait above the text', async () => {
  const [bare, composer] = bothFields();
  // The tests above need this field, so this one has to stay last.
  await bare.evaluate((field) => field.remove());
  await press(page, 'Вложение');
  await press(page, 'Фото');
  await page.getByRole('dialog', { name: 'Просмотр' }).waitFor();
  // The app itself leaves the chat, which keeps the photo; the browser's own button would cancel the preview.
  await page.evaluate(() => window.history.go(-1));
  await openChat();
  // The button belongs to the waiting photo; without it the keys would be counted with nothing
  // above the text.
  await button(page, 'Убрать').waitFor();
  // Filling also focuses the composer, which the typing below relies on.
  await composer.fill(TEXT);
  await page.waitForTimeout(3000);
  const drawn = await drawings();
  await page.keyboard.type('а'.repeat(KEYS), { delay: 50 });
  const count = (await drawings()) - drawn;
  report(`drawings while ${KEYS} keys are pressed below a photo`, count, 'drawings', KEYS / 4);
}, 60_000);
