// What two people hear and see of each other over the link between their devices.
import type { Page } from 'playwright-core';

import { startApp, type App } from './browser';
import { openForCalls, received, pressControl } from './callMedia';
import { isOff } from './devices';
import { ANYA, MAXIM } from './people';
import { button, press } from './steps';

let app: App;
let caller: Page;
let callee: Page;

const open = (userId: number, path: string) => openForCalls(app, userId, path);

beforeAll(async () => (app = await startApp()));
beforeEach(async () => {
  [caller, callee] = await Promise.all([open(ANYA, `/user/${MAXIM}`), open(MAXIM, '/')]);
});
// Closed windows don't hang up.
afterEach(() => app.server.world.calls.clear());
afterAll(() => app.close());

const talk = async (how: 'Позвонить' | 'Видеозвонок') => {
  await press(caller, how);
  await press(callee, 'Принять');
};

type What = keyof Awaited<ReturnType<typeof received>>;

/** A silent line may crackle where packets are late. */
const TRACE = 0.001;

/** Whether more has come from the other side when so much time has passed. */
const getsMore = async (page: Page, what: What, ms: number) => {
  const before = (await received(page))[what];
  await page.waitForTimeout(ms);
  return (await received(page))[what] > before + TRACE;
};
const starts = (page: Page, what: What) => expect.poll(() => getsMore(page, what, 200)).toBe(true);
/** The made-up microphone beeps twice a second. */
const stops = (page: Page, what: What) => expect.poll(() => getsMore(page, what, 1200)).toBe(false);

const pictures = (page: Page) => page.getByRole('dialog').locator('video');

test('both hear and see each other, as long as each of them wants', async () => {
  await talk('Видеозвонок');
  for (const page of [caller, callee]) {
    await starts(page, 'energy');
    await starts(page, 'frames');
    await expect.poll(() => pictures(page).count()).toBe(2);
  }

  await pressControl(caller, 'Выключить микрофон');
  await stops(callee, 'energy');
  await starts(caller, 'energy');
  await pressControl(caller, 'Включить микрофон');
  await starts(callee, 'energy');

  await pressControl(callee, 'Выключить камеру');
  await stops(caller, 'frames');
  // The place of the other one's picture is empty, and so is one's own.
  for (const page of [caller, callee]) await expect.poll(() => pictures(page).count()).toBe(1);
  await pressControl(callee, 'Включить камеру');
  await starts(caller, 'frames');

  await pressControl(caller, 'Завершить звонок');
  for (const page of [caller, callee]) await isOff(page);
});

test('the talk outlives the connection to the server, and what changes meanwhile arrives later', async () => {
  await talk('Позвонить');
  await starts(caller, 'energy');
  await callee.context().setOffline(true);
  await pressControl(callee, 'Включить камеру');
  await expect.poll(() => pictures(callee).count()).toBe(1);
  await starts(callee, 'energy');
  await starts(caller, 'energy');
  await callee.context().setOffline(false);
  await starts(caller, 'frames');
  await expect.poll(() => pictures(caller).count()).toBe(1);
});

test('who can let nobody hear them takes the other along to the media server', async () => {
  await callee.context().clearPermissions();
  await talk('Позвонить');
  for (const page of [caller, callee]) await page.getByText('SFU (fallback').waitFor();
  await starts(callee, 'energy');
  await pressControl(caller, 'Завершить звонок');
  await button(callee, 'Закрыть').waitFor();
  await isOff(caller);
});
