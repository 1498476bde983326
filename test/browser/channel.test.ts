/*
 * Tests a channel's feed: its posts as the owner and a reader see them, links to posts, the way
 * back from comments, loading anew and a change of role. Pages act as users do, while other
 * people's doings are written straight into the server or come from a client without a window. The
 * server is shared, so what is written stays: the test with 1200 posts fills the channel, and the
 * tests that look for given posts among the newest come before it.
 */
import type { Page } from 'playwright-core';

import { startApp, TABLET, type App } from './browser';
import { ANYA, ELENA, GLEB, LYOSHA } from './people';
import { button, choose, isGone, message, press, restingPlace, words } from './steps';
import { readMarkup } from '../../server/content/markup';
import { TestClient } from '../../server/testClient';

const CHANNEL = 201;
const FEED = `/channel/${CHANNEL}`;
const DAY = 86_400;

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());

/**
 * Filling replaces what was in the field, so this serves for a new post, a comment and an edit
 * alike; only the button differs.
 */
const write = async (page: Page, text: string, then = 'Отправить') => {
  await page.getByRole('textbox').fill(text);
  await press(page, then);
};

test('a post is published, edited, pinned, liked, discussed and deleted, and the other window follows', async () => {
  const owner = await app.openAs(LYOSHA, FEED);
  const reader = await app.openAs(ELENA, FEED);
  await press(reader, 'Подписаться');
  await button(reader, 'Подписаться').waitFor(isGone);
  // Elena is counted here, so the number depends on the subscribers that the server starts with.
  await reader.getByText('9 подписчиков').first().waitFor();
  // Who merely reads has nowhere to write.
  expect(await reader.getByRole('textbox').count()).toBe(0);

  await write(owner, 'Завтра дождь');
  await words(reader, 'Завтра дождь').waitFor();
  await choose(owner, 'Завтра дождь', 'Редактировать');
  await owner.getByText('Изменение поста').waitFor();
  const text = 'Завтра солнце';
  await write(owner, text, 'Сохранить');
  await message(reader, text)
    .getByText(/· ред\./)
    .waitFor();
  await choose(owner, text, 'Закрепить');
  const pinned = reader.getByRole('button', { name: /Закреплённый пост/ });
  await pinned.getByText(text).waitFor();

  await choose(reader, text, 'Смешно');
  await message(owner, text)
    .getByRole('button', { name: /«Смешно»: 1/ })
    .waitFor();
  await message(reader, text)
    .getByRole('button', { name: /Комментарии/ })
    .click();
  await write(reader, 'Наконец-то');
  await message(owner, text).getByRole('button', { name: 'Комментарии (1)' }).waitFor();
  // Back to the feed, so that the reader sees the post disappear from there.
  await reader.goBack();

  await choose(owner, text, 'Удалить');
  await press(owner, 'Удалить');
  await Promise.all([owner, reader].map((page) => message(page, text).waitFor(isGone)));
});

/** Follows a link to the post; it comes to rest in the middle of the screen. */
const openLinked = async ({ id }: { id: number }) => {
  const page = await app.openAs(ELENA, `/u/tihie_marshruty?post=${id}`);
  const post = page.locator(`#zl-msg-${id}`);
  // How far the middle of the post is from 500 down the screen: with its top at 420 and a height
  // of 200 it is centred at 520, which makes 20. It is polled, because the feed may still be
  // moving.
  const distance = async () => {
    const { y, height } = (await post.boundingBox())!;
    return Math.abs(y + height / 2 - 500);
  };
  await post.waitFor();
  await expect.poll(distance).toBeLessThan(100);
  return { page, post };
};

test('a link opens a post that comes with the newest ones', async () => {
  const posts = [...app.server.world.messages.values()];
  await openLinked(posts.find(({ text }) => text.startsWith('Подсолнухи'))!);
});

test('on a tablet, comments lead back to where their post stood', async () => {
  const page = await app.openAs(ANYA, '/', { viewport: TABLET });
  await page.getByRole('button', { name: /Тихие маршруты/ }).click();
  const post = page.locator('[id^=zl-msg-]').filter({ hasText: 'Страшно первые двадцать минут' });
  const comments = post.getByRole('button', { name: /Комментарии/ });
  await comments.scrollIntoViewIfNeeded();
  // The place is taken after scrolling to the button, as that moves the feed. It is what the post
  // has to come back to, give or take less than two pixels.
  const place = await restingPlace(post);
  await comments.click();
  await page.getByRole('heading', { name: 'Комментарии' }).waitFor();
  await press(page, 'Назад');
  await post.waitFor();
  await expect.poll(async () => Math.abs((await restingPlace(post)) - place)).toBeLessThan(2);
});

