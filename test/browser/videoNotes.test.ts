/*
 * Plays video notes in a chat and checks their place and size: grown in the chat, floating while
 * the reader is elsewhere, and whole again after a turn. A test usually has the server say notes
 * and lines first, and then calls open, which sets the page that the helpers share. They can't be
 * used before that. video reads the state from the document, and shows polls it, because sizes
 * change gradually. The tests write into the same chat, so each has its own words for its lines.
 */
import type { Page } from 'playwright-core';

import { PHONE, STANDING, startApp, TABLET, type App } from './browser';
import { playSlowly } from './devices';
import { moveFingers, type Point } from './fingers';
import { ANYA, MAXIM } from './people';
import { button, isGone, message, openMenu, press, restingPlace } from './steps';
import { videoNote } from '../../server/content/media';

let app: App;
let page: Page;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());

const say = (text: string) => app.server.say(MAXIM, { chatId: ANYA, chatType: 'user' }, text);
const sayNote = (name: 'lesha' | 'cat-on-sill') =>
  app.server.say(
    MAXIM,
    { chatId: ANYA, chatType: 'user' },
    { text: '', attachments: [videoNote(name)] },
  );

/** The one video of the page: which clip, whether it plays, how wide it is seen. */
const video = () =>
  page.evaluate(() => {
    const element = document.querySelector('video');
    if (!element) return null;
    const { src, paused, parentElement } = element;
    // What follows the last slash, so that a path such as /files/lesha.mp4 gives lesha.mp4.
    const clip = /[^/]*$/.exec(src)![0];
    // The width is that of the element around the video, as it is seen on the screen.
    return { clip, paused, width: Math.round(parentElement!.getBoundingClientRect().width) };
  });
const shows = (clip: string, width: number, paused = false) =>
  expect.poll(video).toEqual({ clip, paused, width });

const skipToEnd = () =>
  page.evaluate(() => {
    const element = document.querySelector('video')!;
    // Just before the end, so that the clip still ends by playing and not by being moved there.
    element.currentTime = element.duration - 0.05;
  });

const currentTime = () => page.evaluate(() => document.querySelector('video')!.currentTime);

const GROWN = 330;
const FLOATING = 112;
/**
 * Out of the way means one pixel wide. The video stays in the document and goes on playing.
 */
const AWAY = 1;

const open = async (viewport = PHONE) => {
  page = await app.openAs(ANYA, '/', { hasTouch: true, viewport, screen: viewport });
  // Such a script only runs in documents loaded after it was added. That is why the chat is opened
  // here, and not by openAs.
  await page.addInitScript(playSlowly);
  await page.goto(`${app.server.url}/chat/user/${MAXIM}`);
};

const circleOf = ({ id }: { id: number }) => page.locator(`#zl-msg-${id}`).getByRole('button');

test('a finger on the ring takes the clip along, one in the middle doesn’t', async () => {
  const note = sayNote('lesha');
  await open();
  const circle = circleOf(note);
  await circle.click();
  await shows('lesha.mp4', GROWN);
  const { x, y, width } = (await circle.boundingBox())!;
  /** In shares of the radius from the middle. */
  const at = (right: number, down: number) =>
    [x + (width / 2) * (1 + right), y + (width / 2) * (1 + down)] as const;
  const drag = (from: Point, to: Point) => moveFingers(page, [{ from, to }], 20, 10);

  await drag(at(0.1, -0.1), at(0.3, -0.1));
  expect(await currentTime()).toBeLessThan(1.5);
  // From one o'clock to three: a quarter of seven seconds.
  await drag(at(0.5, -0.8), at(0.95, 0));
  // Three o'clock is 7 / 4 = 1.75 seconds. The limits leave a little room below, and above for
  // what has been played since.
  await expect.poll(currentTime).toBeGreaterThan(1.6);
  expect(await currentTime()).toBeLessThan(2.5);
  // Still playing, so the end of the drag wasn't taken for a tap that pauses.
  await shows('lesha.mp4', GROWN);
});

