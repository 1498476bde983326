/*
 * Goes through what can be done with a message: its menu, reactions, copying, pinning, forwarding,
 * selecting, deleting, swiping and the buttons of a bot. One server serves all the tests, and each
 * opens windows of its own. Messages are mostly said straight through the server, then handled in
 * the window as a user would, and the result is awaited there, in a second window, on the
 * clipboard or among the requests that the server received. Answers that are held back or refused
 * make the moments between a press and its answer last long enough to look at. Such faults are
 * cleared after each test, but chats and received requests stay.
 */
import type { Page } from 'playwright-core';

import { startApp, type App } from './browser';
import { holdFinger } from './fingers';
import { ANYA, MAXIM } from './people';
import {
  button,
  choose,
  drag,
  isGone,
  message,
  openMenu,
  press,
  restingPlace,
  tapImpatiently,
  withoutLongPress,
  words,
} from './steps';

/**
 * Each opens the chat with the other, so the number in the address is the other one's.
 */
const ANYA_AND_MAXIM = { [ANYA]: '/chat/user/2', [MAXIM]: '/chat/user/1' };

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());
afterEach(() => app.server.faults.clear());

/**
 * The tests read the clipboard from within the page, which needs the permission as much as the
 * copying does.
 */
const openChat = (user: typeof ANYA | typeof MAXIM) =>
  app.openAs(user, ANYA_AND_MAXIM[user], { permissions: ['clipboard-read', 'clipboard-write'] });

/**
 * The chat is named as its sender sees it, by the other person: what Anya says goes to Maxim's
 * number, and the other way round.
 */
const say = (from: number, text: string) =>
  app.server.say(from, { chatId: from === ANYA ? MAXIM : ANYA, chatType: 'user' }, text);

const clipboard = (page: Page) => page.evaluate(() => navigator.clipboard.readText());

test('the menu of a message reacts, copies, pins and deletes, and the other window follows', async () => {
  const [anya, maxim] = [await openChat(ANYA), await openChat(MAXIM)];
  const text = 'Купи хлеба & молока';
  say(ANYA, text);

  await choose(maxim, text, 'Смешно');
  await message(anya, text)
    .getByRole('button', { name: /«Смешно»: 1/ })
    .waitFor();
  await choose(maxim, text, 'Копировать');
  // The ampersand would give away a copy taken from escaped markup.
  await expect.poll(() => clipboard(maxim)).toBe(text);
  await choose(anya, text, 'Закрепить');
  const pinned = maxim.getByRole('button', { name: /Закреплённое сообщение/ });
  await pinned.getByText(text).waitFor();

  // Twice, as some do: that must neither delete the message nor take the question away.
  await openMenu(anya, text);
  // The button that confirms has the same name as the action, so a second press that reached it
  // would delete the message.
  await button(anya, 'Удалить').dblclick({ delay: 50 });
  await anya.getByText('Удалить сообщение?').waitFor();
  // Back to the actions, and no further.
  await anya.keyboard.press('Escape');
  // This finds the action only if Escape has closed just the question and left the menu open.
  await press(anya, 'Удалить');
  await anya.getByText('Удалить сообщение?').waitFor();
  // It is over in a moment.
  const dissolve = anya.locator('canvas').waitFor();
  await press(anya, 'Удалить');
  await dissolve;
  await Promise.all([anya, maxim].map((page) => message(page, text).waitFor(isGone)));
  await anya.locator('canvas').waitFor(isGone);
  await pinned.waitFor(isGone);
});

test('a long press opens the menu, whatever comes meanwhile', async () => {
  const page = await openChat(ANYA);
  say(MAXIM, 'Держи');
  await words(page, 'Держи').hover();
  await page.mouse.down();
  // It moves the message under the finger.
  say(MAXIM, 'Подвинься');
  await message(page, 'Подвинься').waitFor();
  // The button of the mouse is still down here: the menu has to come from holding alone, not from
  // letting go.
  await page.locator('#zl-focus-menu').waitFor({ state: 'attached' });
  await page.mouse.up();
});

