/*
 * Records voice messages by holding, locking, keyboard and bare clicks, and checks that each take
 * is sent, dropped or kept as it should be and that the microphone is let go. `openChat` prepares
 * a page by installing the watcher that `devicesOn` and `isOff` need, so it has to run before the
 * first recording. The tests share one app and its sent messages: the first one expects a single
 * audio in all, and later ones count from where they start.
 */
import type { Page } from 'playwright-core';

import { startApp, type App } from './browser';
import { devicesOn, isOff, LEAST_TAKE_MS, playSlowly, sentMedia, watchDevices } from './devices';
import { ANYA, ELENA, MAXIM, NIKOLAI } from './people';
import { button, choose, drag, isGone, press } from './steps';
import { HELD, hold, IDLE, lock, LOCKED, middleOf, slide, untilClock } from './voiceTake';
import { forwardsOf } from '../../server/world/forwards';

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());

/**
 * An empty list of permissions gives a page whose microphone is refused. The watcher lives in the
 * loaded document, so tests move between chats inside the app and don't reload.
 */
const openChat = async (friend: number, permissions = ['microphone']) => {
  const page = await app.openAs(ANYA, `/chat/user/${friend}`, { permissions });
  await page.evaluate(watchDevices);
  await button(page, IDLE).waitFor();
  return page;
};

const sentAudio = () => sentMedia(app, 'audio');

