// The chat list as people use it: 1,000 chats in a browser, scrolled on a slow processor.
import { execFileSync } from 'node:child_process';

import type { Page } from 'playwright-core';

import { portraitsOf } from '../../server/media';
import { newPerson } from '../../server/session/accounts';
import { startApp, type App } from '../browser/browser';
import { countDrawnRows, takeDrawnRows } from './drawnRows';
import { printTable, report } from './table';

const ME = 1;
const CHATS = 1000;
const FIRST_ID = 50_000;
const SLOWDOWN = 4;
const FRAMES = 'disabled-by-default-devtools.timeline.frame';

interface TraceEvent {
  name: string;
  args: { hasPartialUpdate?: boolean };
}

let app: App;
let page: Page;

const fill = ({ world }: App['server']) => {
  const date = Math.floor(Date.now() / 1000);
  for (let i = 0; i < CHATS; i++) {
    const id = FIRST_ID + i;
    const { avatar } = portraitsOf('person', 1 + (i % 9));
    world.people.set(id, newPerson({ id, name: `Собеседник ${i}`, avatar, online: i % 3 === 0 }));
    const chat = world.openChat(ME, { chatId: id, chatType: 'user' })!;
    world.write(chat, { from: id, text: `Встречаемся у входа в ${i % 24} часов.`, date });
  }
};

const send = (person: number) =>
  app.server.say(FIRST_ID + person, { chatId: ME, chatType: 'user' }, 'Я уже здесь');

/** Adds up how long a part of the list was empty because its rows weren't drawn yet. */
const watchForGaps = () => {
  const sums = { all: 0, empty: 0 };
  let last = performance.now();
  const look = () => {
    const now = performance.now();
    const isRow = (y: number) => document.elementFromPoint(200, y)?.closest('[role=button]');
    sums.all += now - last;
    if (!isRow(200) || !isRow(700)) sums.empty += now - last;
    last = now;
    requestAnimationFrame(look);
  };
  requestAnimationFrame(look);
  Object.assign(window, { gaps: sums });
};

beforeAll(async () => {
  execFileSync('script/page', { stdio: 'inherit' });
  app = await startApp();
  fill(app.server);
  const session = { name: 'secure:auth_jwt', value: app.server.tokenFor(ME) };
  const origins = [{ origin: app.server.url, localStorage: [session] }];
  page = await app.open('/', { storageState: { cookies: [], origins } });
  await countDrawnRows(page);
  await page.reload();
  await page.getByText(`Собеседник ${CHATS - 1}`).waitFor();
  await page.waitForTimeout(3000);
}, 300_000);

afterAll(async () => {
  await app.close();
  printTable();
});

test('one new message draws one row', async () => {
  for (const [where, person] of [
    ['on the screen', CHATS - 5],
    ['far down', 5],
  ] as const) {
    await takeDrawnRows(page);
    send(person);
    await page.waitForTimeout(1000);
    report(`one new message in a chat ${where}: rows drawn`, await takeDrawnRows(page), 'rows', 2);
  }
});

test.each([
  ['scrolling on a slow processor', 0],
  ['the same while 30 messages a second arrive', 30],
])('%s', async (what, messages) => {
  const cdp = await page.context().newCDPSession(page);
  const browser = page.context().browser()!;
  await cdp.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
  await page.evaluate(watchForGaps);
  await browser.startTracing(page, { categories: [FRAMES] });
  const timer =
    messages && setInterval(() => send(Math.floor(Math.random() * CHATS)), 1000 / messages);
  for (const yDistance of [-4000, -4000, 4000, -4000]) {
    const gesture = { x: 200, y: 500, yDistance, speed: 4000 };
    await cdp.send('Input.synthesizeScrollGesture', { ...gesture, gestureSourceType: 'mouse' });
  }
  clearInterval(timer || undefined);
  const trace = JSON.parse((await browser.stopTracing()).toString());
  const gaps = await page.evaluate(
    () => (window as unknown as { gaps: { all: number; empty: number } }).gaps,
  );
  await cdp.send('Emulation.setCPUThrottlingRate', { rate: 1 });

  const events: TraceEvent[] = trace.traceEvents;
  const frames = events.filter(({ name }) => name === 'BeginFrame').length;
  // A partial one showed the list further on, with something else on the page a frame late.
  const dropped = events.filter(
    ({ name, args }) => name === 'DroppedFrame' && !args.hasPartialUpdate,
  ).length;
  report(`${what}: dropped frames`, dropped, `of ${frames}`);
  report(`${what}: part of the list empty`, (100 * gaps.empty) / gaps.all, '% of the time');
});
