// Publishing stories, who hears of them, and what becomes of them.
import type { Page } from 'playwright-core';

import { startApp, type App } from './browser';
import { moveFingers } from './fingers';
import { ANYA, ELENA, LYOSHA, MAXIM, TIMUR } from './people';
import { button, isGone, press, restingPlace } from './steps';
import { clipAddress } from '../../server/media';
import { publishStory } from '../../server/world/stories';

/**
 * One server for all the tests here, and its world is not reset: stories and requests of earlier
 * tests are still there for later ones.
 */
let app: App;

beforeAll(async () => (app = await startApp()));
afterEach(() => app.server.faults.clear());
afterAll(() => app.close());

/** For longer than any of these tests takes. */
const video = { type: 'video', url: clipAddress('snow.mp4'), durationMs: 60_000 } as const;

/**
 * What the requests to publish carried, in the order they came. Refused ones count too, and so do
 * those of earlier tests, so tests look at the last or compare with a count taken before.
 */
const published = () =>
  app.server.received
    .filter(({ type }) => type === 'publishStory')
    .map(({ payload }) => payload as Record<string, unknown>);

const openGallery = async (page: Page) => {
  await press(page, 'Новая история');
  await button(page, 'Снять на камеру').waitFor();
};
/**
 * Returns once the button for publishing is there, so the caption and the audience can be used
 * right away.
 */
const pick = async (page: Page, what: 'Фото' | 'Видео') => {
  await button(page, what).first().click();
  await button(page, 'Опубликовать историю').waitFor();
};
const caption = (page: Page) => page.getByRole('textbox', { name: 'Подпись к истории' });
const audience = (page: Page, name: string) => page.getByRole('radio', { name });
const publish = (page: Page) => press(page, 'Опубликовать историю');
/**
 * The field for the caption stands for the whole editor: once it is gone, the story has been let
 * go.
 */
const isClosed = (page: Page) => caption(page).waitFor(isGone);

test('a photo and a video reach those who may see them, and the row shows it at once', async () => {
  const page = await app.openAs(MAXIM);
  const other = await app.openAs(ANYA);
  await openGallery(page);
  await pick(page, 'Фото');
  // The spaces at both ends are there to be cut off: the request below has to carry the text
  // without them.
  await caption(page).fill(' Нашёл отвёртку ');
  await publish(page);
  await isClosed(page);
  expect(published().at(-1)).toMatchObject({ text: 'Нашёл отвёртку', audience: 'everyone' });

  await press(page, 'Показать истории');
  await button(page, 'Моя история').click();
  await page.getByText('Нашёл отвёртку').waitFor();
  await page.goBack();

  await openGallery(page);
  await pick(page, 'Видео');
  await audience(page, 'Моим контактам').click();
  await publish(page);
  await isClosed(page);
  expect(published().at(-1)).toMatchObject({ media: [{ type: 'video' }], audience: 'contacts' });

  await other.getByRole('tab', { name: 'Настройки' }).click();
  await other.getByRole('tab', { name: /Чаты/ }).click();
  await press(other, 'Показать истории');
  await button(other, 'История: Максим Дроздов').waitFor();
});

test('what is written outlives another pick and a failure, and is fixed while it goes out', async () => {
  const { faults } = app.server;
  const page = await app.openAs(LYOSHA);
  await openGallery(page);
  await pick(page, 'Фото');
  // Signs that mean something in an address. Decoded once too often, `50%25` would turn into
  // `50%`, and `&` or `#` could end the text early.
  await caption(page).fill('Скидка 50%25 & #чай');
  await audience(page, 'Моим контактам').click();
  await press(page, 'Выбрать другое');
  await pick(page, 'Видео');
  expect(await caption(page).inputValue()).toBe('Скидка 50%25 & #чай');
  expect(await audience(page, 'Моим контактам').isChecked()).toBe(true);

  // The refused attempt counts as one request and the held one as the second, hence `before + 2`
  // further down, and `before + 3` for the next story.
  const before = published().length;
  faults.refuseNext('publishStory', ['BAD_PARAMS']);
  await publish(page);
  await page.getByText('Сервер не принял фото или видео. Попробуйте выбрать другое.').waitFor();
  await press(page, 'OK');

  // The server gets the request but its answer waits, which keeps the story on its way for as long
  // as the test needs to look at the locked fields.
  faults.holdAnswers('publishStory');
  await publish(page);
  await expect.poll(() => published().length).toBe(before + 2);
  expect(await caption(page).isEditable()).toBe(false);
  for (const fixed of [audience(page, 'Всем'), button(page, 'Выбрать другое')]) {
    expect(await fixed.isDisabled()).toBe(true);
  }
  // Who has gone on meanwhile stays where they are.
  await page.goBack();
  // The person is in the gallery again when the answer comes. A success that closed whatever is on
  // top would take this gallery away.
  await openGallery(page);
  faults.releaseAnswers('publishStory');
  // Time for the answer to arrive, as no change on the page would announce it.
  await page.waitForTimeout(300);
  await button(page, 'Снять на камеру').waitFor();

  // Whoever hears of a failure there gets back to what they had.
  await pick(page, 'Фото');
  await caption(page).fill('Пар над чашкой');
  // Refused and held together: the failure is decided, but it is heard of only after the editor
  // has been left.
  faults.refuseNext('publishStory', []);
  faults.holdAnswers('publishStory');
  await publish(page);
  await expect.poll(() => published().length).toBe(before + 3);
  await page.goBack();
  await caption(page).waitFor(isGone);
  faults.releaseAnswers('publishStory');
  // The editor is closed by now, so the news of the failure has to offer the way back, with the
  // caption as it was.
  await press(page, 'Вернуться к истории');
  expect(await caption(page).inputValue()).toBe('Пар над чашкой');
  await publish(page);
  await caption(page).waitFor(isGone);
  expect(published().at(-1)).toMatchObject({ text: 'Пар над чашкой' });
});

