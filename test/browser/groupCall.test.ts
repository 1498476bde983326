// A family calls: everybody sees everybody, however they look at the call and whoever comes and goes.
import { randomUUID } from 'node:crypto';

import type { Page } from 'playwright-core';

import { PHONE, startApp, type App } from './browser';
import { pressControl } from './callMedia';
import { joinFromCrowd, leaveFromCrowd, openCrowd } from './crowd';
import { moveFingers } from './fingers';
import { ANYA, DASHA, ELENA, MAXIM, NIKOLAI, TAMARA } from './people';
import { button, press } from './steps';
import { TestClient } from '../../server/testClient';

let app: App;
let caller: TestClient;

beforeAll(async () => {
  app = await startApp();
  caller = new TestClient(app.server, app.server.tokenFor(ELENA));
});
afterEach(() => app.server.faults.clear());
afterAll(() => {
  caller.close();
  return app.close();
});

const FAMILY = 101;
const NAMES = new Map([
  [ANYA, 'Аня Верескова'],
  [MAXIM, 'Максим Дроздов'],
  [NIKOLAI, 'Николай Вересков'],
  [DASHA, 'Даша Верескова'],
  [TAMARA, 'Тамара Ильинична'],
]);

/** Wide enough for everybody at once. */
const SMALL_TABLET = { width: 920, height: 640 };

const open = (userId: number) => {
  const screen =
    userId === ANYA ? { hasTouch: true } : { viewport: SMALL_TABLET, screen: SMALL_TABLET };
  const permissions = ['camera', 'microphone'];
  return app.openAs(userId, `/chat/group/${FAMILY}`, { ...screen, permissions });
};

/** Begins a call that the page answers. */
const call = async (page: Page) => {
  const wanted = { chatId: FAMILY, chatType: 'group', media: 'video', clientCallId: randomUUID() };
  const { callId } = await caller.ask<{ callId: string }>('callStart', wanted);
  // While it rings, or whoever answers has no controls at first.
  await page.waitForFunction(() =>
    performance.getEntriesByType('resource').some(({ name }) => name.includes('roomClient')),
  );
  await press(page, 'Принять');
  return callId;
};

/** After all, and without a picture of one's own. */
const joinFromChat = async (page: Page) => {
  await press(page, 'Отклонить');
  await press(page, /^Идёт звонок/);
  await press(page, 'Камера включена');
  await press(page, 'Присоединиться');
};

interface Tile {
  name: string;
  marks: string;
  /** Of its picture, shown so far. */
  frames: number;
  /** The picture's element was there when `keepInMind` was called. */
  isKept: boolean;
}

/** The tiles that can be seen, in the order of the participants. */
const tiles = (page: Page) =>
  page.evaluate(() =>
    Array.from(document.querySelectorAll<HTMLElement>('[role=img][aria-label]:has(video)'))
      .filter((tile) => tile.offsetWidth)
      .map((tile): Tile => {
        const [name, ...marks] = tile.getAttribute('aria-label')!.split(', ');
        const video = tile.querySelector('video')!;
        const frames = video.getVideoPlaybackQuality().totalVideoFrames;
        return { name, marks: marks.join(), frames, isKept: 'kept' in video.dataset };
      }),
  );
const names = async (page: Page) => (await tiles(page)).map(({ name }) => name);

const keepInMind = (page: Page) =>
  page.evaluate(() =>
    document.querySelectorAll('video').forEach((video) => (video.dataset.kept = '')),
  );

/** All of these pictures, and no others, have moved on since now; not at the same time on a busy machine. */
const seesMoving = async (page: Page, who: string[]) => {
  const start = new Map((await tiles(page)).map(({ name, frames }) => [name, frames]));
  const moved = async () =>
    (await tiles(page))
      .filter(({ name, frames }) => frames !== (start.get(name) ?? 0))
      .map(({ name }) => name);
  await expect.poll(async () => (await moved()).sort()).toEqual([...who].sort());
};

/** Whose pictures the media server sends to this user. */
const loading = (userId: number) =>
  app.server.rooms
    .peersOf(userId)
    .flatMap(({ subscriptions }) => [...subscriptions.values()])
    .filter(({ publication, isPaused }) => publication.kind === 'video' && !isPaused)
    .map(({ publication }) => NAMES.get(publication.owner.userId)!);

const loads = (userId: number, who: string[]) =>
  expect.poll(() => loading(userId).sort()).toEqual(who.sort());

/** A swipe that a busy machine overlooks is made again. */
const until = (isDone: () => Promise<boolean>, act: () => Promise<unknown>) =>
  expect
    .poll(async () => {
      if (!(await isDone())) await act();
      return isDone();
    })
    .toBe(true);

const chooseGallery = async (phone: Page) => {
  await pressControl(phone, 'Ещё');
  await press(phone, 'Режим показа');
  await press(phone, 'Галерея');
};

const swipe = (phone: Page, by = -200) => {
  const middle = PHONE.width / 2;
  return moveFingers(phone, [{ from: [middle - by / 2, 300], to: [middle + by / 2, 300] }]);
};

test('everybody is seen, only pictures in sight are loaded, and what comes and goes disturbs nobody', async () => {
  const [phone, tablet, crowd] = await Promise.all([open(ANYA), open(MAXIM), openCrowd(app)]);
  const [anya, , nikolai, dasha, tamara] = NAMES.values();
  const callId = await call(phone);
  const enter = (userId: number) => joinFromCrowd(app, crowd, callId, userId);
  await enter(NIKOLAI);
  await enter(DASHA);
  await seesMoving(phone, ['Вы', nikolai, dasha]);

  // Five are too many for a phone's gallery: tiles move, and no picture begins anew.
  await keepInMind(phone);
  await enter(TAMARA);
  await joinFromChat(tablet);
  await seesMoving(tablet, [anya, nikolai, dasha, tamara]);
  await seesMoving(phone, ['Вы', nikolai, dasha, tamara]);
  expect((await tiles(phone)).filter(({ isKept }) => !isKept)).toMatchObject([{ name: tamara }]);

  await chooseGallery(phone);
  await loads(ANYA, [nikolai, dasha, tamara]);
  await until(
    async () => !(await names(phone)).length,
    () => swipe(phone),
  );
  await loads(ANYA, []);

  // Of those who only seem to leave, nobody loses their place.
  const tile = (name: string) => tablet.getByRole('img', { name: new RegExp(`^${name}`) });
  await tile(dasha).click();
  await tile(`${dasha}.*закреплён`).waitFor();
  await tile(nikolai).dblclick();
  await loads(MAXIM, [nikolai]);
  const lines = [ANYA, MAXIM].map((id) => app.server.rooms.peersOf(id)[0]);
  for (const { userId } of lines) app.server.faults.calls.cutMedia(userId);
  for (const line of lines) {
    await expect.poll(() => app.server.rooms.peersOf(line.userId)[0] ?? line).not.toBe(line);
  }
  await loads(MAXIM, [nikolai]);
  await loads(ANYA, []);
  await tablet.keyboard.press('Escape');
  await tile(`${dasha}.*закреплён`).waitFor();

  const comeBack = async (userId: number) => {
    await leaveFromCrowd(crowd, userId);
    await enter(userId);
  };
  await Promise.all([NIKOLAI, DASHA, TAMARA].map(comeBack));
  await seesMoving(tablet, [anya, nikolai, dasha, tamara]);
  await button(phone, 'Все участники, 5').waitFor();

  // One's own picture has outlived the lost line, too.
  await until(
    async () => (await names(phone)).includes('Вы'),
    () => swipe(phone, 200),
  );
  await seesMoving(phone, await names(phone));
});
