/*
 * Takes photos and videos on the /dev/camera page with Chromium's made-up camera, and checks the
 * file that is handed over and which devices are on. A test opens the camera with chosen
 * permissions, waits for a live picture, takes or records something, and then reviews, sends or
 * drops it. The light has to be off whenever no picture is needed, so that is checked during
 * review, too.
 */
import type { BrowserContextOptions, Page } from 'playwright-core';

import { startApp, type App } from './browser';
import { clockFrom, devicesOn, isOff, watchDevices } from './devices';
import { button, giveUpLate, isGone, press } from './steps';

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());

/**
 * The permissions are the test's whole choice: what isn't listed is refused. The watcher has to be
 * in place before the camera opens, or it would miss that.
 */
const openCamera = async (permissions: BrowserContextOptions['permissions']) => {
  const page = await app.open('/dev/camera', { permissions });
  await page.evaluate(watchDevices);
  await page.evaluate(giveUpLate);
  await press(page, 'Открыть камеру');
  return page;
};

/**
 * The page prints the chosen file as JSON; the element is found by one of its keys. Until
 * something has been sent, this waits.
 */
const picked = async (page: Page) => JSON.parse(await page.getByText('"uri"').innerText());

/** Until the camera gives a picture, the shutter does nothing. */
const untilLive = (page: Page) =>
  page.waitForFunction(() => (document.querySelector('video')?.currentTime ?? 0) > 0);

/**
 * Returns with the recording still running, and long enough for a file with something in it.
 */
const record = async (page: Page) => {
  await untilLive(page);
  await page.getByRole('tab', { name: 'Видео' }).click();
  await press(page, 'Записать видео');
  await button(page, 'Остановить запись').waitFor();
  await page.getByText(clockFrom(1)).waitFor();
};

test('a photo, another one in its place, and then it is sent', async () => {
  const page = await openCamera(['camera', 'microphone']);
  await untilLive(page);
  await press(page, 'Сделать фото');
  await button(page, 'Отправить').waitFor();
  // During review the camera is off, and taking the photo again turns it on.
  await isOff(page);

  await press(page, 'Переснять');
  await expect.poll(() => devicesOn(page)).toEqual(['video']);
  await press(page, 'Сделать фото');
  await press(page, 'Отправить');
  await button(page, 'Отправить').waitFor(isGone);
  // Only the listed fields are compared. A photo comes without a size, unlike the video in the
  // next test.
  expect(await picked(page)).toMatchObject({
    type: 'image',
    mimeType: 'image/jpeg',
    fileSize: null,
    width: 1920,
    height: 1080,
  });
  await isOff(page);
});

test('a video ends when the app is left, and plays for review', async () => {
  const page = await openCamera(['camera', 'microphone']);
  await record(page);
  expect(await devicesOn(page)).toContain('audio');

  // The page is never really hidden here: the property is overridden and the event sent by hand.
  // That alone has to stop the recording and lead to the review, with no press on the button.
  await page.evaluate(() => {
    Object.defineProperty(document, 'visibilityState', { value: 'hidden', configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  });
  await button(page, 'Отправить').waitFor();
  await isOff(page);
  await press(page, 'Отправить');
  const video = await picked(page);
  expect(video).toMatchObject({ type: 'video', mimeType: 'video/mp4', width: 1920, height: 1080 });
  // More than a bare container: something has been recorded.
  expect(video.fileSize).toBeGreaterThan(1000);
});

test.each(['Закрыть камеру', 'Escape'])(
  '%s ends a recording, and no light stays on',
  async (way) => {
    const page = await openCamera(['camera', 'microphone']);
    await record(page);
    if (way === 'Escape') await page.keyboard.press(way);
    else await press(page, way);
    // Both ways out have to release the camera and the microphone, though nobody has stopped the
    // recording first.
    await isOff(page);
    await button(page, 'Остановить запись').waitFor(isGone);
  },
);

test('without the microphone a video has no sound; the camera may be allowed later', async () => {
  const silent = await openCamera(['camera']);
  await record(silent);
  // The user is told why there is no sound, and the recording goes on without it.
  await silent.getByText('Нет доступа к микрофону — видео запишется без звука').waitFor();
  expect(await devicesOn(silent)).not.toContain('audio');
  await press(silent, 'Остановить запись');
  await button(silent, 'Отправить').waitFor();

  const refused = await openCamera(['microphone']);
  await button(refused, 'Закрыть').waitFor();
  await refused.getByText('Нет доступа к камере').waitFor();
  // The user allows it elsewhere and comes back.
  await refused.context().grantPermissions(['camera']);
  // Coming back is played by this event. The app has to ask for the camera again on its own,
  // without a reload.
  await refused.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await button(refused, 'Сделать фото').waitFor();
});
