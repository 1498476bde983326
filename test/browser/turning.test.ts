// A tablet that is turned goes on with everything, beside the tabs and above them.
import type { Locator, Page } from 'playwright-core';

import type { ChatRef } from '@/store/chatKey';

import { PHONE, STANDING, startApp, TABLET, type App } from './browser';
import { clockFrom, devicesOn, watchDevices } from './devices';
import { ANYA, LYOSHA, MAXIM } from './people';
import { button, choose, isGone, press, restingPlace } from './steps';
import { IDLE, lock, LOCKED, untilClock } from './voiceTake';

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());

const HIKE: ChatRef = { chatId: 102, chatType: 'group' };
const WALKS: ChatRef = { chatId: 201, chatType: 'channel' };

/**
 * Goes in through the list, as a user would, so that there is a way back to it. The screen gets
 * the size of the window too.
 */
const open = async (chat: RegExp, permissions?: string[]) => {
  const options = { viewport: TABLET, screen: TABLET, hasTouch: true, permissions };
  const page = await app.openAs(ANYA, '/', options);
  await page.getByRole('button', { name: chat }).first().click();
  return page;
};

const tabs = (page: Page) => page.getByRole('tab', { name: /^Чаты/ });
const field = (page: Page) => page.getByRole('textbox', { name: 'Сообщение' });
const row = (page: Page, { id }: { id: number }) => page.locator(`#zl-msg-${id}`);

/**
 * With a chat open, the tabs disappear when the tablet stands. Waiting for that means that the new
 * layout is there before a test goes on; lie waits for the opposite.
 */
const stand = async (page: Page) => {
  await page.setViewportSize(STANDING);
  await tabs(page).waitFor({ state: 'hidden' });
};
const lie = async (page: Page) => {
  await page.setViewportSize(TABLET);
  await tabs(page).waitFor();
};

/** Until the newest message is a little out of sight. */
const readOlder = async (page: Page) => {
  // The wheel turns what is under the mouse, so that has to be over the chat first and not over
  // the tabs.
  await page.mouse.move(800, 400);
  for (let turns = 0; turns < 5; turns++) await page.mouse.wheel(0, -100);
};

const rowInTheMiddle = async (page: Page) => {
  const id = await page.evaluate(() => {
    const rows = Array.from(document.querySelectorAll('[id^=zl-msg-]'));
    // This relies on the newest row coming first in the document. With tops at 700, 500, 300 and
    // 100 in a window 800 high, the first one above 400 is the row at 300. In the opposite order
    // it would be the topmost row.
    return rows.find((row) => row.getBoundingClientRect().top < innerHeight / 2)!.id;
  });
  // Found by its id from now on, so it stays the same message when others arrive or the window
  // turns.
  return page.locator(`#${id}`);
};

const openComments = async () => {
  const page = await open(/Тихие маршруты/);
  const posts = [...app.server.world.messages.values()];
  const post = posts.find(({ text }) => text.startsWith('Подсолнухи'))!;
  await row(page, post)
    .getByRole('button', { name: /Комментарии/ })
    .click();
  await page.getByRole('heading', { name: 'Комментарии' }).waitFor();
  // The comments of a post are a chat of their own, known by the id of the post. That is where the
  // test has to say something for it to appear here.
  return { page, chat: { chatId: post.id, chatType: 'external-resource' } as const };
};

// The table holds functions and not pages, because it is built before beforeAll has started the
// app.
test.each<[string, () => Promise<{ page: Page; chat: ChatRef }>]>([
  ['a chat', async () => ({ page: await open(/Поход без нытья/), chat: HIKE })],
  ['comments', openComments],
  ['a channel', async () => ({ page: await open(/Тихие маршруты/), chat: WALKS })],
])('%s: the reader stays where they were, and hears what is new', async (_, come) => {
  const { page, chat } = await come();
  const say = (text: string) => app.server.say(LYOSHA, chat, text);
  // Forty lines give the reader something to scroll through. They are said while the chat is open,
  // and the last of them has to come to rest before the scrolling begins.
  const lines = Array.from({ length: 40 }, (_line, number) => say(`Строчка ${number}`));
  await restingPlace(row(page, lines[39]));
  await readOlder(page);
  const newer = button(page, 'К последнему сообщению');
  await newer.waitFor();
  const read = await rowInTheMiddle(page);
  const place = await restingPlace(read);

  await stand(page);
  // Standing, the lines may break differently, so the row only has to be below the top edge. Lying
  // again, it must be exactly where it was, although a message has come in between.
  expect(await restingPlace(read), 'standing').toBeGreaterThan(0);
  // Attached is enough: the reader is further up, and the new message needn't be in sight.
  await row(page, say('Пока стоит')).waitFor({ state: 'attached' });
  await lie(page);
  expect(await restingPlace(read)).toBe(place);
  await row(page, say('И лежит')).waitFor({ state: 'attached' });
  await newer.click();
  await page.getByText('И лежит', { exact: true }).last().waitFor();
});