test('what is read above a note stays where it is when that ends half out of sight', async () => {
  for (let line = 1; line <= 12; line++) say(`выше ${line}`);
  const note = sayNote('lesha');
  for (let line = 1; line <= 12; line++) say(`ниже ${line}`);
  await open();
  const circle = circleOf(note);
  // Puts the mouse over the messages, which the wheel is to turn further down.
  await message(page, 'ниже 12').hover();
  await circle.scrollIntoViewIfNeeded();
  await circle.click();
  await shows('lesha.mp4', GROWN);
  // Going up pushes the note down, partly below the edge, while the lines above it are being read.
  await page.mouse.wheel(0, -350);
  const read = message(page, 'выше 9');
  const place = await restingPlace(read);
  await skipToEnd();
  await button(page, 'Закрыть плеер').waitFor(isGone);
  expect(Math.abs((await restingPlace(read)) - place)).toBeLessThan(2);
  // The note has really shrunk again. Otherwise the line above would have had no reason to move,
  // and the check before this would prove nothing.
  expect((await circle.boundingBox())!.width).toBeLessThan(GROWN);
});

test('the keyboard leaves the reader where they are, beside a note that plays or is paused', async () => {
  const note = sayNote('lesha');
  for (let line = 1; line <= 12; line++) say(`читаю ${line}`);
  await open();
  const circle = circleOf(note);
  await circle.scrollIntoViewIfNeeded();
  await circle.click();
  await shows('lesha.mp4', GROWN);
  const read = message(page, 'читаю 6');
  await read.hover();
  await page.mouse.wheel(0, 250);
  for (const keyboard of [300, 0]) {
    const place = await restingPlace(read);
    const { height } = page.viewportSize()!;
    await page.setViewportSize({ ...PHONE, height: PHONE.height - keyboard });
    // The row has to move with the lower edge. When the keyboard opens, the way is -300; when it
    // closes, the height before was 300 less and the way is 300.
    const way = PHONE.height - keyboard - height;
    await expect.poll(() => restingPlace(read)).toBeCloseTo(place + way, 0);
  }
});

test('a note that the server isn’t ready with is waited for, and plays when tapped again', async () => {
  const note = sayNote('cat-on-sill');
  await open();
  let isReady = false;
  const file = /cat-on-sill\.mp4/;
  // Looks at isReady at each request, so changing the variable is enough for the next one to get
  // the file. Until then the answer is a success without content.
  await page.route(file, (route) => (isReady ? route.continue() : route.fulfill({ status: 204 })));
  const circle = circleOf(note);
  await circle.click();
  await circle.getByRole('progressbar').waitFor();
  // The player closes while the circle still shows that it is waiting. Nothing plays by itself
  // later: it takes the second tap.
  await button(page, 'Закрыть плеер').waitFor(isGone);
  isReady = true;
  await circle.getByRole('progressbar').waitFor(isGone);
  await circle.click();
  await shows('cat-on-sill.mp4', GROWN);
});

