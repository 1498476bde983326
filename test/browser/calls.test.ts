import type { Page } from 'playwright-core';

import { startApp, type App } from './browser';
import { devicesOn, isOff, watchDevices } from './devices';
import { ANYA, MAXIM } from './people';
import { button, isGone, press } from './steps';

let app: App;
/** Anya, with the profile of Maxim in front of her. */
let caller: Page;
let callee: Page;

const DEVICES = { permissions: ['camera', 'microphone'] };

beforeAll(async () => (app = await startApp()));
beforeEach(async () => {
  [caller, callee] = await Promise.all([
    app.openAs(ANYA, `/user/${MAXIM}`, DEVICES),
    app.openAs(MAXIM, `/chat/user/${ANYA}`, DEVICES),
  ]);
  for (const page of [caller, callee]) await page.evaluate(watchDevices);
  await callee.getByRole('textbox').waitFor();
});
afterEach(() => app.server.faults.clear());
afterAll(() => app.close());

const HANG_UP = /^Завершить/;

const call = async (how: 'Позвонить' | 'Видеозвонок' = 'Позвонить') => {
  await press(caller, how);
  await button(callee, 'Принять').waitFor();
};
/** Earlier calls stand with theirs in the chat. */
const clock = (page: Page) => page.getByRole('dialog').getByText(/^0:\d\d/);
const isOver = async (page: Page) => {
  await page.getByText('Звонок завершён').waitFor();
  await press(page, 'Закрыть');
  await page.getByRole('dialog').waitFor(isGone);
};

test('a call is declined, taken back, or answered and ended from either side', async () => {
  await call();
  await callee.getByText('Входящий аудиозвонок').waitFor();
  await caller.getByText('Звонок…').waitFor();
  await press(callee, 'Отклонить');
  await button(callee, 'Отклонить').waitFor(isGone);
  await isOver(caller);

  await call();
  await press(caller, HANG_UP);
  await button(callee, 'Принять').waitFor(isGone);

  for (const [first, second] of [
    [caller, callee],
    [callee, caller],
  ]) {
    await call();
    await press(callee, 'Принять');
    for (const page of [caller, callee]) await clock(page).waitFor();
    await press(first, HANG_UP);
    await first.getByRole('dialog').waitFor(isGone);
    await isOver(second);
  }
});

test('an answer on another device ends the ring on this one', async () => {
  const tablet = await app.openAs(MAXIM, '/', DEVICES);
  await call();
  await press(tablet, 'Принять');
  await button(callee, 'Принять').waitFor(isGone);
  expect(await callee.getByText('Звонок завершён').count()).toBe(0);
  await press(tablet, HANG_UP);
  await isOver(caller);
});

test('a caller who gives up while the answer is under way leaves nobody in a call', async () => {
  await call();
  app.server.faults.holdAnswers('callAccept');
  await press(callee, 'Принять');
  await clock(caller).waitFor();
  await press(caller, HANG_UP);
  await button(callee, 'Принять').waitFor(isGone);
  app.server.faults.releaseAnswers('callAccept');
  await callee.getByRole('textbox').click();
  await expect.poll(() => app.server.world.calls.size).toBeGreaterThan(0);
  expect([...app.server.world.calls.values()].map(({ state }) => state)).not.toContain('active');
});

test('nothing below a call gets the back key, the keyboard or the second of two presses', async () => {
  await callee.getByRole('textbox').fill('Привет');
  await call();
  await callee.keyboard.press('Escape');
  await callee.keyboard.type('!');
  await callee.getByRole('textbox').focus();
  await callee.keyboard.type('!');
  await button(callee, 'Отклонить').dblclick();
  await callee.getByRole('dialog').waitFor(isGone);
  const field = callee.getByRole('textbox');
  expect(await field.inputValue()).toBe('Привет');
  expect(await field.evaluate((element) => element === document.activeElement)).toBe(false);
  expect(new URL(callee.url()).pathname).toBe(`/chat/user/${ANYA}`);
});

test('one sees oneself while a video call rings, and no camera stays on', async () => {
  await call('Видеозвонок');
  await callee.getByText('Входящий видеозвонок').waitFor();
  await expect.poll(() => devicesOn(caller)).toEqual(['video']);
  expect(await devicesOn(callee)).toEqual([]);
  await press(callee, 'Отклонить');
  await isOver(caller);
  await isOff(caller);
});

test("with the app out of sight a call rings on the phone's own screen, and is answered there", async () => {
  const uuid = await callee.evaluate(() => {
    sessionStorage.setItem('call-screen', 'yes');
    return localStorage.getItem('device_uuid')!;
  });
  await callee.addInitScript(() => {
    Object.defineProperty(document, 'visibilityState', { value: 'hidden' });
  });
  const { pushDevices } = app.server.world;
  await expect.poll(() => pushDevices.delete(uuid)).toBe(true);
  await callee.reload();
  await expect.poll(() => pushDevices.get(uuid)?.deviceToken).toBeTruthy();
  // The app asks for it a few seconds later.
  pushDevices.get(uuid)!.receiver = MAXIM;

  /** Does something there, and tells how the call stands. */
  const onPhone = (act: 'shown' | 'answer' | 'end') =>
    callee.evaluate((name) => {
      const { phone } = globalThis as unknown as {
        phone: { calls: Record<typeof name, () => { status: string } | null> };
      };
      return phone.calls[name]()?.status;
    }, act);
  await press(caller, 'Позвонить');
  await expect.poll(() => onPhone('shown')).toBe('ringing');
  await button(callee, 'Принять').waitFor(isGone);
  await onPhone('answer');
  for (const page of [caller, callee]) await clock(page).waitFor();
  expect(await onPhone('shown')).toBe('connected');
  await onPhone('end');
  await isOver(caller);
});
