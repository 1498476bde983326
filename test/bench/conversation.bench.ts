// A chat as people use it: 10,000 messages in a browser, on a slow processor.
import { execFileSync } from 'node:child_process';

import type { Page } from 'playwright-core';

import { countDrawnRows, takeDrawnRows } from './drawnRows';
import { measureScrolling } from './scrolling';
import { slowedDown } from './slowedDown';
import { printTable, report } from './table';
import { messageRecord } from '../../server/world/views';
import { startApp, type App } from '../browser/browser';
import { choose, press } from '../browser/steps';

const ME = 1;
const ELENA = 3;
const MESSAGES = 10_000;
const ROW = '[id^="zl-msg-"]';
const BACK_THROUGH_TIME = { distances: [4000, -4000, 4000], by: 'finger' } as const;
const FRAME_MS = 1000 / 60;

const WORDS =
  'доброе утро мама звонила просила купить хлеб и что-нибудь к чаю а ещё забрать посылку до шести'.split(
    ' ',
  );
/** Of one to sixty words, the same in each run. */
const textOf = (i: number) =>
  Array.from({ length: 1 + ((i * 7919) % 60) }, (_, k) => WORDS[(i * 31 + k * k) % WORDS.length]);

let app: App;
let page: Page;

/** All at once: what the page then holds is the same as after 200 pages. */
const fill = ({ world, faults }: App['server']) => {
  const chat = world.openChat(ME, { chatId: ELENA, chatType: 'user' })!;
  const start = Math.floor(Date.now() / 1000) - MESSAGES * 600;
  const messages = Array.from({ length: MESSAGES }, (_, i) =>
    world.write(chat, {
      from: i % 3 ? ELENA : ME,
      text: textOf(i).join(' '),
      date: start + i * 600,
    }),
  );
  faults.answerNext(
    'getChatHistory',
    messages.map((message) => messageRecord(message, ME)),
  );
};

const openChat = () => page.getByRole('button', { name: /Елена Верескова/ }).click();

beforeAll(async () => {
  execFileSync('script/page', { stdio: 'inherit' });
  app = await startApp();
  fill(app.server);
  page = await app.openAs(ME, '/', { hasTouch: true });
  await countDrawnRows(page);
  await page.reload();
  await openChat();
  await page.locator(ROW).first().waitFor();
  await page.waitForTimeout(3000);
}, 300_000);

afterAll(async () => {
  await app.close();
  printTable();
});

test('a new message draws no old one again', async () => {
  await takeDrawnRows(page);
  const { id } = app.server.say(ELENA, { chatId: ME, chatType: 'user' }, 'Я уже здесь');
  await page.locator(ROW).getByText('Я уже здесь').waitFor();
  await page.waitForTimeout(1000);
  const old = (await takeDrawnRows(page)).filter((row) => typeof row === 'number' && row !== id);
  report('one new message: old messages drawn', old.length, 'rows', 1);
});

test('selecting a message draws no bubble again', async () => {
  await choose(page, 'Я уже здесь', 'Выбрать');
  const boxes = page.getByRole('checkbox');
  await boxes.first().waitFor();
  await page.waitForTimeout(1000);
  await takeDrawnRows(page);
  await boxes.nth(1).click();
  await expect.poll(() => page.getByRole('checkbox', { checked: true }).count()).toBe(2);
  const drawn = await takeDrawnRows(page);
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
  await noBlur.evaluate((style) => (style as Element).remove());

  const plain = await app.open('/dev/timeline', { hasTouch: true });
  await plain.getByRole('listitem').first().waitFor();
  const plainRows = { row: '[role=listitem]', rowsAt: [300, 800] };
  await measureScrolling(plain, 'plain texts', { ...BACK_THROUGH_TIME, ...plainRows });
  await plain.close();
});

/** From the tap on: when the chat's screen was there, and when its messages. */
const watchOpening = (row: string) => {
  const times = { tap: 0, screen: 0, messages: 0 };
  Object.assign(window, { times });
  const look = () => {
    const now = performance.now() - times.tap;
    if (document.querySelector('[role=textbox], textarea')) times.screen ||= now;
    if (document.querySelector(row)) times.messages ||= now;
    if (!times.screen || !times.messages) requestAnimationFrame(look);
  };
  const begin = () => {
    times.tap = performance.now();
    requestAnimationFrame(look);
  };
  addEventListener('click', begin, { capture: true, once: true });
};

test('a chat that is in the store opens with its messages', async () => {
  await page.goBack();
  await page.locator(ROW).first().waitFor({ state: 'detached' });
  const times = await slowedDown(page, async () => {
    await page.evaluate(watchOpening, ROW);
    await openChat();
    await page.waitForTimeout(3000);
    return page.evaluate(
      () => (window as unknown as { times: Record<'screen' | 'messages', number> }).times,
    );
  });
  report('from the tap to the messages', times.messages, 'ms');
  report('messages after the screen', times.messages - times.screen, 'ms', FRAME_MS);
});
