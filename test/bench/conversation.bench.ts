// A chat as people use it: 10,000 messages in a browser, on a slow processor.
import type { Page } from 'playwright-core';

import { countDrawnRows, takeDrawnRows } from './drawnRows';
import { fillChat } from './longChat';
import { measureScrolling } from './scrolling';
import { slowedDown } from './slowedDown';
import { report } from './table';
import { startApp, type App } from '../browser/browser';
import { ANYA, ELENA } from '../browser/people';
import { choose, press } from '../browser/steps';

const MESSAGES = 10_000;
const ROW = '[id^="zl-msg-"]';
/**
 * Back, forth and back again, the same for the chat and the plain list, or their numbers couldn't
 * be compared.
 */
const BACK_THROUGH_TIME = { distances: [4000, -4000, 4000], by: 'finger' } as const;
const FRAME_MS = 1000 / 60;

let app: App;
/**
 * The tests share this page and run in order, so each leaves the chat usable for the next: the
 * field empty, the selection cancelled, the blur restored.
 */
let page: Page;

const openChat = () => page.getByRole('button', { name: /Елена Верескова/ }).click();

beforeAll(async () => {
  app = await startApp();
  fillChat(app.server, ELENA, MESSAGES);
  page = await app.openAs(ANYA, '/', { hasTouch: true });
  // Only a document loaded after this call has the listener, so the chat is opened after the
  // reload.
  await countDrawnRows(page);
  await page.reload();
  await openChat();
  await page.locator(ROW).first().waitFor();
  await page.waitForTimeout(3000);
}, 300_000);

afterAll(() => app.close());

test('a new message draws no old one again', async () => {
  await takeDrawnRows(page);
  const { id } = app.server.say(ELENA, { chatId: ANYA, chatType: 'user' }, 'Я уже здесь');
  await page.locator(ROW).getByText('Я уже здесь').waitFor();
  await page.waitForTimeout(1000);
  // Numbers are the ids of message rows; chat keys, bubbles and places are strings and fall out
  // here. The new message may be drawn, so its id is left out.
  const old = (await takeDrawnRows(page)).filter((row) => typeof row === 'number' && row !== id);
  report('one new message: old messages drawn', old.length, 'rows', 1);
});

test('a text that grows line by line draws no message again', async () => {
  const field = page.getByRole('textbox', { name: 'Сообщение' });
  // The first letters change more than the height, so they are typed and their drawings dropped
  // before the measured step, which only adds lines.
  await field.fill('Привет');
  await page.waitForTimeout(1000);
  await takeDrawnRows(page);
  await field.fill('Привет\n\n\nПока');
  await page.waitForTimeout(1000);
  const drawn = (await takeDrawnRows(page)).filter((row) => String(row).startsWith('place'));
  report('three more lines of text: messages drawn', drawn.length, 'rows', 1);
  await field.fill('');
});

test('selecting a message draws no bubble again', async () => {
  app.server.say(ELENA, { chatId: ANYA, chatType: 'user' }, 'Выбери меня');
  await choose(page, 'Выбери меня', 'Выбрать');
  const boxes = page.getByRole('checkbox');
  await boxes.first().waitFor();
  await page.waitForTimeout(1000);
  // Entering the selection touches the whole screen; that is dropped, so only the second choice is
  // counted.
  await takeDrawnRows(page);
  // The box must be one that isn't checked yet: a click on the chosen message would bring the
  // count to 0, not 2.
  await boxes.nth(1).click();
  await expect.poll(() => page.getByRole('checkbox', { checked: true }).count()).toBe(2);
  const drawn = await takeDrawnRows(page);
  // Rows may be drawn again for their checkboxes; what must stay as it was is the bubble inside.
  const bubbles = drawn.filter((row) => String(row).startsWith('bubble'));
  report('one more message selected: bubbles drawn', bubbles.length, 'bubbles', 1);
  await press(page, 'Отменить выбор');
});

test('scrolling fast, beside a list of plain texts', async () => {
  const rows = { row: ROW, rowsAt: [200, 700] };
  await measureScrolling(page, 'messages', { ...BACK_THROUGH_TIME, ...rows });
  // Without a graphics card the processor draws the frosted bars, which hides what the rows cost.
  const noBlur = await page.addStyleTag({ content: '* { backdrop-filter: none !important }' });
  await measureScrolling(page, 'messages without blur', { ...BACK_THROUGH_TIME, ...rows });
  // Gives the page its blur back for the test that follows.
  await noBlur.evaluate((style) => (style as Element).remove());

  const plain = await app.open('/dev/invertedList', { hasTouch: true });
  await plain.getByRole('listitem').first().waitFor();
  const plainRows = { row: '[role=listitem]', rowsAt: [300, 800] };
  await measureScrolling(plain, 'plain texts', { ...BACK_THROUGH_TIME, ...plainRows });
  await plain.close();
});

/** From the tap on: when the chat's screen was there, and when its messages. */
const watchOpening = (row: string) => {
  // Zero means "not seen yet". The object is shared with window, where the test reads it once both
  // times are filled in.
  const times = { tap: 0, screen: 0, messages: 0 };
  Object.assign(window, { times });
  const look = () => {
    const now = performance.now() - times.tap;
    // ||= keeps the first time only. If the field and the messages turn up in the same frame, both
    // get the same number and their difference is 0.
    if (document.querySelector('[role=textbox], textarea')) times.screen ||= now;
    if (document.querySelector(row)) times.messages ||= now;
    // Looks once per frame until both were found, so the times are exact to about a frame.
    if (!times.screen || !times.messages) requestAnimationFrame(look);
  };
  const begin = () => {
    times.tap = performance.now();
    requestAnimationFrame(look);
  };
  // Capturing on the window comes before the app's own click handlers, so their work is included.
  // With once, later clicks don't restart the clock.
  addEventListener('click', begin, { capture: true, once: true });
};

test('a chat that is in the store opens with its messages', async () => {
  await page.goBack();
  // Rows left from the open chat would be found in the first frame and make the opening look
  // instant.
  await page.locator(ROW).first().waitFor({ state: 'detached' });
  const times = await slowedDown(page, async () => {
    // The listener has to be there before the tap. ROW is handed over because the function runs in
    // the page.
    await page.evaluate(watchOpening, ROW);
    await openChat();
    await page.waitForTimeout(3000);
    return page.evaluate(
      () => (window as unknown as { times: Record<'screen' | 'messages', number> }).times,
    );
  });
  report('from the tap to the messages', times.messages, 'ms');
  // One frame is the measure: messages that come with the screen give 0, those a frame later about
  // 17 ms.
  report('messages after the screen', times.messages - times.screen, 'ms', FRAME_MS);
});