test('a video note grows, floats on while the reader is elsewhere, and the next one follows', async () => {
  const note = sayNote('lesha');
  sayNote('cat-on-sill');
  for (let line = 1; line <= 20; line++) say(`строка ${line}`);
  await open();
  const read = message(page, 'строка 18');
  await read.hover();
  const circle = circleOf(note);
  await circle.scrollIntoViewIfNeeded();
  await circle.click();
  await shows('lesha.mp4', GROWN);
  const bar = (await button(page, 'Закрыть плеер').boundingBox())!;
  const { y, height } = (await circle.boundingBox())!;
  // The grown note has to fit between the player at the top and the lowest 60 pixels of the
  // window.
  expect(y).toBeGreaterThan(bar.y + bar.height);
  expect(y + height).toBeLessThan(PHONE.height - 60);

  const before = await currentTime();
  await page.mouse.wheel(0, 2000);
  await shows('lesha.mp4', FLOATING);
  // The time has gone on from where it was, so the clip wasn't started anew when it began to
  // float.
  expect(await currentTime()).toBeGreaterThan(before);
  const place = await restingPlace(read);
  await skipToEnd();
  await shows('cat-on-sill.mp4', FLOATING);
  // The next note has begun without a tap, and without taking the reader to where it stands in the
  // chat.
  expect(await restingPlace(read)).toBe(place);

  await press(page, 'Видеосообщение — пауза');
  await shows('cat-on-sill.mp4', FLOATING, true);
  await press(page, 'Видеосообщение — воспроизвести');
  await shows('cat-on-sill.mp4', FLOATING);
  // It makes way for the menu of a message.
  await openMenu(page, 'строка 18');
  await shows('cat-on-sill.mp4', AWAY);
  await page.keyboard.press('Escape');
  await shows('cat-on-sill.mp4', FLOATING);
  await press(page, 'Назад');
  await shows('cat-on-sill.mp4', FLOATING);

  const floating = button(page, 'Видеосообщение — пауза');
  const middle = (await floating.boundingBox())!;
  const from = [middle.x + 50, middle.y + 50] as const;
  // A short way, 20 to the left and 30 down, isn't enough to throw it out: it floats on and plays.
  await moveFingers(page, [{ from, to: [from[0] - 20, from[1] + 30] }], 10, 20);
  await shows('cat-on-sill.mp4', FLOATING);
  await moveFingers(page, [{ from, to: [from[0] - 150, from[1]] }]);
  await floating.waitFor(isGone);
  // The button is found by its name, which is also gone when the clip merely pauses. This confirms
  // that it doesn't play on unseen.
  expect(await video()).toMatchObject({ paused: true });
});

const isWhole = async (circle: ReturnType<typeof circleOf>) => {
  const bar = (await button(page, 'Закрыть плеер').boundingBox())!;
  const composer = (await page.getByPlaceholder('Сообщение').boundingBox())!;
  const { y, height } = (await circle.boundingBox())!;
  // Nothing of the circle may lie under the player or the field for writing, not even its edge.
  return y > bar.y + bar.height && y + height < composer.y;
};

test('turned, the tablet shows the whole of a playing note', async () => {
  const note = sayNote('lesha');
  for (let line = 1; line <= 12; line++) say(`и дальше ${line}`);
  await open(STANDING);
  const circle = circleOf(note);
  await circle.scrollIntoViewIfNeeded();
  await circle.click();
  await expect.poll(() => isWhole(circle)).toBe(true);
  await page.setViewportSize(TABLET);
  await expect.poll(() => isWhole(circle)).toBe(true);
});

test('turned, the phone shows the whole of a playing note, and nobody is taken back to one', async () => {
  // One note has twelve lines after it and the other is the newest, so the turn is tried both
  // further up in the chat and at its very end.
  const notes = [sayNote('lesha')];
  for (let line = 1; line <= 12; line++) say(`дальше ${line}`);
  notes.push(sayNote('lesha'));
  await open();
  for (const note of notes) {
    const circle = circleOf(note);
    await circle.scrollIntoViewIfNeeded();
    await circle.click();
    await shows('lesha.mp4', GROWN);
    await page.setViewportSize({ width: PHONE.height, height: PHONE.width });
    // On its side the phone is much lower, so the size of the note isn't fixed here, only that it
    // can be seen whole.
    await expect.poll(() => isWhole(circle)).toBe(true);
    await page.setViewportSize(PHONE);
    await shows('lesha.mp4', GROWN);
    await expect.poll(() => isWhole(circle)).toBe(true);
    await circle.click();
  }

  await circleOf(notes[0]).scrollIntoViewIfNeeded();
  await circleOf(notes[0]).click();
  await shows('lesha.mp4', GROWN);
  await message(page, 'дальше 1').hover();
  await page.mouse.wheel(0, 2000);
  await shows('lesha.mp4', FLOATING);
  // Longer than a turn takes.
  await restingPlace(message(page, 'дальше 12'));
  await restingPlace(message(page, 'дальше 12'));
  await page.setViewportSize({ width: PHONE.height, height: PHONE.width });
  await restingPlace(message(page, 'дальше 12'));
  // Had the turn taken the reader back to the note, it would be playing there, grown, and not
  // floating.
  await shows('lesha.mp4', FLOATING);
});