const turnTo = (page: Page, value: 'hidden' | 'visible') =>
  page.evaluate((value) => {
    // `visibilityState` can't be assigned, so a property on the document itself hides the
    // inherited one. It must be configurable, or the second call would throw when it changes the
    // value. The event is sent by hand since the page never really goes out of sight.
    Object.defineProperty(document, 'visibilityState', { value, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  }, value);

test('hold, slide away; hold, lock, listen, cut, send: and the other one hears it', async () => {
  const friend = await app.openAs(MAXIM, '/chat/user/1');
  const page = await openChat(MAXIM);

  const at = await hold(page);
  expect(await devicesOn(page)).toEqual(['audio']);
  // The button stays, what is drawn on it follows the finger.
  const circle = button(page, HELD).locator('> div');
  // The slide to the left goes on until the drawn circle is more than 115 pixels from where the
  // button was pressed. That drops the take, and the microphone must be off as well.
  await slide(page, at, [-1, 0], async () => (await middleOf(circle)).x < at.x - 115);
  await button(page, IDLE).waitFor();
  await isOff(page);

  await lock(page);
  await untilClock(page, 3);
  await press(page, 'Пауза — остановить запись');
  // Slow playback keeps the pause button on the screen long enough to be pressed.
  await page.evaluate(playSlowly);
  await press(page, 'Прослушать запись');
  await press(page, 'Пауза');
  await isOff(page);
  const handle = (await page.getByLabel('Начало отрезка').boundingBox())!;
  // A point 16 pixels inside the handle's box, so that the press takes hold of the handle and not
  // of its edge.
  await page.mouse.move(handle.x + 16, handle.y + 16);
  await page.mouse.down();
  // 400 pixels is further than the start can go, so it stops where the shortest piece is left.
  // That is why the duration below is exactly `LEAST_TAKE_MS`, although the clock had reached 3.
  await drag(page, { x: handle.x + 16, y: handle.y + 16 }, [400, 0]);
  await page.mouse.up();
  await press(page, 'Отправить голосовое');

  await friend.evaluate(playSlowly);
  await press(friend, 'Воспроизвести голосовое');
  await button(friend, 'Пауза').first().waitFor();
  const [{ durationMs, waveform }] = sentAudio();
  expect(durationMs).toBe(LEAST_TAKE_MS);
  expect(waveform!.length).toBeGreaterThan(4);
  // The take that was slid away must not have been sent.
  expect(sentAudio()).toHaveLength(1);
});

test('a take that the user doesn’t finish waits: for a look, or among the attachments', async () => {
  const page = await openChat(ELENA);
  await lock(page);
  // Being out of sight for a moment must not throw the take away: its delete button is still there
  // afterwards.
  await turnTo(page, 'hidden');
  await turnTo(page, 'visible');
  // The second press is for nothing that lies below.
  await button(page, 'Удалить запись').dblclick();
  await isOff(page);

  // The menu hides the lock.
  await lock(page);
  await choose(page, 'Я же написала жирным.', 'Копировать');
  await press(page, 'Удалить запись');
  await isOff(page);

  // Leaving the chat turns the microphone off but keeps the take. On return it lies among the
  // attachments, so the chat offers to send, and the record button is back only once it is
  // removed.
  await lock(page);
  await press(page, 'Назад');
  await isOff(page);
  await page.getByText('Елена Верескова', { exact: true }).first().click();
  await button(page, 'Отправить').waitFor();
  await press(page, 'Убрать');
  await button(page, IDLE).waitFor();
});

test('the keyboard and a screen reader record, too', async () => {
  const page = await openChat(NIKOLAI);
  const before = sentAudio().length;
  await button(page, IDLE).focus();
  // Enter works like a finger: recording lasts as long as the key is down, and letting go sends.
  await page.keyboard.down('Enter');
  await untilClock(page, 2);
  await page.keyboard.up('Enter');
  await expect.poll(() => sentAudio().length).toBe(before + 1);

  // Its click comes without a finger.
  await button(page, IDLE).dispatchEvent('click');
  await untilClock(page, 2);
  await button(page, LOCKED).dispatchEvent('click');
  await expect.poll(() => sentAudio().length).toBe(before + 2);
});

/**
 * What the test's script leaves on the page's `globalThis`. Functions given to `evaluate` run in
 * the page and can't see the test's variables, so the state has to live there.
 */
interface Refusing {
  refusals: { count: number; isTaken: boolean };
}

test('a microphone that is refused, taken or lost keeps no later take back', async () => {
  const page = await openChat(NIKOLAI, []);
  /** How often the page asked for the microphone and didn't get it. */
  await page.evaluate(() => {
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia;
    const refusals = { count: 0, isTaken: false };
    Object.assign(globalThis, { refusals });
    mediaDevices.getUserMedia = async (wanted) => {
      try {
        // Imitates a device that another program is using. Both this and a real refusal are
        // counted below and thrown on, so the app meets the same error as without the wrapper.
        if (refusals.isTaken) throw new DOMException('Another app has it', 'NotReadableError');
        return await open(wanted);
      } catch (error) {
        refusals.count += 1;
        throw error;
      }
    };
  });
  // `times` is the total for the page so far, not the number of holds: the first call expects 1,
  // the next one 2. The mouse is let go only after the refusal, so the failure meets a button that
  // is still pressed.
  const holdInVain = async (times: number) => {
    const { x, y } = await middleOf(button(page, IDLE));
    await page.mouse.move(x, y);
    await page.mouse.down();
    await page.waitForFunction(
      (times) => (globalThis as unknown as Refusing).refusals.count === times,
      times,
    );
    await page.mouse.up();
    await button(page, IDLE).waitFor();
  };
  await holdInVain(1);
  await page.context().grantPermissions(['microphone']);
  await page.evaluate(() => ((globalThis as unknown as Refusing).refusals.isTaken = true));
  await holdInVain(2);
  await page.evaluate(() => ((globalThis as unknown as Refusing).refusals.isTaken = false));

  await hold(page);
  await page.evaluate(() => {
    const { tracks } = globalThis as unknown as { tracks: MediaStreamTrack[] };
    // Stopping a track from a script doesn't fire `ended`, so the event is sent by hand to make it
    // look like a lost device.
    tracks.at(-1)!.stop();
    tracks.at(-1)!.dispatchEvent(new Event('ended'));
  });
  await press(page, 'Удалить запись');
  await page.mouse.up();
  await hold(page);
  await page.mouse.up();
  await button(page, 'Воспроизвести голосовое').last().waitFor();
  await isOff(page);
  await button(page, HELD).waitFor(isGone);
});

test('each chat plays its own take under review', async () => {
  const { say, world } = app.server;
  const toAnya = { chatId: ANYA, chatType: 'user' } as const;
  // Elena's forwarded message puts her name into Maxim's chat, and that is the way to her profile
  // further down.
  const attachments = forwardsOf(world, ANYA, [say(ELENA, toAnya, 'Ау').id]);
  say(MAXIM, toAnya, { text: '', attachments });
  const page = await openChat(MAXIM);
  await page.evaluate(() => {
    const { play } = HTMLMediaElement.prototype;
    // A plain function, not an arrow, because `this` has to be the element being played. The title
    // carries its address out to the test.
    HTMLMediaElement.prototype.play = function () {
      document.title = this.src;
      return play.call(this);
    };
  });
  const record = async () => {
    await lock(page);
    await press(page, 'Пауза — остановить запись');
  };
  const listen = async () => {
    await press(page, 'Прослушать запись');
    await expect.poll(() => page.title()).toContain('blob:');
    const heard = await page.title();
    // Cleared so that the next call waits for a new playback instead of reading this address
    // again.
    await page.evaluate(() => void (document.title = ''));
    return heard;
  };
  await record();
  const first = await listen();
  await press(page, 'Открыть профиль Елена Верескова');
  await press(page, 'Открыть чат');
  await page.waitForURL(/\/chat\/user\/3$/);
  await record();
  expect(await listen()).not.toBe(first);
  for (const url of [/\/user\/3$/, /\/chat\/user\/2$/]) {
    await page.goBack();
    await page.waitForURL(url);
  }
  // The same address as before means that the first take outlived the visit to the other chat and
  // wasn't mixed up with the one made there.
  expect(await listen()).toBe(first);
});
