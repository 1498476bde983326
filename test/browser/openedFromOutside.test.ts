/*
 * Checks what becomes of unfinished work in a chat, such as a chosen photo, a camera shot or an
 * open attachment sheet, when a notification, the browser's history or a call takes the screen,
 * and what a bare address can set off. The tests share one app and server, but the server's log is
 * emptied before each, so what it holds was sent during that test. Notifications and the gallery
 * are driven through objects on the page's global scope, which is why much of the work runs inside
 * the page. Most of the order matters: an interruption has to come at a known moment, and its
 * effect has to be awaited before anything is counted.
 */
import { randomUUID } from 'node:crypto';

import type { BrowserContextOptions, Page } from 'playwright-core';

import type { MadeUpPhone } from '@/platform/gallery/madeUpPhone';
import type { shade } from '@/platform/push/notifications.web';
import type { deliverPush } from '@/platform/push/pushMessaging.web';
import type { ChatType } from '@/store/chatKey';

import { startApp, type App } from './browser';
import { ANYA, ELENA, MAXIM } from './people';
import { button, isGone, press } from './steps';
import { TestClient } from '../../server/testClient';

const WALKS = 201;

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());
// The array belongs to the server and is emptied in place, so the server goes on writing to the
// same one.
beforeEach(() => void (app.server.received.length = 0));

const openChat = async (page: Page) => {
  await page.getByText('Максим Дроздов', { exact: true }).first().click();
  await button(page, 'Вложение').waitFor();
};

const openAnyasChat = async (options?: BrowserContextOptions) => {
  const page = await app.openAs(ANYA, '/', options);
  await openChat(page);
  return page;
};

/** It comes while the app is in front, and is tapped in the phone's shade. */
const tapNotification = (page: Page, type: ChatType, id: number) =>
  page.evaluate(
    async (data) => {
      // This function runs in the browser and sees nothing of the test's scope. The types vanish
      // before that, and the values it needs come in as its argument.
      const { phone } = globalThis as unknown as {
        phone: { deliverPush: typeof deliverPush; shade: typeof shade };
      };
      phone.deliverPush({ notification: { title: 'Новости', body: 'Привет' }, data });
      // The tap below takes the first entry of the shade, so the app gets one frame to put the
      // notification there.
      await new Promise(requestAnimationFrame);
      phone.shade.tap(phone.shade.entries()[0].id);
    },
    { type, id: String(id), messageId: '1' },
  );

const sheet = (page: Page) => page.getByRole('dialog', { name: 'Вложение' });

/**
 * The recipients of the messages sent since the test began. An empty list means that no message
 * has reached the server.
 */
const sentTo = () =>
  app.server.received
    .filter(({ type }) => type === 'message')
    .map(({ payload }) => (payload as { message: { to: number } }).message.to);

test('a photo that was about to go to one chat goes nowhere once a notification has opened another', async () => {
  const page = await openAnyasChat();
  await press(page, 'Вложение');
  await sheet(page).getByRole('checkbox').first().click();
  await sheet(page).getByRole('textbox', { name: 'Подпись' }).fill('Смотри');
  await page.evaluate(() => {
    // The release function is put on the window only when the app calls the hook to read the
    // photo. Its presence there tells the test that sending has begun, and calling it lets the
    // reading go on.
    const place = window as unknown as { madeUpPhone?: Partial<MadeUpPhone>; release: () => void };
    const beforeRead = () => new Promise<void>((resolve) => (place.release = resolve));
    // The spread keeps whatever hooks are set already, and works just as well when there are none.
    place.madeUpPhone = { ...place.madeUpPhone, beforeRead };
  });
  await sheet(page).getByRole('button', { name: 'Отправить' }).click();
  // The notification has to arrive in the middle of sending; before this point the app might not
  // have begun to read the photo.
  await page.waitForFunction(() => 'release' in window);

  await tapNotification(page, 'channel', WALKS);
  await page.waitForURL(new RegExp(`/channel/${WALKS}$`));
  await sheet(page).waitFor(isGone);
  // Reading goes on only after the other chat is open and the sheet is gone, the moment at which
  // the photo could end up in the wrong place.
  await page.evaluate(() => (window as unknown as { release: () => void }).release());
  await page.goBack();
  const field = page.getByRole('textbox', { name: 'Сообщение' });
  // The caption isn't lost: it waits in the message field of the first chat. Polling for it also
  // gives the page time to return before the two checks that don't wait.
  await expect.poll(() => field.inputValue()).toBe('Смотри');
  expect(await button(page, 'Убрать').count()).toBe(0);
  expect(sentTo()).toEqual([]);
});