test('the finger that held a reaction opens nothing of the list that it brought', async () => {
  const page = await app.openAs(ANYA, ANYA_AND_MAXIM[ANYA], { hasTouch: true });
  say(MAXIM, 'Ха');
  await choose(page, 'Ха', 'Смешно');
  const chip = message(page, 'Ха').getByRole('button', { name: /^Реакция/ });
  await chip.waitFor();
  // These make the chat long enough for the chip to be scrolled up to a height of 100.
  for (let line = 1; line <= 20; line++) say(MAXIM, `и ${line}`);
  // Waits for the last of them, and puts the mouse over the list, which the wheel needs.
  await message(page, 'и 20').hover();
  // To where the first of those people will stand.
  await page.mouse.wheel(0, (await restingPlace(chip)) - 100);
  // The box is read only after the scrolling has ended, or the finger would come down where the
  // chip no longer is.
  await restingPlace(chip);
  const { x, y } = (await chip.boundingBox())!;
  const person = page.getByRole('button', { name: /, реакция / });
  await holdFinger(page, [x + 10, y + 10], person);
  // It may be about to open.
  await page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 300)));
  // Still the list of those who reacted: letting go has opened nobody. Only the tap that follows
  // may open a person.
  expect(page.url()).toContain('/reactors');
  await person.tap();
  await page.waitForURL(`${app.server.url}/user/${ANYA}`);
});

test('a pressed message rises straight to its place in the menu', async () => {
  const page = await openChat(ANYA);
  say(MAXIM, 'Вверх!');
  await words(page, 'Вверх!').waitFor();
  // Not awaited yet, as the recording has to run while the menu opens.
  const places = page.evaluate(async () => {
    const tops: number[] = [];
    // At rest when the last top equals the one 19 frames before it. It must also differ from the
    // first, or the recording could end before the message has begun to rise.
    const isThere = () =>
      tops.length > 20 && tops.at(-1) === tops.at(-20) && tops.at(-1) !== tops[0];
    while (!isThere()) {
      await new Promise(requestAnimationFrame);
      // The innermost element with the text is measured, since those around it may be larger.
      // Until the dialog is there, nothing is found and nothing recorded.
      const lifted = Array.from(document.querySelectorAll('[role=dialog] *')).find(
        ({ childElementCount, textContent }) =>
          !childElementCount && textContent?.startsWith('Вверх!'),
      );
      if (lifted) tops.push(Math.round(lifted.getBoundingClientRect().top));
    }
    return tops;
  });
  await openMenu(page, 'Вверх!');
  const way = await places;
  // Tops may only fall or stay. 500, 420, 300, 300 equals its sorted copy, but 500, 280, 300
  // doesn't: there the message went too far and came back.
  expect(way).toEqual(way.toSorted((a, b) => b - a));
});

test('a message that the server keeps is there again after its dissolve', async () => {
  const page = await openChat(ANYA);
  say(ANYA, 'Останусь');
  const { faults } = app.server;
  // The two work together: the answer will be a refusal, and it comes only when released. So the
  // message can be seen to vanish before the refusal brings it back.
  faults.refuseNext('messageDelete', ['FORBIDDEN']);
  faults.holdAnswers('messageDelete');
  await choose(page, 'Останусь', 'Удалить');
  await press(page, 'Удалить');
  // A message that is merely transparent still has its place in the page, so opacity has to count
  // here.
  const isSeen = () =>
    words(page, 'Останусь').evaluate((element) =>
      element.checkVisibility({ opacityProperty: true }),
    );
  await expect.poll(isSeen).toBe(false);
  faults.releaseAnswers('messageDelete');
  await page.getByText('Не удалось удалить сообщение').waitFor();
  await expect.poll(isSeen).toBe(true);
});