test('the row comes when the chats are pulled down, and makes way when they are scrolled', async () => {
  const viewport = { width: 412, height: 600 };
  const page = await app.openAs(ANYA, '/', { hasTouch: true, viewport });
  const own = button(page, 'Моя история');
  const stack = button(page, 'Показать истории');
  const chat = page.getByText('Плющик: команда');
  await stack.waitFor();
  // Put straight into the world while the page is open, so Elena's story has to reach the row
  // without a reload.
  publishStory(app.server.world, {
    from: ELENA,
    text: 'Пирог готов',
    attachments: [video],
    audience: 'everyone',
  });
  // A finger pulls the list down by 250 pixels, from 250 to 500.
  await moveFingers(page, [{ from: [200, 250], to: [200, 500] }]);
  await own.waitFor();
  await stack.waitFor(isGone);
  await button(page, 'История: Елена Верескова').waitFor();

  // The lower edge of a chat, taken once the list has come to rest, is the measure for what
  // follows.
  const place = await restingPlace(chat);
  await page.mouse.move(200, 400);
  await page.mouse.wheel(0, 200);
  await own.waitFor(isGone);
  // The row goes away during this scroll, and its height must not be added to the way: 200 pixels
  // of scrolling move the chat by exactly 200.
  expect(await restingPlace(chat), 'goes as far as it is scrolled').toBe(place - 200);
  await stack.waitFor();
  await page.mouse.wheel(0, -200);
  await own.waitFor();
  expect(await restingPlace(chat)).toBe(place);

  // Whoever is at the top sees what comes there.
  app.server.say(TIMUR, { chatId: ANYA, chatType: 'user' }, 'Доброе утро');
  // The new message puts a chat above this one, so its edge moves down. Had the list held its
  // place instead, the edge would have stayed where it was.
  await expect.poll(() => restingPlace(chat)).toBeGreaterThan(place);
});

/**
 * Publishes on the server without the editor and returns the story, whose `id` the tests use to
 * find it again.
 */
const write = (text: string) =>
  publishStory(app.server.world, { from: ANYA, text, attachments: [video], audience: 'everyone' });

/** There is one below, too. */
const words = (page: Page, text: string) => page.getByText(text, { exact: true }).last();

// Two people watch the same story in two pages, so what one of them does can be checked with the
// other and in the world of the server.
test('a story is watched, liked and discussed, its author hidden, and at last it is deleted', async () => {
  const { world } = app.server;
  const { id } = write('Первый снег');
  const friend = await app.openAs(MAXIM, `/story?authors=${ANYA}`);
  await words(friend, 'Первый снег').waitFor();
  await press(friend, 'Нравится');
  await button(friend, 'Убрать реакцию').waitFor();
  await friend.getByRole('textbox').fill('Наконец-то');
  await press(friend, 'Отправить комментарий');
  await button(friend, 'Комментарии: 1').waitFor();
  // The set has to match exactly: this story is marked as seen by him and no other one of hers.
  // The mark reaches the server in its own time, hence the polling.
  await expect.poll(() => world.walls.get(ANYA)?.seenBy.get(MAXIM)).toEqual(new Set([id]));

  const author = await app.openAs(ANYA, '/story');
  // Her page is opened after the like and the comment, so both counts have to be there from the
  // start.
  await button(author, 'Реакции: 1. Кто отреагировал').waitFor();
  await press(author, 'Комментарии: 1');
  await words(author, 'Наконец-то').waitFor();
  await press(author, 'Вернуться к истории');
  await words(author, 'Первый снег').waitFor();

  await press(friend, 'Ещё');
  await press(friend, 'Скрыть истории');
  // Hiding works for the friend alone: the author still has the story open and goes on to delete
  // it.
  await words(friend, 'Первый снег').waitFor(isGone);
  // The first attempt to delete is refused, and the story has to be on screen again after the
  // message. The second goes through, and then the server must have lost it too.
  app.server.faults.refuseNext('deleteChannelPost', ['INTERNAL']);
  await press(author, 'Ещё');
  await press(author, 'Удалить историю');
  await author.getByText('Не удалось удалить').waitFor();
  await press(author, 'OK');
  await words(author, 'Первый снег').waitFor();
  await press(author, 'Ещё');
  await press(author, 'Удалить историю');
  await words(author, 'Первый снег').waitFor(isGone);
  expect(world.messages.has(id)).toBe(false);
});

test('a story opens from its link and where it was shared, until it is deleted', async () => {
  const { id } = write('Дым над крышами');
  // The link carries a share code that the server makes from the kind and the id of the post.
  const page = await app.openAs(
    ANYA,
    `/s/${app.server.world.shareCodes.codeOf({ kind: 'post', id })}`,
  );
  await press(page, 'Ещё');
  await press(page, 'Отправить');
  // The same name may also be on a screen beneath, so the last one is taken, which is in the list
  // on top.
  await page
    .getByRole('button', { name: /Максим Дроздов/ })
    .last()
    .click();
  // Opened a second time from where it was sent, and deleted from there.
  await press(page, 'Открыть историю');
  await words(page, 'Дым над крышами').waitFor();
  await press(page, 'Ещё');
  await press(page, 'Удалить историю');
  // Older ones of hers come next.
  await words(page, 'Дым над крышами').waitFor(isGone);
  await press(page, 'Закрыть');
  // Behind the closed story is the place it was shared to, which has to say that the story is no
  // longer available.
  await page.getByLabel('История недоступна').waitFor();
});