test('a photo that was taken, or is looked at, waits in its chat', async () => {
  const page = await openAnyasChat({ permissions: ['camera'] });
  await press(page, 'Вложение');
  await press(page, 'Камера');
  // A playback time above 0 means that the camera's picture is really running. As long as there is
  // no video element, the time counts as 0.
  await page.waitForFunction(() => (document.querySelector('video')?.currentTime ?? 0) > 0);
  await press(page, 'Сделать фото');
  await button(page, 'Переснять').first().waitFor();
  await tapNotification(page, 'user', ELENA);
  await page.waitForURL(/\/chat\/user\/3$/);
  await page.getByRole('dialog').waitFor(isGone);
  // Elena's chat must not have taken over the photo; further down it turns up in Maxim's, where it
  // was taken.
  expect(await button(page, 'Убрать').count()).toBe(0);
  await page.goBack();
  await openChat(page);
  await button(page, 'Убрать').waitFor();

  await press(page, 'Вложение');
  await sheet(page).getByRole('button', { name: 'Фото', exact: true }).first().click();
  await page.getByRole('dialog', { name: 'Просмотр' }).waitFor();
  await tapNotification(page, 'channel', WALKS);
  await page.waitForURL(new RegExp(`/channel/${WALKS}$`));
  await page.goBack();
  // Two photos wait now: the one taken with the camera and the one that was being looked at when
  // the notification came.
  await expect.poll(() => button(page, 'Убрать').count()).toBe(2);
  await page.getByRole('dialog').waitFor(isGone);
  expect(sentTo()).toEqual([]);
});

test('whatever else covers the chat closes the sheet, too', async () => {
  const page = await openAnyasChat();
  // Going to the profile and back leaves an entry ahead in the browser's history. Going forward
  // later covers the chat with the sheet open, without a press on anything beneath it.
  await press(page, /^Максим Дроздов/);
  await page.waitForURL(/\/user\/2/);
  await press(page, 'Назад');
  await press(page, 'Вложение');
  await page.goForward();
  await page.waitForURL(/\/user\/2/);
  await sheet(page).waitFor(isGone);
});

test('a call leaves the sheet as it was, and gives way to a notification itself', async () => {
  const page = await openAnyasChat({ permissions: ['microphone'] });
  await press(page, 'Вложение');
  await sheet(page).getByRole('checkbox').first().click();
  // Maxim needs no page here: a bare client is enough to ring. It waits for the server's start
  // message before it asks for the call.
  const maxim = new TestClient(app.server, app.server.tokenFor(MAXIM));
  await maxim.next('start');
  await maxim.ask('callStart', {
    chatId: ANYA,
    chatType: 'user',
    media: 'audio',
    clientCallId: randomUUID(),
  });
  await press(page, 'Принять');
  await press(page, 'Ещё');
  await press(page, 'Свернуть звонок');
  // The call has covered the sheet and been put aside again, and the ticked photo is still ticked.
  expect(await sheet(page).getByRole('checkbox', { checked: true }).count()).toBe(1);

  // This bar stands for a call that was put aside. Pressing it brings the call back to the front,
  // so the notification then meets a call that fills the screen and has to shrink to the bar by
  // itself.
  const bar = button(page, /Вернуться к звонку$/);
  await bar.click();
  await bar.waitFor(isGone);
  await tapNotification(page, 'channel', WALKS);
  await bar.waitFor();
  await sheet(page).waitFor(isGone);
  maxim.close();
});

test('an address alone neither sends nor publishes anything', async () => {
  const page = await app.openAs(ANYA, '/forward?postId=7');
  await page.getByText('Сначала выберите, что переслать').waitFor();
  // A well-formed asset, so that it can't be turned down merely for its shape. The caption is
  // given twice because a repeated parameter may reach the code as a list instead of a string.
  const asset = { uri: '/favicon.ico', kind: 'image', name: 'a.jpg', mime: 'image/jpeg' };
  const media = encodeURIComponent(JSON.stringify({ kind: 'image', asset }));
  await page.goto(`${app.server.url}/new-story?media=${media}&caption=a&caption=b`);
  await button(page, 'Выбрать файл').waitFor();
  expect(await button(page, 'Опубликовать историю').isEnabled()).toBe(false);
  expect(sentTo()).toEqual([]);
});

// Each address has the form of a real route with a value that can't be right: a name that plain
// objects inherit, a zero, a letter and a fraction.
test.each(['/chat/__proto__/3', '/chat/user/0', '/user/x', '/channel/7.5'])(
  '%s leads to the chats',
  async (address) => {
    const page = await app.openAs(ANYA, address);
    await page.getByRole('heading', { name: 'Ссылка недействительна' }).waitFor();
    await press(page, 'К чатам');
    await page.getByText('Максим Дроздов', { exact: true }).first().waitFor();
    expect(new URL(page.url()).pathname).toBe('/');
  },
);