test('a message dissolves with its icons', async () => {
  const page = await openChat(ANYA);
  say(ANYA, 'С галочкой');
  await openMenu(page, 'С галочкой');
  await press(page, 'Удалить');
  // Set up before the press that confirms, and resolved by the first image decoded after that.
  const picture = page.evaluate(
    () =>
      new Promise<string>((resolve) => {
        const { decode } = HTMLImageElement.prototype;
        // An arrow function would not get the image as its `this`.
        HTMLImageElement.prototype.decode = function () {
          resolve(this.src);
          // The real decoding still takes place, so the page gets what it waits for.
          return decode.call(this);
        };
      }),
  );
  await press(page, 'Удалить');
  // The picture has to bring the icon font along as data within its own address. No closing brace
  // may come between the name and the data, so both belong to one rule.
  expect(await picture).toMatch(/font-family: ionicons;[^}]*url\("data:/);
});

test('a link has actions of its own, and a message goes on to another chat', async () => {
  const page = await openChat(ANYA);
  say(MAXIM, 'https://example.com/plov');
  await choose(page, 'https://example.com/plov', 'Копировать ссылку');
  await expect.poll(() => clipboard(page)).toBe('https://example.com/plov');

  await choose(page, 'https://example.com/plov', 'Переслать');
  await page.getByRole('button', { name: /Елена Верескова/ }).click();
  await page.waitForURL(/\/chat\/user\/3/);
  // The message to be forwarded waits above the input of the other chat until it is sent.
  await page.getByText('Пересылка · 1 сообщение').last().waitFor();
  await press(page, 'Отправить');
  // One in each chat.
  await message(page, 'https://example.com/plov').nth(1).waitFor();
});

test('several messages are selected, copied and deleted together', async () => {
  const page = await openChat(ANYA);
  const texts = ['Раз', 'Два', 'Три'];
  texts.forEach((text) => say(ANYA, text));
  const box = (name: string) => page.getByRole('checkbox', { name, exact: true });

  // The message whose menu began the selection is already selected, so only the other two need a
  // click.
  await choose(page, 'Три', 'Выбрать');
  await box('Раз').click();
  await box('Два').click();
  await press(page, 'Копировать выбранное');
  // Copying ends the selection, and the checkboxes go with it.
  await box('Раз').waitFor(isGone);
  // Blocks are parted by an empty line, and the text is the second line of each. They come in the
  // order of the chat, though the last message was selected first.
  const copied = (await clipboard(page)).split('\n\n').map((block) => block.split('\n')[1]);
  expect(copied).toEqual(texts);

  // The only one selected is deleted elsewhere: nothing is left to select.
  await choose(page, 'Два', 'Выбрать');
  await box('Два').waitFor();
  const other = await openChat(ANYA);
  await choose(other, 'Два', 'Удалить');
  await press(other, 'Удалить');
  await page.getByRole('textbox').waitFor();

  await choose(page, 'Три', 'Выбрать');
  await box('Раз').click();
  await press(page, 'Удалить выбранное');
  // Two, because the message in the middle was deleted from the other window.
  await page.getByText('Удалить выбранные сообщения (2)?').waitFor();
  await press(page, 'Удалить');
  await page.getByRole('textbox').waitFor();
  for (const text of texts) await message(page, text).waitFor(isGone);
});

test('two taps like a message, and a swipe to the left answers it', async () => {
  const page = await openChat(ANYA);
  say(MAXIM, 'Плов готов');
  const heart = message(page, 'Плов готов').getByRole('button', { name: /«Прекрасно»: 1, ваша/ });
  await words(page, 'Плов готов').dblclick();
  await heart.waitFor();
  // The same two taps take the like back.
  await words(page, 'Плов готов').dblclick();
  await heart.waitFor(isGone);

  const answer = page.getByText('Ответ · Максим Дроздов');
  const swipe = async (distance: number) => {
    const { x, y } = (await words(page, 'Плов готов').boundingBox())!;
    await page.mouse.move(x + 200, y + 5);
    // A press that lasts opens the menu, so the drag is made inside this helper.
    await withoutLongPress(page, async () => {
      await page.mouse.down();
      await drag(page, { x: x + 200, y: y + 5 }, [-distance, 0]);
      await page.mouse.up();
    });
  };
  // The distance that counts lies between these two: 66 pixels are too few, 69 are enough.
  await swipe(66);
  expect(await answer.count()).toBe(0);
  await swipe(69);
  await answer.waitFor();
});

test('without a finger one goes through the messages from the top down, and opens their menu', async () => {
  const page = await openChat(ANYA);
  // Said in this order, so the first stands above the second, and Tab has to lead downwards.
  const [first, second] = ['Первое', 'Второе'].map((text) => {
    say(ANYA, text);
    return page.getByRole('article').filter({ hasText: text });
  });
  await second.waitFor();
  await first.focus();
  await page.keyboard.press('Tab');
  await expect.poll(() => second.evaluate((row) => row === document.activeElement)).toBe(true);
  await page.keyboard.press('Enter');
  await button(page, 'Ответить').focus();
  await page.keyboard.press('Enter');
  await page.getByText(/^Ответ ·/).waitFor();
});

/**
 * Everything the server received since the list was last emptied, whoever sent it. A test that
 * counts reactions has to empty it first.
 */
const reactions = () => app.server.received.filter(({ type }) => type === 'setMessageReaction');

test('impatient taps open a chat, and like nothing that lies under them there', async () => {
  const page = await app.openAs(ANYA, '/', { hasTouch: true });
  const chat = page.getByText('Семья', { exact: true });
  app.server.received.length = 0;
  await chat.hover();
  await tapImpatiently(page, chat);
  // What is meant for the new screen works there at once.
  await words(page, 'Договорились').dblclick();
  await expect.poll(() => reactions().length).toBeGreaterThan(0);
  // One request, from the double tap in the opened chat. A second would mean that the taps on the
  // chat's row had reached a message, too.
  expect(reactions()).toHaveLength(1);
});

test('two presses in the menu of a message select only that one', async () => {
  const page = await app.openAs(ANYA, '/chat/group/102');
  await openMenu(page, 'Лучше два будильника');
  // The second press falls on whatever has taken the menu's place, and must neither select another
  // message nor undo the first.
  await button(page, 'Выбрать').dblclick();
  const selected = page.getByRole('checkbox', { checked: true });
  await selected.first().waitFor();
  // Whatever is pressed next comes after the second press.
  await page.getByRole('checkbox', { name: 'я буду в 6:00' }).click();
  // The first message and this one. Had the second press selected something there would be three,
  // had it undone the first there would be one.
  await expect.poll(() => selected.count()).toBe(2);
});

test('a bot answers its buttons one at a time', async () => {
  const page = await app.openAs(ANYA, '/chat/bot/301');
  const { faults } = app.server;
  faults.holdAnswers('botCallback');
  const [later, watered] = ['Напомнить позже', 'Полито'].map((name) => button(page, name));
  const { height } = (await later.boundingBox())!;
  await later.click();
  // While one button waits for its answer, the others can't be pressed.
  await expect.poll(() => watered.isDisabled()).toBe(true);
  // Waiting must not change the size of a button, or the messages around it would move.
  expect((await later.boundingBox())!.height).toBe(height);
  // Whoever taps on meanwhile doesn't mean the message.
  app.server.received.length = 0;
  // Without `force` Playwright would wait until the button is enabled, which it isn't before the
  // answer comes.
  await watered.dblclick({ position: { x: 4, y: 4 }, force: true });
  faults.releaseAnswers('botCallback');
  await page.getByText('Напомню завтра утром').waitFor();
  await press(page, 'OK');

  faults.refuseNext('botCallback', ['RATE_LIMITED']);
  await watered.click();
  await page.getByText('Слишком часто, попробуйте позже').waitFor();
  await press(page, 'OK');
  // Also when one has gone on.
  faults.holdAnswers('botCallback');
  await later.click();
  await expect.poll(() => watered.isDisabled()).toBe(true);
  // The answer is shown even though the chat it was asked in has been left.
  await press(page, 'Назад');
  await watered.waitFor(isGone);
  faults.releaseAnswers('botCallback');
  await page.getByText('Напомню завтра утром').waitFor();
  // Two quick taps on a message like it, but these fell on a disabled button inside one.
  expect(reactions()).toEqual([]);
});