test('on a tablet, a link among the comments leads to its post, not to where the feed was left', async () => {
  const posts = [...app.server.world.messages.values()];
  // One post whose comments are read, and another one that the link among them leads to.
  const [read, wanted] = ['Спросили, страшно ли', 'Подсолнухи'].map((start) =>
    posts.find(({ text }) => text.startsWith(start))!,
  );
  const link = `<a ${app.server.url}/u/tihie_marshruty?post=${wanted.id}>Сюда</a>`;
  // The comments are a chat of their own, which goes by the id of the post.
  app.server.say(LYOSHA, { chatId: read.id, chatType: 'external-resource' }, readMarkup(link));
  const page = await app.openAs(ANYA, '/', { viewport: TABLET, screen: TABLET });
  await page.getByRole('button', { name: /Тихие маршруты/ }).click();
  await page
    .locator(`#zl-msg-${read.id}`)
    .getByRole('button', { name: /Комментарии/ })
    .click();
  await page.getByRole('link', { name: 'Сюда' }).click();
  await page.waitForURL(/\/channel\/201/);
  const post = page.locator(`#zl-msg-${wanted.id}`).last();
  // The feed was left at the other post. It is polled, because the first measurement may come
  // before the feed has moved to the linked one.
  await expect.poll(async () => restingPlace(post)).toBeGreaterThan(300);
});

test('a link opens a post that is months old, and the reader stays there', async () => {
  const { world } = app.server;
  const chat = world.openChat(LYOSHA, { chatId: CHANNEL, chatType: 'channel' })!;
  const start = Math.floor(Date.now() / 1000) - 200 * DAY;
  // One post every four hours: 1200 of them span 200 days, and the last is four hours old. Number
  // 20 is 80 hours after the start, almost 197 days ago, and so far from the newest ones.
  const posts = Array.from({ length: 1200 }, (_, n) =>
    world.write(chat, { from: LYOSHA, text: `Пост ${n}`, date: start + (n * DAY) / 6 }),
  );
  const { page, post } = await openLinked(posts[20]);

  // What comes meanwhile doesn't move it.
  const place = await restingPlace(post);
  const { id } = app.server.say(LYOSHA, { chatId: CHANNEL, chatType: 'channel' }, 'Сегодня');
  // The new post lies far below what is on the screen, so it only has to be attached.
  await page.locator(`#zl-msg-${id}`).waitFor({ state: 'attached' });
  expect(Math.abs((await restingPlace(post)) - place)).toBeLessThan(1);
});

test('a feed that is loaded anew never counts as one without posts', async () => {
  const page = await app.openAs(ELENA, FEED);
  const posts = page.locator('[id^=zl-msg-]');
  await posts.first().waitFor();
  const { faults } = app.server;
  // Tells the page that its copy of the feed is out of date and has to be loaded again.
  const afresh = { chatId: CHANNEL, chatType: 'channel', hasMore: false, resetRequired: true };
  faults.answerNext('sync', [afresh]);
  // Both answers are prepared before the line is cut, since the page asks as soon as it is back.
  // With the history held, the state in between lasts long enough to be looked at.
  faults.holdAnswers('getChatHistory');
  faults.cut(ELENA);
  await posts.first().waitFor(isGone);
  await page.getByRole('progressbar').waitFor();
  // While posts are on their way there is a sign of loading, not the words for an empty channel.
  expect(await page.getByText('Пока нет постов').count()).toBe(0);
  faults.releaseAnswers('getChatHistory');
  await posts.first().waitFor();
});

test('whoever loses their role keeps what they were writing', async () => {
  const page = await app.openAs(GLEB, FEED);
  const input = page.getByPlaceholder('Написать пост…');
  await input.fill('Пока не забыл');
  const { server } = app;
  // The owner acts through a client without a window. It has to have started before it can ask for
  // anything.
  const owner = new TestClient(server, server.tokenFor(LYOSHA));
  await owner.next('start');
  // A role of null takes away the one that the user has.
  const appoint = (role: string | null) =>
    owner.ask('setChannelRole', { channelId: CHANNEL, userId: GLEB, role });

  await appoint(null);
  await input.waitFor(isGone);
  await appoint('staff');
  // The field is a new one after the role has come back, so the draft must have been kept outside
  // it. It is polled, as the text may come a little after the field.
  await expect.poll(() => input.inputValue()).toBe('Пока не забыл');
  owner.close();
});
