/*
 * Plays calls between a window of Anya's and one of Maxim's, and checks what both sides show,
 * which devices are on and what the server holds. The two windows are opened before the first
 * test, so the clean-up after a test, which closes only what was opened during it, leaves them
 * alone. The tests therefore run in order and hand the windows on: each has to end with both free
 * of a call, and after a logout or a revoked session the next test opens a new one. A window
 * opened inside a test closes with it.
 */
import type { Page } from 'playwright-core';

import { startApp, type App } from './browser';
import { pressControl } from './callMedia';
import { clockFrom, devicesOn, isOff, watchDevices } from './devices';
import { ANYA, MAXIM } from './people';
import { button, isGone, message, press } from './steps';
import { TestClient } from '../../server/testClient';

let app: App;
/** Anya, with the profile of Maxim in front of her. */
let caller: Page;
let callee: Page;

const DEVICES = { permissions: ['camera', 'microphone'] };

/**
 * The watcher lives in the loaded page, so loading another one loses it and it has to be set up
 * again.
 */
const openCaller = async () => {
  caller = await app.openAs(ANYA, `/user/${MAXIM}`, DEVICES);
  await caller.evaluate(watchDevices);
};
const openCallee = async () => {
  callee = await app.openAs(MAXIM, `/chat/user/${ANYA}`, DEVICES);
  // The chat has to be drawn before a call comes in over it.
  await callee.getByRole('textbox').waitFor();
  await callee.evaluate(watchDevices);
};

beforeAll(async () => {
  app = await startApp();
  await Promise.all([openCaller(), openCallee()]);
});
afterEach(() => {
  // An answer still held by a failed test mustn't hold up the next one.
  app.server.faults.clear();
  // Who is in a call can't be called by the next test.
  app.server.world.calls.clear();
});
afterAll(() => app.close());

/**
 * Matches the button of the large call as well as the longer name in the small one.
 */
const hangUp = (page: Page) => pressControl(page, /^Завершить/);
const chooseMore = async (page: Page, item: string) => {
  await pressControl(page, 'Ещё');
  await press(page, item);
};

/**
 * Resolves when the other side rings. The caller must be where the button is, in the profile or
 * the chat.
 */
const call = async (how: 'Позвонить' | 'Видеозвонок' = 'Позвонить') => {
  await press(caller, how);
  await button(callee, 'Принять').waitFor();
};
/**
 * The running time, such as 0:07, appears when the two are connected. The pattern fits the first
 * minute only.
 */
const isTalking = (page: Page) =>
  page
    .getByRole('dialog')
    .getByText(/^0:\d\d/)
    .waitFor();
/**
 * For the side that didn't end the call: it is told so and closes the notice itself. Afterwards
 * the window is ready for the next call.
 */
const isOver = async (page: Page) => {
  await page.getByText('Звонок завершён').waitFor();
  await press(page, 'Закрыть');
  await page.getByRole('dialog').waitFor(isGone);
};

test('a call is declined, taken back, or answered and ended from either side', async () => {
  await call();
  await callee.getByRole('dialog').getByText('Входящий аудиозвонок').waitFor();
  await caller.getByText('Звонок…').waitFor();
  await press(callee, 'Отклонить');
  await button(callee, 'Отклонить').waitFor(isGone);
  await isOver(caller);

  await call();
  await hangUp(caller);
  await button(callee, 'Принять').waitFor(isGone);

  // Maxim answers both times; what changes is who hangs up. That side's dialog closes by itself,
  // while the other one gets the notice.
  for (const [first, second] of [
    [caller, callee],
    [callee, caller],
  ]) {
    await call();
    await press(callee, 'Принять');
    for (const page of [caller, callee]) await isTalking(page);
    await hangUp(first);
    await first.getByRole('dialog').waitFor(isGone);
    await isOver(second);
  }
});

test('nothing below a call gets the back key, the keyboard or the second of two presses', async () => {
  await callee.getByRole('textbox').fill('Привет');
  await call();
  await callee.keyboard.press('Escape');
  await callee.keyboard.type('!');
  // Even a field that is given the focus by force mustn't get what is typed during the call.
  await callee.getByRole('textbox').focus();
  await callee.keyboard.type('!');
  await button(callee, 'Отклонить').dblclick();
  await callee.getByRole('dialog').waitFor(isGone);
  await isOver(caller);
  const field = callee.getByRole('textbox');
  // Neither exclamation mark got in, the field has no focus, and Escape has not led out of the
  // chat.
  expect(await field.inputValue()).toBe('Привет');
  expect(await field.evaluate((element) => element === document.activeElement)).toBe(false);
  expect(new URL(callee.url()).pathname).toBe(`/chat/user/${ANYA}`);

  // Nor does the button to call back, which lies below the small call.
  await call();
  await press(callee, 'Принять');
  await chooseMore(callee, 'Свернуть звонок');
  await button(callee, 'Завершить звонок').dblclick();
  await isOver(caller);
});

test('a caller who gives up while the answer is under way leaves nobody in a call', async () => {
  await call();
  // The server accepts the call, but Maxim's page doesn't hear of it yet. So Anya is already
  // talking when she hangs up, and the late answer comes for a call that is over.
  app.server.faults.holdAnswers('callAccept');
  await press(callee, 'Принять');
  await isTalking(caller);
  await hangUp(caller);
  await button(callee, 'Принять').waitFor(isGone);
  app.server.faults.releaseAnswers('callAccept');
  // A click gets through only if no dialog lies over the field.
  await callee.getByRole('textbox').click();
  // Without a call in the map, the check below would pass without having looked at anything.
  await expect.poll(() => app.server.world.calls.size).toBeGreaterThan(0);
  expect([...app.server.world.calls.values()].map(({ state }) => state)).not.toContain('active');
});