test.each([
  ['tablet', TABLET, STANDING],
  ['phone', { width: PHONE.height, height: PHONE.width }, PHONE],
])('at the beginning of a chat, too, they stay where they were: %s', async (_, lying, standing) => {
  const { id, chat } = app.server.say(MAXIM, { chatId: ANYA, chatType: 'user' }, 'Помнишь?');
  const page = await app.openAs(ANYA, '/', { viewport: lying, screen: lying });
  await press(page, /^Максим Дроздов/);
  // Waits for the newest message and leaves the mouse over the chat, where the wheel is turned
  // next.
  await row(page, { id }).hover();
  const oldest = row(page, chat.messages[0]);
  const isInSight = async () => {
    await page.mouse.wheel(0, -500);
    // Older messages are loaded on the way up, so the oldest may not be there yet. It is counted
    // first because asking a missing element for its box would wait for it instead of letting the
    // next poll scroll on.
    const box = (await oldest.count()) ? await oldest.boundingBox() : null;
    return box !== null && box.y > 0;
  };
  await expect.poll(isInSight).toBe(true);
  await restingPlace(oldest);
  const read = await rowInTheMiddle(page);
  const place = await restingPlace(read);
  await page.setViewportSize(standing);
  // Lets the standing layout settle. Turned back at once, the page might never have been laid out
  // that way.
  await restingPlace(read);
  await page.setViewportSize(lying);
  await expect.poll(() => restingPlace(read)).toBe(place);
});

test('a chat below somebody’s profile is read only once one is back there', async () => {
  const page = await open(/Максим Дроздов/);
  await field(page).focus();
  await press(page, /^Максим Дроздов/);
  await button(page, 'Открыть чат').waitFor();
  const reads = () => app.server.received.filter(({ type }) => type === 'readChat').length;
  const before = reads();
  // Neither the Tab key nor a screen reader finds what lies there.
  const reaction = page.getByRole('button', { name: /^Реакция/ }).last();
  await reaction.evaluate((element) => element.focus());
  // The chat is still in the document below the profile, but it must refuse the focus even when a
  // script asks for it.
  expect(await reaction.evaluate((element) => element === document.activeElement)).toBe(false);
  const { id } = app.server.say(MAXIM, { chatId: ANYA, chatType: 'user' }, 'Смотришь?');
  await row(page, { id }).waitFor({ state: 'attached' });
  await stand(page);
  // Neither the new message nor the turn may tell the server that the chat was read. Only going
  // back does, which is polled for below.
  expect(reads()).toBe(before);
  // The field had the focus before the profile was opened. If it still had it, this word would be
  // found in it at the end.
  await page.keyboard.type('Никому');
  await press(page, 'Назад');
  await expect.poll(reads).toBeGreaterThan(before);
  expect(await field(page).inputValue()).toBe('');
});

