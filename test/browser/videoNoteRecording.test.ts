/*
 * Records video messages in a chat, and checks what is sent, what the other one sees and whether
 * the camera and the microphone are released. openChat turns the button from voice to video; hold
 * then starts a take and leaves the finger down, and lock lets it go on without one. Some tests
 * replace parts of the browser's media functions in the page, to take the camera away, delay a
 * file or supply a picture. These changes last as long as the page, unless they undo themselves.
 */
import type { Page } from 'playwright-core';

import { startApp, type App } from './browser';
import {
  clockFrom,
  devicesOn,
  isOff,
  LEAST_TAKE_MS,
  playSlowly,
  sentMedia,
  watchDevices,
} from './devices';
import { moveFingers } from './fingers';
import { ANYA, ELENA, MAXIM, NIKOLAI } from './people';
import { button, giveUpLate, isGone, press } from './steps';

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());

const IDLE = 'Видеосообщение — удерживайте для записи';
const STOP = 'Пауза — остановить запись';

const openChat = async (friend: number, permissions = ['camera', 'microphone']) => {
  const page = await app.openAs(ANYA, `/chat/user/${friend}`, { permissions });
  await page.evaluate(watchDevices);
  await page.evaluate(giveUpLate);
  // A tap does nothing in the button's first moment.
  const microphone = button(page, 'Голосовое сообщение — удерживайте для записи');
  await microphone.waitFor();
  // Polled until the button records video. It only taps while the one for voice is there, since
  // another tap on the new one could turn it back.
  const tap = async () => {
    if (await microphone.count()) await microphone.click();
    return button(page, IDLE).count();
  };
  await expect.poll(tap).toBe(1);
  return page;
};

const untilClock = (page: Page, seconds: number) =>
  page.getByText(clockFrom(seconds, ',')).waitFor();

/** Puts a finger on the button, and waits until there is enough for a message. */
const hold = async (page: Page) => {
  // That of the last take fades away.
  await page.getByText(clockFrom(0, ',')).waitFor(isGone);
  const { x, y } = (await button(page, IDLE).boundingBox())!;
  await page.mouse.move(x + 20, y + 20);
  await page.mouse.down();
  await untilClock(page, 1);
  // The mouse is still down here. The caller has to release it, or move on from this point as lock
  // does.
  return { x: x + 20, y: y + 20 };
};

const lock = async (page: Page) => {
  const { x, y } = await hold(page);
  // Goes up by 100 in eight small moves, like a finger, and not in one leap. The take is locked if
  // the button that stops it is there after the release.
  await page.mouse.move(x, y - 100, { steps: 8 });
  await page.mouse.up();
  await button(page, STOP).waitFor();
};

const videoOn = async (page: Page) => (await devicesOn(page)).filter((kind) => kind === 'video');

const sentNotes = () => sentMedia(app, 'videoNote');

test('hold and send; lock, change the camera, look, cut, send: and the other one sees both', async () => {
  const friend = await app.openAs(MAXIM, `/chat/user/${ANYA}`);
  const page = await openChat(MAXIM);

  await hold(page);
  await page.mouse.up();
  await button(friend, 'Видеосообщение — воспроизвести').waitFor();
  await isOff(page);

  await lock(page);
  await press(page, 'Задняя камера');
  await press(page, 'Включить вспышку');
  await press(page, 'Выключить вспышку');
  // The clock goes on to three seconds, so changing the camera hasn't ended the take.
  await untilClock(page, 3);
  // Exactly one: the first camera must have been let go when the other one took over.
  expect(await videoOn(page)).toHaveLength(1);
  await press(page, STOP);
  await page.evaluate(playSlowly);
  await press(page, 'Воспроизвести видеосообщение');
  await press(page, 'Пауза');
  await isOff(page);

  // Beside it is the button that sends.
  const end = (await page.getByLabel('Конец отрезка').boundingBox())!;
  const [x, y] = [end.x + end.width / 2, end.y + 20];
  // Dragged to the left edge of the window, far beyond the beginning. The cut stops at the
  // shortest take allowed, which is the duration expected of the second message.
  await moveFingers(page, [{ from: [x, y], to: [0, y] }]);
  await press(page, 'Отправить видеосообщение');
  await expect.poll(() => sentNotes().length).toBe(2);
  const [{ durationMs: whole }, cut] = sentNotes();
  // hold only returns once the clock shows a second, so the first message can't be shorter.
  expect(whole).toBeGreaterThan(1000);
  expect(cut).toMatchObject({ dimension: 400, durationMs: LEAST_TAKE_MS });
  const note = button(friend, 'Видеосообщение — воспроизвести').last();
  await friend.evaluate(playSlowly);
  await note.click();
  await friend.waitForFunction(() => (document.querySelector('video')?.currentTime ?? 0) > 0);

  // The choice is remembered. What hasn't been sent yet would look for its file when this page is loaded anew.
  const next = await page.context().newPage();
  await next.goto(page.url());
  await button(next, IDLE).waitFor();
});

