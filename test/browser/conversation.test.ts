/*
 * Plays conversations between people whose pages talk to one server, which also lets a test write
 * for somebody without a window. Anya and Maxim keep one window each, and openChat loads a chat
 * into it by its link, so what a page held only in memory is gone between tests. The server's
 * world is not reset: messages, pins and blocks of one test are still there in the next. Where a
 * test prepares the world directly, it does so before openChat, so that the page finds it on
 * loading. Positions are compared once they have come to rest.
 */
import type { Locator, Page } from 'playwright-core';

import type { ChatRef } from '@/store/chatKey';

import { startApp, type App } from './browser';
import { ANYA, ELENA, LYOSHA, MAXIM, NIKOLAI, OLGA } from './people';
import {
  button,
  choose,
  isGone,
  longPress,
  message,
  messageMenu,
  press,
  restingPlace,
} from './steps';

const HIKE: ChatRef = { chatId: 102, chatType: 'group' };
const FAMILY: ChatRef = { chatId: 101, chatType: 'group' };
const BOT = 301;
/** px from the top that no message needs to stand under. */
const HEADER = 56;

let app: App;
/**
 * Filled for Anya and Maxim only, which is why openChat accepts no other user.
 */
const windows = new Map<number, Page>();

beforeAll(async () => {
  app = await startApp();
  // They keep their windows, since a new one takes long to load.
  for (const user of [ANYA, MAXIM]) windows.set(user, await app.openAs(user));
});
afterAll(() => app.close());
afterEach(() => app.server.faults.clear());

/** By its link. */
const openChat = async (user: typeof ANYA | typeof MAXIM, { chatId, chatType }: ChatRef) => {
  const page = windows.get(user)!;
  // Loads the app anew, even if the window is already showing this chat.
  await page.goto(`${app.server.url}/chat/${chatType}/${chatId}`);
  await page.getByRole('heading').waitFor();
  // What covers the app until it is connected.
  await page.getByText('Зелори').waitFor(isGone);
  return page;
};

const input = (page: Page) => page.getByRole('textbox');

const send = async (page: Page, text: string) => {
  await input(page).fill(text);
  await press(page, 'Отправить');
};

const toNewest = (page: Page) => page.getByRole('button', { name: 'К последнему сообщению' });

/**
 * The number stands beside the button, not in it, so the search starts from the parent. It must
 * match as a whole, or 1 would be found in 12.
 */
const newerCount = (page: Page, count: number) =>
  toNewest(page).locator('..').getByText(String(count), { exact: true });

const isOnScreen = async (row: Locator) => {
  // Null for a row that isn't visible, which then counts as off the screen.
  const box = await row.boundingBox();
  const { height } = row.page().viewportSize()!;
  // A part of the row is enough, but it must reach past the outer 60 px. In a window 800 high, a
  // row from 20 to 50 doesn't count, and one from 20 to 70 does.
  return !!box && box.y + box.height > 60 && box.y < height - 60;
};

/** Towards older messages. */
const scroll = async (page: Page, distance: number) => {
  // The wheel turns whatever lies under the mouse, so it has to be over the messages first.
  await page.mouse.move(200, 500);
  // Goes in whole turns of 500, rounding up: a distance of 1200 becomes 1500.
  for (let left = distance; left > 0; left -= 500) await page.mouse.wheel(0, -500);
};

/** So many lines that nothing from before them is on the screen. */
const chatter = (from: number, chat: ChatRef, count = 30) => {
  for (let i = 1; i <= count; i++) app.server.say(from, chat, `Строчка ${i}`);
};

