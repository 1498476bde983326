/*
 * Drives the story viewer in a browser through the page at /dev/story, whose query says how many
 * authors and stories there are. A test calls watch, which opens the page, presses the opening
 * button and returns once the first story is up. It then taps, drags or clicks, and waits with
 * isOn for the number that should follow, or with isClosed for the opening button. The app is
 * started once and shared, while each test opens a page of its own.
 */
import type { Page } from 'playwright-core';

import { startApp, TABLET, type App } from './browser';
import { moveFingers } from './fingers';
import { button, press, restingPlace, tapImpatiently } from './steps';

let app: App;

beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

const watch = async (query: string, options = {}) => {
  const page = await app.open(`/dev/story?${query}`, { hasTouch: true, ...options });
  await press(page, 'Смотреть');
  await isOn(page, 1);
  return page;
};
const isOn = async (page: Page, story: number) => {
  // The pattern ends with the number, so that waiting for story 1 is not satisfied by story 10.
  await page.getByText(new RegExp(`, история ${story}$`)).waitFor();
  // Taps count from its first picture on.
  await page.evaluate(() => new Promise(requestAnimationFrame));
};
const isClosed = (page: Page) => page.getByText('Смотреть').waitFor();

/** Counts the frames in which no loaded picture is in the middle of the window, until it is asked. */
const watchForGaps = (page: Page) =>
  page.evaluate(() => {
    const counted = { frames: 0, gaps: 0, most: 0 };
    const look = () => {
      const pictures = Array.from(document.querySelectorAll('img'));
      const isSeen = pictures.some((picture) => {
        const { left, right } = picture.getBoundingClientRect();
        // In a window 400 wide, a picture from -100 to 250 covers the middle at 200, and one from
        // 210 to 610 doesn't.
        return picture.complete && left <= innerWidth / 2 && right >= innerWidth / 2;
      });
      counted.frames += 1;
      counted.gaps += isSeen ? 0 : 1;
      // Each is there twice: in front, and blurred around it.
      counted.most = Math.max(counted.most, new Set(pictures.map(({ src }) => src)).size);
      requestAnimationFrame(look);
    };
    // The first look happens at once, so a picture must already be there when this is called, or
    // the count starts with a gap.
    look();
    // The window gets the object itself, so a later read finds what look has counted up to then.
    Object.assign(window, { counted });
  });
const counted = (page: Page) =>
  page.evaluate(
    () => (window as unknown as { counted: Record<'frames' | 'gaps' | 'most', number> }).counted,
  );

/** The next one is only asked for once this one has had the time to load it. */
const isNextLoaded = (page: Page, count: number) =>
  page.waitForFunction((least) => {
    const pictures = Array.from(document.querySelectorAll('img'));
    // Sources are counted rather than elements, because a picture and its blurred copy share one.
    const count = new Set(pictures.map(({ src }) => src)).size;
    return count >= least && pictures.every(({ complete }) => complete);
  }, count);

test('taps lead through the stories of all authors without a gap, and out of the last one', async () => {
  const page = await watch('authors=2&stories=3&photos&paused');
  await page.touchscreen.tap(50, 300);
  await isNextLoaded(page, 2);
  await watchForGaps(page);
  // Two authors with three stories each make six. In between, three pictures are loaded: the one
  // before, the one shown and the next. The sixth has no next, which leaves two.
  for (let story = 2; story <= 6; story++) {
    await page.touchscreen.tap(300, 300);
    await isOn(page, story);
    await isNextLoaded(page, story < 6 ? 3 : 2);
  }
  await page.touchscreen.tap(50, 300);
  await isOn(page, 5);
  // Read while the viewer is still open, since a frame without a picture in the middle counts as a
  // gap.
  expect(await counted(page)).toMatchObject({ gaps: 0, most: 3 });
  await page.touchscreen.tap(300, 300);
  await isOn(page, 6);
  // The finger doesn't press what it uncovers.
  await page.touchscreen.tap(206, 457);
  await isClosed(page);
});