const turnTo = (page: Page, value: 'hidden' | 'visible') =>
  page.evaluate((value) => {
    // Defined on the document itself, which hides the browser's own value. It has to be
    // configurable, or the second call would throw. The browser sends no event for this, so the
    // next line does.
    Object.defineProperty(document, 'visibilityState', { value, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  }, value);

/** As when another app takes it, or a cable is pulled. */
const takeCamera = (page: Page) =>
  page.evaluate(() => {
    const { tracks } = globalThis as unknown as { tracks: MediaStreamTrack[] };
    // The last one that is live is the camera in use, even if others were opened and stopped
    // before it.
    const camera = tracks.findLast(
      ({ kind, readyState }) => kind === 'video' && readyState === 'live',
    )!;
    camera.stop();
    // A track that is stopped by a script doesn't send this event itself, as it does when the
    // device is lost.
    camera.dispatchEvent(new Event('ended'));
  });

/** The next one isn't finished until the result is called. */
const holdFile = async (page: Page) => {
  // A handle keeps the object in the page. A copy in the test couldn't carry the function that has
  // to be called later.
  const held = await page.evaluateHandle(() => {
    const { prototype } = MediaRecorder;
    const { stop } = prototype;
    const held = { end: () => {} };
    prototype.stop = function () {
      // Only one call is held back: the original is in place again before anything else can stop a
      // recorder. The arrow function below keeps the recorder it was called on.
      prototype.stop = stop;
      held.end = () => stop.call(this);
    };
    return held;
  });
  return () => held.evaluate(({ end }) => end());
};

test('a take that the user doesn’t finish waits: for a look, or among the attachments', async () => {
  const page = await openChat(ELENA);
  const discard = async () => {
    await isOff(page);
    // The second press is for nothing that lies below.
    await button(page, 'Удалить запись').dblclick();
    await button(page, 'Удалить запись').waitFor(isGone);
  };
  await lock(page);
  await turnTo(page, 'hidden');
  // Back on the page, the take has neither been sent nor lost: discard needs the button that
  // deletes it.
  await turnTo(page, 'visible');
  await discard();

  await hold(page);
  await takeCamera(page);
  await button(page, 'Удалить запись').waitFor();
  // The finger is lifted after the take has ended by itself. That must not send it, so it can
  // still be discarded.
  await page.mouse.up();
  await discard();

  // The back key ends the take, and then puts it aside. Until its file is there, it does nothing.
  await lock(page);
  // Has to come after the take has begun and before it is ended, for it is the next stop that is
  // held.
  const endFile = await holdFile(page);
  await page.keyboard.press('Escape');
  // This is the press that does nothing, as the file is still held. If it put the take aside, the
  // button to delete it wouldn't appear below.
  await page.goBack();
  await endFile();
  await button(page, 'Удалить запись').waitFor();
  await page.keyboard.press('Escape');
  await press(page, 'Убрать');

  await lock(page);
  // Under the camera: as when a notification opens another chat.
  await button(page, 'Назад').dispatchEvent('click');
  await isOff(page);
  await page.getByText('Елена Верескова', { exact: true }).first().click();
  await press(page, 'Убрать');
  await button(page, IDLE).waitFor();
});

test('without a camera or a microphone there is a hint, and with both the next press records', async () => {
  const page = await openChat(NIKOLAI, ['microphone']);
  const holdInVain = async () => {
    const { x, y } = (await button(page, IDLE).boundingBox())!;
    await page.mouse.move(x + 20, y + 20);
    await page.mouse.down();
    await page.getByText('Не удалось записать видео').waitFor();
    await page.mouse.up();
    await isOff(page);
  };
  await holdInVain();
  await page.context().grantPermissions(['camera', 'microphone']);
  // The hint must be gone before the next attempt, which would otherwise find the old one and
  // pass.
  await page.getByText('Не удалось записать видео').waitFor(isGone);
  // Another app has it.
  await page.evaluate(() => {
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia;
    mediaDevices.getUserMedia = async (wanted) => {
      if (!wanted?.audio) return open(wanted);
      // Puts the former function back before failing, so that only this one request for sound is
      // refused and the last hold can record.
      mediaDevices.getUserMedia = open;
      throw new DOMException('Another app has it', 'NotReadableError');
    };
  });
  await holdInVain();

  await hold(page);
  await page.mouse.up();
  await button(page, 'Видеосообщение — воспроизвести').last().waitFor();
  await isOff(page);
});

test('others see the user as they are, and only the user as in a mirror', async () => {
  const page = await openChat(MAXIM);
  // A camera that sees red at the left and blue at the right.
  await page.evaluate(() => {
    const canvas = document.createElement('canvas');
    Object.assign(canvas, { width: 640, height: 480 });
    const context = canvas.getContext('2d')!;
    const draw = () => {
      // Red fills the columns from 0 to 319, blue those from 320 to 639. It is drawn again in each
      // frame, so that the stream keeps getting pictures.
      ['red', 'blue'].forEach((color, i) => {
        context.fillStyle = color;
        context.fillRect(i * 320, 0, 320, 480);
      });
      requestAnimationFrame(draw);
    };
    draw();
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia;
    mediaDevices.getUserMedia = async (wanted) =>
      wanted?.video ? canvas.captureStream(10) : open(wanted);
  });
  await hold(page);
  const shown = page.locator('video').last();
  expect(await shown.evaluate(({ style }) => style.transform)).toBe('scaleX(-1)');
  await page.mouse.up();
  const poster = page.locator('[id^=zl-msg-] img[src^="blob:"]');
  const left = await poster.evaluate(async (picture: HTMLImageElement) => {
    await picture.decode();
    const context = document.createElement('canvas').getContext('2d')!;
    context.drawImage(picture, 0, 0, 300, 300);
    // The picture is drawn 300 wide, so column 50 is well within its left half. Mirrored, it would
    // be blue there.
    return [...context.getImageData(50, 100, 1, 1).data];
  });
  const [red, , blue] = left;
  // Compared with each other, because compression may change the exact colours.
  expect(red).toBeGreaterThan(blue);
});