test('an answer on another device ends the ring on this one', async () => {
  const tablet = await app.openAs(MAXIM, '/', DEVICES);
  await call();
  await press(tablet, 'Принять');
  await button(callee, 'Принять').waitFor(isGone);
  // The call goes on elsewhere, so this window must close without saying that it has ended.
  expect(await callee.getByText('Звонок завершён').count()).toBe(0);
  await hangUp(tablet);
  await isOver(caller);
});

test('one sees oneself while a video call rings, and no camera stays on', async () => {
  await call('Видеозвонок');
  await callee.getByRole('dialog').getByText('Входящий видеозвонок').waitFor();
  // While it rings, the caller's camera is on and the microphone isn't yet. The callee's devices
  // stay off until the call is answered.
  await expect.poll(() => devicesOn(caller)).toEqual(['video']);
  expect(await devicesOn(callee)).toEqual([]);
  await press(callee, 'Отклонить');
  await isOver(caller);
  await isOff(caller);
});

test('during a call the user writes elsewhere, comes back, and logs out in the end', async () => {
  await call();
  await press(callee, 'Принять');
  await chooseMore(caller, 'Открыть чат');
  await caller.getByRole('textbox').fill('Вот ссылка');
  await press(caller, 'Отправить');
  // Attached is enough, because Maxim's call covers the message.
  await message(callee, 'Вот ссылка').waitFor({ state: 'attached' });
  await expect.poll(() => devicesOn(caller)).toEqual(['audio']);
  // The small call lies above the chat's title, not on it.
  for (const item of [/^Максим Дроздов ?в сети/, 'Назад']) await press(caller, item);

  await press(caller, /Вернуться к звонку$/);
  await caller
    .getByRole('dialog')
    .getByText(/^0:\d\d/)
    .waitFor();
  await chooseMore(caller, 'Свернуть звонок');
  // In the profile, whoever calls the same person again comes back, too.
  await press(caller, 'Позвонить');
  await chooseMore(caller, 'Свернуть звонок');
  for (const item of ['Назад', 'Назад']) await press(caller, item);
  await caller.getByRole('tab', { name: 'Звонки' }).click();
  await button(caller, 'Перезвонить').first().waitFor();
  await caller.getByRole('tab', { name: 'Настройки' }).click();
  // Logging out has to end the call as well: Maxim gets the notice, and the devices go off on both
  // sides.
  await press(caller, 'Выйти');
  await caller.waitForURL(/\/phone$/);
  await isOver(callee);
  for (const page of [caller, callee]) await isOff(page);
});

test('an answered call ends a video that is being recorded, and the camera is there afterwards', async () => {
  // Anya has logged out in the test before, so she needs a new window.
  await openCaller();
  await callee.goto(`${app.server.url}/dev/camera`);
  await callee.evaluate(watchDevices);
  await press(callee, 'Открыть камеру');
  await callee.waitForFunction(() => (document.querySelector('video')?.currentTime ?? 0) > 0);
  await callee.getByRole('tab', { name: 'Видео' }).click();
  await press(callee, 'Записать видео');
  await callee.getByText(clockFrom(1)).waitFor();

  await call();
  await press(callee, 'Отклонить');
  await isOver(caller);
  // A declined call leaves the recording running.
  await button(callee, 'Остановить запись').waitFor();

  await call();
  await press(callee, 'Принять');
  // Answering takes the camera from the recording and leaves only the microphone on, for the call.
  await expect.poll(() => devicesOn(callee)).toEqual(['audio']);
  await hangUp(callee);
  // The broken-off video has been kept for review, and from there the camera can be turned on
  // again.
  await press(callee, 'Переснять');
  await expect.poll(() => devicesOn(callee)).toEqual(['video']);
});

test('a session that ends while it rings leaves the login screen free', async () => {
  await Promise.all([openCaller(), callee.goto(app.server.url)]);
  await call();
  // A second session of Maxim's without a window. It ends the others, among them the one that is
  // ringing.
  const tablet = new TestClient(app.server, app.server.tokenFor(MAXIM));
  await tablet.next('start');
  await tablet.ask('revokeOtherSessions');
  await callee.waitForURL(/\/phone$/);
  await callee.getByRole('textbox').click();
  expect(await callee.getByRole('dialog').count()).toBe(0);
  tablet.close();
});

test("with the app out of sight a call rings on the phone's own screen, and is answered there", async () => {
  // Maxim's session was ended by the test before, so both start anew.
  await Promise.all([openCaller(), openCallee()]);
  const uuid = await callee.evaluate(() => {
    // Session storage outlasts the reload below, so the page finds this when it starts.
    sessionStorage.setItem('call-screen', 'yes');
    return localStorage.getItem('device_uuid')!;
  });
  // Runs ahead of the page's own scripts on the next load, so the app is out of sight from its
  // first moment.
  await callee.addInitScript(() => {
    Object.defineProperty(document, 'visibilityState', { value: 'hidden' });
  });
  const { pushDevices } = app.server.world;
  // Deleting gives true only once the device is registered, so this waits for that and removes the
  // entry in one step. What is found after the reload is then sure to be new.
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
  // The ring belongs to the phone's screen here, and the page mustn't show a second one.
  await button(callee, 'Принять').waitFor(isGone);
  await onPhone('answer');
  for (const page of [caller, callee]) await isTalking(page);
  expect(await onPhone('shown')).toBe('connected');
  await onPhone('end');
  await isOver(caller);
});