test('what is being written, chosen and looked at stays open', async () => {
  const page = await open(/Максим Дроздов/);
  await field(page).fill('Слов');
  await stand(page);
  // Nothing is clicked between the three parts, so the sentence is only complete if the focus and
  // the cursor survive both turns.
  await page.keyboard.type('о за сло');
  await lie(page);
  await page.keyboard.type('вом');
  expect(await field(page).inputValue()).toBe('Слово за словом');

  await choose(page, 'ставлю воду', 'Выбрать');
  const bar = button(page, 'Отменить выбор').locator('..');
  for (const turn of [stand, lie]) {
    await turn(page);
    await bar.getByText('1', { exact: true }).waitFor();
  }
  await press(page, 'Отменить выбор');

  await press(page, 'Открыть фото');
  const photo = page.getByRole('dialog').locator('img').first();
  await photo.waitFor();
  for (const { width, height } of [STANDING, TABLET]) {
    await page.setViewportSize({ width, height });
    // As large as fits.
    await expect
      .poll(async () => {
        const box = (await photo.boundingBox())!;
        // The side that fills the window decides: a photo of 600 by 800 in a window of 800 by 800
        // gives 0.75 and 1, so 1.
        return Math.max(box.width / width, box.height / height);
      })
      .toBeCloseTo(1, 1);
  }
  // Above the tabs back leads to them, but not before it has closed what is open.
  await page.setViewportSize(STANDING);
  await page.goBack();
  await page.getByRole('dialog').waitFor(isGone);
  // One step back has closed the photo and nothing more: the chat is still there.
  await field(page).waitFor();
});

test('what is being made for a chat goes on: a take, a choice of photos, a video', async () => {
  const page = await open(/Даша Верескова/, ['camera', 'microphone']);
  await page.evaluate(watchDevices);
  await button(page, IDLE).waitFor();
  await lock(page);
  await stand(page);
  // The clock reaches four seconds only if the turn has neither ended the take nor started it
  // anew.
  await untilClock(page, 4);
  await lie(page);
  await button(page, LOCKED).waitFor();
  await press(page, 'Пауза — остановить запись');
  await press(page, 'Удалить запись');

  await press(page, 'Вложение');
  await page.getByRole('checkbox').nth(1).click();
  await page.setViewportSize(STANDING);
  await page.getByRole('checkbox', { name: 'Выбрано, 1' }).waitFor();
  await press(page, 'Камера');
  await page.waitForFunction(() => (document.querySelector('video')?.currentTime ?? 0) > 0);
  await page.getByRole('tab', { name: 'Видео' }).click();
  await press(page, 'Записать видео');
  const camera = page.getByRole('dialog').last();
  await camera.getByText(clockFrom(1)).waitFor();
  await page.setViewportSize(TABLET);
  // From one second before the turn to three after it: the same take has to go on, with the camera
  // still on.
  await camera.getByText(clockFrom(3)).waitFor();
  expect(await devicesOn(page)).toContain('video');
  await press(page, 'Остановить запись');
  await button(page, 'Переснять').first().waitFor();
  await page.setViewportSize(STANDING);
  await press(page, 'Отправить');
  await page.getByRole('dialog').waitFor(isGone);
  // It waits in the chat.
  await button(page, 'Убрать').waitFor();
});

test('a phone on its side keeps its buttons clear of its camera and of the system bar', async () => {
  const viewport = { width: 780, height: 360 };
  const page = await app.openAs(ANYA, '/', { viewport, screen: viewport });
  const [left, right] = [44, 48];
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Emulation.setSafeAreaInsetsOverride', { insets: { left, right } });
  for (const path of ['/', '/chat/group/102', '/channel/201', '/user/2', '/story-gallery']) {
    await page.goto(app.server.url + path);
    const buttons = page.getByRole('button');
    await buttons.first().waitFor();
    const covered = () =>
      buttons.evaluateAll(
        (all, [from, to]) =>
          all
            .filter((button) => {
              const { x, width } = button.getBoundingClientRect();
              return width > 0 && (x < from || x + width > to);
            })
            .map(({ ariaLabel }) => ariaLabel),
        [left, viewport.width - right],
      );
    await expect.poll(covered, { message: path }).toEqual([]);
  }
});

test('of two panes, each keeps clear of its own outer edge alone', async () => {
  const page = await open(/Поход/);
  const left = async (part: Locator) => (await part.boundingBox())!.x;
  const before = await left(field(page));
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Emulation.setSafeAreaInsetsOverride', { insets: { left: 44 } });
  // Once the tabs have moved, the inset has taken effect. Only then does it mean something that
  // the field of the other pane hasn't moved.
  await expect.poll(() => left(page.getByRole('tab').first())).toBeGreaterThanOrEqual(44);
  expect(await left(field(page))).toBe(before);
});