test('two people see at once what the other does', async () => {
  const anya = await openChat(ANYA, { chatId: MAXIM, chatType: 'user' });
  await send(anya, 'Ты забрал палатку?');
  const question = message(anya, 'Ты забрал палатку?');
  const ticks = async () => (await question.textContent())!.slice(-1);
  // Without this the mark could be taken before the message has left, and its being sent would
  // pass for its being read.
  await expect.poll(() => app.server.received.some(({ type }) => type === 'message')).toBe(true);
  const unread = await ticks();

  const maxim = await openChat(MAXIM, { chatId: ANYA, chatType: 'user' });
  await message(maxim, 'Ты забрал палатку?').waitFor();
  // The mark is compared with its earlier self, so the test doesn't depend on which sign stands
  // for read.
  await expect.poll(ticks).not.toBe(unread);

  // Key by key, as typing has to show at the other side before anything is sent.
  await input(maxim).pressSequentially('Да');
  await anya.getByRole('button', { name: /печатает…/ }).waitFor();
  await press(maxim, 'Отправить');
  await message(anya, 'Да').waitFor();

  await choose(maxim, 'Да', 'Редактировать');
  await input(maxim).fill('Да, и котелок');
  await press(maxim, 'Сохранить');
  await message(anya, 'Да, и котелок').waitFor();

  await choose(anya, 'Да, и котелок', 'Прекрасно');
  await message(maxim, 'Да, и котелок')
    .getByRole('button', { name: /«Прекрасно»: 1/ })
    .waitFor();

  await choose(maxim, 'Да, и котелок', 'Удалить');
  // The first press was in the message's menu, this one answers the question that follows.
  await press(maxim, 'Удалить');
  for (const page of [maxim, anya]) {
    await message(page, 'Да, и котелок').waitFor(isGone);
  }
});

test('a link into a chat leads to what is new, and buttons to the mention and back', async () => {
  // Both mentions can't be seen at once.
  chatter(LYOSHA, HIKE, 12);
  app.server.say(LYOSHA, HIKE, '@anya_veresk, ты несёшь котелок');
  chatter(LYOSHA, HIKE);
  const page = await openChat(ANYA, HIKE);
  await message(page, 'Строчка 30').waitFor();

  const mention = page.locator('[id^=zl-msg-]').filter({ hasText: 'ты несёшь котелок' });
  const toMention = page.getByRole('button', { name: 'К упоминанию' });
  // There was an older one before.
  await toMention.click();
  // The older mention stands near the beginning of the unread messages, so their divider tells
  // that the first jump went there and not to the new mention.
  await expect.poll(() => isOnScreen(page.getByText('Непрочитанные'))).toBe(true);
  await toMention.click();
  await toMention.waitFor(isGone);
  await expect.poll(() => isOnScreen(mention)).toBe(true);

  app.server.say(LYOSHA, HIKE, 'Новая');
  // Thirty lines stand below the mention, yet only what has come since is counted.
  await newerCount(page, 1).waitFor();
  await toNewest(page).click();
  await expect.poll(() => isOnScreen(message(page, 'Новая'))).toBe(true);
  await toNewest(page).waitFor(isGone);

  // One that is read where it stands needs no button, which would lie over the time of the newest message.
  const isOffered = toMention.waitFor();
  // The wait for the button is already running, since the button may come and go before a later
  // look would find it.
  app.server.say(LYOSHA, HIKE, '@anya_veresk, и половник');
  await isOffered;
  await toMention.waitFor(isGone);
});

test('quotes and pinned messages lead to their message', async () => {
  const quoted = app.server.say(ELENA, FAMILY, 'Рецепт');
  chatter(ELENA, FAMILY);
  const chat = app.server.world.openChat(ANYA, FAMILY)!;
  // Taken before the reply is written, so the chat still ends with the thirty lines, and the
  // twentieth from the end is Строчка 11.
  chat.sticky.push(quoted.id, chat.messages.at(-20)!.id);
  app.server.say(ELENA, FAMILY, { text: 'Вот он', replyTo: quoted.id });

  const page = await openChat(ANYA, FAMILY);
  const recipe = page.locator(`#zl-msg-${quoted.id}`);
  await message(page, 'Вот он').getByText('Рецепт').click();
  await expect.poll(() => isOnScreen(recipe)).toBe(true);
  await toNewest(page).click();
  await expect.poll(() => isOnScreen(message(page, 'Вот он'))).toBe(true);

  await page.getByText('Закреплённое 1 из 2').click();
  await expect.poll(() => isOnScreen(recipe)).toBe(true);
  // Selecting messages takes the bar away for a while.
  await choose(page, 'Строчка 1', 'Выбрать');
  await press(page, 'Отменить выбор');
  // A click on the bar leads to the message it names and moves the bar on: from 1 to 2, and after
  // the last one back to 1.
  await page.getByText('Закреплённое 2 из 2').click();
  await expect.poll(() => isOnScreen(message(page, 'Строчка 12'))).toBe(true);
  await page.getByText('Закреплённое 1 из 2').waitFor();
});