test('the rest of an impatient tap that opened the stories skips none of them', async () => {
  const page = await app.open('/dev/story?authors=1&stories=5&photos&paused', { hasTouch: true });
  await tapImpatiently(page, button(page, 'Смотреть'));
  await isOn(page, 1);
  // One deliberate tap has to lead to exactly the second story. Had a leftover tap counted as
  // well, the number would be higher.
  await page.touchscreen.tap(300, 300);
  await isOn(page, 2);
});

test('a video plays, and then the next story comes by itself', async () => {
  const page = await watch('authors=1&stories=3');
  await page.touchscreen.tap(300, 300);
  await page.locator('video').waitFor();
  // Nothing is tapped between the second story and this one, so only the end of the video can have
  // led here.
  await isOn(page, 3);
  expect(await page.locator('video').count()).toBe(0);
});

test('fingers drag the stories along, and away', async () => {
  const page = await watch('authors=1&stories=2&photos&paused');
  // A picture that has come gets a copy before it.
  await page.waitForFunction(() => document.images.length === 4);
  // A locator is looked up anew at each use. It keeps meaning the same picture only once both
  // stories have their picture and its copy, which makes four.
  const picture = page.locator('img').first();
  const place = await restingPlace(picture);
  // There is nothing before it.
  await moveFingers(page, [{ from: [50, 400], to: [350, 410] }]);
  await isOn(page, 1);
  expect(await restingPlace(picture)).toBe(place);
  await moveFingers(page, [{ from: [350, 400], to: [100, 410] }]);
  await isOn(page, 2);
  await moveFingers(page, [{ from: [200, 40], to: [210, 300] }]);
  await isClosed(page);
});

test('a story waits for a comment, and for a reaction from the strip', async () => {
  const page = await watch('authors=1&stories=2&paused');
  const field = page.getByLabel('Написать комментарий к истории');
  await field.fill(' Красиво! ');
  await page.getByLabel('Отправить комментарий').tap();
  await page.getByText('Красиво!', { exact: true }).waitFor();
  expect(await field.inputValue()).toBe('');

  // A tap beside the field only leaves it.
  await field.tap();
  await page.touchscreen.tap(300, 300);
  // Waiting for the focus to go proves that the tap has arrived. Without that, the check for story
  // 1 could pass before the page had reacted.
  await page.waitForFunction(() => document.activeElement === document.body);
  await isOn(page, 1);

  await press(page, 'Нравится');
  await page.getByText('like', { exact: true }).waitFor();
  await press(page, /^Убрать реакцию, всего/);
  await page.getByText('null', { exact: true }).waitFor();

  const heart = page.getByLabel('Нравится', { exact: true });
  await heart.hover();
  await page.mouse.down();
  await page.getByLabel('Смешно').waitFor();
  await page.mouse.up();
  // Elsewhere a tap here leads on. With the strip open it must not: the story is still the first
  // at the end.
  await page.touchscreen.tap(300, 300);
  await page.getByLabel('Смешно').tap();
  await page.getByText('lol', { exact: true }).waitFor();
  await isOn(page, 1);
});

test('on a tablet the neighbours peek out beside the story, and stay beside it in another window', async () => {
  const page = await watch('authors=1&stories=3&photos&paused', {
    viewport: TABLET,
    screen: TABLET,
  });
  await page.mouse.click(900, 300);
  await isOn(page, 2);
  await page.mouse.click(640, 300);
  const middles = () =>
    page.evaluate(() =>
      Array.from(document.querySelectorAll('img'))
        .filter((picture) => getComputedStyle(picture).filter === 'none')
        .map((picture) => {
          const { left, right } = picture.getBoundingClientRect();
          // How far the middle of a picture is from that of the window: from 677 to 1031 in a
          // window 1000 wide, (677 + 1031 - 1000) / 2 is 354.
          return Math.round((left + right - innerWidth) / 2);
        }),
    );
  await expect.poll(middles).toEqual([-410, 0, 410]);
  await page.setViewportSize({ width: 1000, height: 700 });
  await expect.poll(middles).toEqual([-354, 0, 354]);
  await page.mouse.click(50, 300);
  // So near the edge a click closes the stories, though there is a first one to step back to.
  await isClosed(page);
});