test('the reader keeps their place, whatever happens around it', async () => {
  const chat = app.server.world.openChat(ANYA, { chatId: NIKOLAI, chatType: 'user' })!;
  const write = (text: string) => app.server.say(NIKOLAI, { chatId: ANYA, chatType: 'user' }, text);
  // Long enough to take several lines each, so that turning the phone changes their height.
  const letters = Array.from({ length: 150 }, (_, i) =>
    app.server.world.write(chat, { from: NIKOLAI, text: `Письмо ${i} ${'слово '.repeat(20)}` }),
  );
  const page = await openChat(ANYA, { chatId: NIKOLAI, chatType: 'user' });
  await page.locator(`#zl-msg-${letters[149].id}`).waitFor();
  // Another page loads on the way.
  const read = page.locator(`#zl-msg-${letters[90].id}`);
  await expect
    .poll(async () => {
      // Each try goes 500 px further up. The count comes first, because asking for the box of a
      // row that isn't loaded yet would wait for it instead of letting the next try scroll.
      await scroll(page, 500);
      return (await read.count()) > 0 && isOnScreen(read);
    })
    .toBe(true);
  // The measure for the rest of the test: later steps must bring the letter back to this very
  // number, except for turning the phone.
  const place = await restingPlace(read);

  write('Новое');
  // Only with the count on the screen is it certain that the message has reached the page, so that
  // an unchanged place means something.
  await newerCount(page, 1).waitFor();
  expect(await restingPlace(read), 'a message came').toBe(place);

  await page.getByRole('heading').click();
  await page.waitForURL(/\/user\//);
  write('Новое, пока закрыто');
  await page.goBack();
  await read.waitFor();
  expect(await restingPlace(read), 'another screen covered the chat').toBe(place);

  app.server.faults.cut(ANYA);
  write('Новое во время обрыва');
  // Three by now: one that came in view of the chat, one behind the profile, and one during the
  // break.
  await newerCount(page, 3).waitFor();
  expect(await restingPlace(read), 'the connection was lost').toBe(place);

  await longPress(read.getByText(/^Письмо/), messageMenu(page));
  await press(page, 'Нравится');
  await read.getByRole('button', { name: /«Нравится»: 1/ }).waitFor();
  expect(await restingPlace(read), 'it grew').toBe(place);

  // Sideways every message has fewer lines.
  const { width, height } = page.viewportSize()!;
  await page.setViewportSize({ width: height, height: width });
  // A wider row shows that the new layout is there. Measured earlier, the old place would pass for
  // the new one.
  await expect.poll(async () => (await read.boundingBox())?.width).toBeGreaterThan(width);
  // Nobody turns a phone back before it has shown anything.
  await restingPlace(read);
  await page.setViewportSize({ width, height });
  await expect.poll(async () => (await read.boundingBox())?.width).toBe(width);
  const strayed = Math.abs((await restingPlace(read)) - place);
  // Lines break anew at each turn, so the exact pixel isn't asked for, only less than the height
  // of the letter itself.
  expect(strayed, 'the phone was turned').toBeLessThan((await read.boundingBox())!.height);
});

test('in a chat that just fits into the window, the keyboard leaves what was sent last in sight', async () => {
  const page = await openChat(MAXIM, { chatId: OLGA, chatType: 'user' });
  // Five lines when typed, but looked for with spaces between the words.
  const linesOf = (word: string) => Array(5).fill(word);
  const row = (word: string) => message(page, linesOf(word).join(' '));
  await send(page, 'Привет');
  await send(page, linesOf('Раз').join('\n'));
  await restingPlace(row('Раз'));
  await input(page).fill(linesOf('Два').join('\n'));
  await restingPlace(row('Раз'));
  // There is room for one more only once its text has left the field.
  const { y: room } = (await message(page, 'Привет').boundingBox())!;
  const { height: needed } = (await row('Раз').boundingBox())!;
  const { width, height } = page.viewportSize()!;
  // The first message may move up from its place to the header's lower edge, and one more message
  // has to fit below. With a window of 740, the first message at 300 and 130 needed, this gives
  // 740 - 300 + 56 + 130 - 32 = 594.
  const justEnough = Math.round(height - room + HEADER + needed - 32);
  await page.setViewportSize({ width, height: justEnough });
  await restingPlace(row('Раз'));
  await press(page, 'Отправить');
  const place = await restingPlace(row('Два'));
  await page.setViewportSize({ width, height: justEnough - 100 });
  // The window loses 100 px at the bottom, and the message moves up by just as much, keeping its
  // distance from the lower edge.
  await expect.poll(() => restingPlace(row('Два'))).toBe(place - 100);
  // Maxim's window is used again by later tests, which expect its usual size.
  await page.setViewportSize({ width, height });
});

test('on a narrow phone the header has room for a name, and each part answers up to its edges', async () => {
  // A page of its own, so the shared windows keep their size.
  const page = await app.openAs(ANYA, '/chat/group/102', { viewport: { width: 360, height: 740 } });
  const name = page.getByRole('heading', { name: 'Поход без нытья' });
  expect((await name.boundingBox())!.width).toBeGreaterThan(90);
  const parts = [
    page.getByRole('button').filter({ has: name }),
    ...['Групповой видеозвонок', 'Групповой звонок', 'Информация о группе'].map((label) =>
      button(page, label),
    ),
  ];
  for (const part of parts) {
    const isOwn = await part.evaluate((element) => {
      const { left, right, top, height } = element.getBoundingClientRect();
      // Asks what lies one pixel inside either edge at half height: for a part from 10 to 50, at
      // 11 and 49. An icon within the part counts as the part, while a neighbour lying over it
      // doesn't.
      return [left + 1, right - 1].map((x) =>
        element.contains(document.elementFromPoint(x, top + height / 2)),
      );
    });
    expect(isOwn).toEqual([true, true]);
  }
});

test('a bot is started once, and then written to', async () => {
  const page = await openChat(MAXIM, { chatId: BOT, chatType: 'bot' });
  // The second click comes before the button can be relied on to have gone, and must not send the
  // command again.
  await page.getByRole('button', { name: 'Запустить бота' }).dblclick();
  await message(page, '/start').waitFor();
  await input(page).waitFor();
  expect(await message(page, '/start').count()).toBe(1);

  await press(page, 'Команды бота');
  await page.getByRole('button', { name: /^\/help/ }).click();
  await message(page, '/help').waitFor();
});

test('whoever blocked somebody can write again after unblocking them', async () => {
  const chat = app.server.world.openChat(ANYA, { chatId: ELENA, chatType: 'user' })!;
  // The set holds who did the blocking, so here it is Anya who shut Elena out.
  chat.blockedBy.add(ANYA);
  const page = await openChat(ANYA, { chatId: ELENA, chatType: 'user' });
  await page.getByText(/^Вы добавили пользователя в чёрный список/).waitFor();
  // Counting doesn't wait, so it needs the notice above to have shown that the chat is ready.
  expect(await input(page).count()).toBe(0);
  await press(page, 'Разблокировать');
  await input(page).waitFor();
});

test('what is written without a connection goes out with the next one', async () => {
  const page = await openChat(ANYA, { chatId: MAXIM, chatType: 'user' });
  await input(page).waitFor();
  // Offline first, then cut: the other way round, the page could connect again in between and send
  // at once.
  await page.context().setOffline(true);
  app.server.faults.cut(ANYA);
  await send(page, 'Я в тоннеле');
  await message(page, 'Я в тоннеле').waitFor();
  app.server.say(MAXIM, { chatId: ANYA, chatType: 'user' }, 'Ты где?');
  // Proof that the page is really cut off while its own message is already on display.
  expect(await message(page, 'Ты где?').count()).toBe(0);

  await page.context().setOffline(false);
  await message(page, 'Ты где?').waitFor();
  const { messages } = app.server.world.openChat(ANYA, { chatId: MAXIM, chatType: 'user' })!;
  // Counted at the server, where the message must be neither lost nor doubled by a second sending.
  await expect.poll(() => messages.filter(({ text }) => text === 'Я в тоннеле').length).toBe(1);
});
