/*
 * Writes, answers, edits, forwards and schedules messages as Anya, and compares what the page
 * shows with what the server was sent. Each test begins with openChat, which sets the `page` that
 * the other helpers use. Requests are read from the server's log through lastSent, mostly by
 * polling, since they arrive some time after the press. Server faults are used to hold or refuse
 * answers, so that a test can act in between.
 */
import type { Locator, Page } from 'playwright-core';

import type { ChatRef } from '@/store/chatKey';

import { STANDING, startApp, TABLET, type App } from './browser';
import { ANYA, ELENA } from './people';
import { button, choose, isGone, longPress, message, messageMenu, press } from './steps';

const WITH_ELENA: ChatRef = { chatId: ELENA, chatType: 'user' };
const FAMILY: ChatRef = { chatId: 101, chatType: 'group' };
const BOT = 301;
const PAGE = 'https://example.org/karty/tihoe';
const PAGE_TITLE = 'Озеро Тихое: кольцевой маршрут на два дня';

let app: App;
let page: Page;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());
// The server is shared, so a test that fails while answers are held would otherwise leave them
// held for the next one.
afterEach(() => app.server.faults.clear());

const openChat = async ({ chatType, chatId }: ChatRef) => {
  page = await app.openAs(ANYA, `/chat/${chatType}/${chatId}`);
  await page.getByRole('textbox').waitFor();
};

/** The list glides to a message that was just sent, and would end a press. */
const atRest = (row: Locator) => {
  let place: number | undefined;
  // For a row on the screen, the first look only notes its height; a later one, 150 ms on, must
  // find it unchanged.
  const stays = async () => {
    const before = place;
    place = (await row.boundingBox())?.y;
    return place === before;
  };
  return expect.poll(stays, { interval: 150 }).toBe(true);
};

/** What the server was sent last, of this type. */
const lastSent = (type: string) =>
  app.server.received.findLast((request) => request.type === type)?.payload;

test('an answer and an edit begin with the caret in the text, and each has its link card or not', async () => {
  await openChat(WITH_ELENA);
  const { id } = app.server.say(ELENA, { chatId: ANYA, chatType: 'user' }, 'Куда вы едете?');
  await choose(page, 'Куда вы едете?', 'Ответить');
  // Nothing clicks into the field first: the text arrives only if choosing the answer has put the
  // caret there.
  await page.keyboard.type(`Сюда: ${PAGE}`);
  await press(page, 'Не показывать превью ссылки');
  // The button for the link card must not take the caret away, or these words would be lost.
  await page.keyboard.type(' на два дня');
  await page.keyboard.press('Enter');
  const text = `Сюда: ${PAGE} на два дня`;
  await expect
    .poll(() => lastSent('message'))
    .toMatchObject({ message: { text, replyTo: id, noPreview: true } });
  await page.getByText('Ответ · Елена Верескова').waitFor(isGone);

  const own = page.locator('[id^=zl-msg-]').filter({ hasText: PAGE });
  await own.getByText('Куда вы едете?').waitFor();
  // Counted only after the quote has shown, when the row is already drawn; a count does not wait.
  expect(await own.getByText(PAGE_TITLE).count()).toBe(0);
  await atRest(own);
  await longPress(own.getByText('на два дня'), messageMenu(page), { position: { x: 5, y: 5 } });
  await press(page, 'Редактировать');
  await press(page, 'Показывать превью ссылки');
  // Lands behind the old text only if the edit begins with the caret at its end.
  await page.keyboard.type(', с палаткой');
  await page.keyboard.press('Enter');
  await own.getByText(PAGE_TITLE).waitFor();
  await own.getByText('с палаткой').waitFor();
  await own.getByText(/изменено/).waitFor();
});

test('the bar over the composer stands still when the user comes back from another screen', async () => {
  await openChat(WITH_ELENA);
  await choose(page, 'Я же написала жирным.', 'Ответить');
  const bar = page.getByText('Ответ · Елена Верескова');
  // The bar has to stop moving first, or a place on its way would be compared.
  await atRest(bar);
  const place = await bar.boundingBox();
  await page.getByRole('heading', { name: 'Елена Верескова' }).click();
  await page.waitForURL(/\/user\/3/);
  await bar.waitFor({ state: 'hidden' });
  await page.goBack();
  await bar.waitFor();
  // Compared at once and without polling, so that a bar still gliding into place fails the test.
  expect(await bar.boundingBox()).toEqual(place);
});

test('messages go on into a group with a comment, and into a bot without', async () => {
  const [first, second] = ['Берём палатку?', 'И котелок'].map(
    (text) => app.server.say(ELENA, { chatId: ANYA, chatType: 'user' }, text).id,
  );
  const forwardTo = async (title: string) => {
    // The later message is selected first, yet both requests below must list the earlier one
    // first: the order is that of the chat, not of the selection.
    await choose(page, 'И котелок', 'Выбрать');
    await page.getByRole('checkbox', { name: 'Берём палатку?' }).click();
    await press(page, 'Переслать выбранное');
    await page.getByText('Переслать (2)').waitFor();
    await page.getByText(title, { exact: true }).last().click();
    await page.getByText('Пересылка · 2 сообщения').last().waitFor();
  };

  await openChat(WITH_ELENA);
  await forwardTo('Семья');
  await page.getByRole('textbox').fill('Что скажете?');
  await press(page, 'Отправить');
  await message(page, 'Что скажете?').waitFor();
  // The comment goes out last, so once it has arrived the forwarding request is in the log too.
  await expect.poll(() => lastSent('message')).toMatchObject({ message: { text: 'Что скажете?' } });
  // A group gets two requests, first the forwarded messages and then the comment; the bot below
  // gets a single one with an empty text.
  const sent = app.server.received.filter(({ type }) => type === 'message').slice(-2);
  expect(sent[0].payload).toMatchObject({
    message: { toRoom: FAMILY.chatId, forward: [first, second] },
  });

  await page.goBack();
  await forwardTo('Поливайка');
  await press(page, 'Отправить');
  await expect
    .poll(() => lastSent('message'))
    .toMatchObject({ message: { toBot: BOT, text: '', forward: [first, second] } });
  await page.getByText('Пересылка · 2 сообщения').first().waitFor(isGone);
});

const wheel = (name: string) => page.getByRole('slider', { name });

/** By hand, which may let it roll on. */
const turn = async (name: string) => {
  const { x, y, width } = (await wheel(name).boundingBox())!;
  const before = await wheel(name).getAttribute('aria-valuenow');
  // Drags 160 pixels upwards, from 180 below the top of the wheel to 20 below it.
  await page.mouse.move(x + width / 2, y + 180);
  await page.mouse.down();
  await page.mouse.move(x + width / 2, y + 20, { steps: 10 });
  await page.mouse.up();
  // Where the wheel stops is not fixed, so any new value will do; turnTo then sets an exact one.
  await expect.poll(() => wheel(name).getAttribute('aria-valuenow')).not.toBe(before);
};

const turnTo = async (name: string, row: number) => {
  // Home gives a known start, row 0, wherever the wheel stood. For row 3, three presses down
  // follow, and the attribute must read "3".
  await wheel(name).press('Home');
  for (let i = 0; i < row; i++) await wheel(name).press('ArrowDown');
  await expect.poll(() => wheel(name).getAttribute('aria-valuenow')).toBe(String(row));
};

/** So many days ahead, in the seconds of the server. */
const timeAt = (days: number, hours: number, minutes: number) => {
  const date = new Date();
  // A day past the end of the month rolls over: the 31st of January plus 3 becomes the 3rd of
  // February.
  date.setDate(date.getDate() + days);
  // setHours returns milliseconds, and with seconds and below set to zero the division leaves a
  // whole number. The hours are in the time zone of the test process, which has to match that of
  // the page.
  return date.setHours(hours, minutes, 0, 0) / 1000;
};

test('a message for later gets another time and text, and is called off', async () => {
  await openChat(WITH_ELENA);
  await page.getByRole('textbox').fill('С днём рождения!');
  await longPress(button(page, 'Отправить'), button(page, 'Отправить позже'));
  await press(page, 'Отправить позже');
  await press(page, 'Завтра в 19:00');
  await turn('День отправки');
  // Rows count from today, so row 3 is three days ahead, as in timeAt(3, 19, 3).
  await turnTo('День отправки', 3);
  await turnTo('Минута отправки', 3);
  await press(page, /^Отправить · .* в 19:03$/);
  await expect
    .poll(() => lastSent('message'))
    .toMatchObject({ scheduleDate: timeAt(3, 19, 3), message: { text: 'С днём рождения!' } });
  await expect.poll(() => page.getByRole('textbox').inputValue()).toBe('');

  await press(page, /1 отложенное сообщение/);
  const item = button(page, /^Отложенное сообщение/);
  await item.click();
  await press(page, 'Изменить время');
  // One row up is an hour earlier: 19:03 becomes 18:03, and the day stays.
  await wheel('Час отправки').press('ArrowUp');
  await press(page, /^Сохранить · .* в 18:03$/);
  await expect
    .poll(() => lastSent('editScheduledMessage'))
    .toMatchObject({ scheduleDate: timeAt(3, 18, 3) });

  await item.click();
  await press(page, 'Изменить текст');
  await page.keyboard.type(' Обнимаю');
  app.server.faults.refuseNext('editScheduledMessage', ['SCHEDULE_DISABLED']);
  // The refusal is held back until the user has left for the chat, so the error has to show on a
  // screen other than the one that asked.
  app.server.faults.holdAnswers('editScheduledMessage');
  await press(page, 'Сохранить');
  await press(page, 'Назад');
  await page.getByRole('textbox').waitFor();
  app.server.faults.releaseAnswers('editScheduledMessage');
  await page.getByText('Отложенная отправка сейчас недоступна').waitFor();
  await press(page, 'OK');
  await press(page, /1 отложенное сообщение/);
  // The refused text is still there to be saved again, including the words that were added.
  await page.getByText('С днём рождения! Обнимаю').waitFor();
  await press(page, 'Сохранить');
  await item.getByText('С днём рождения! Обнимаю').waitFor();
  await item.click();
  await press(page, 'Отменить отправку');
  await page.getByText(/Нет отложенных сообщений/).waitFor();
});

test('the text may be corrected while a time is chosen, and the next one waits for no answer', async () => {
  await openChat(WITH_ELENA);
  const input = page.getByRole('textbox');
  await input.fill('С днём рождениЯ');
  await longPress(button(page, 'Отправить'), button(page, 'Отправить позже'));
  await press(page, 'Отправить позже');
  // Takes away the capital letter at the end while the choice of time is open; the corrected text
  // must be the one that is sent.
  await input.press('Backspace');
  await page.keyboard.type('я!');
  // Keeps the scheduled message unanswered while the next one is written and sent.
  app.server.faults.holdAnswers('message');
  await press(page, 'Завтра в 19:00');
  await press(page, /^Отправить · Завтра в 19:00$/);
  await expect
    .poll(() => lastSent('message'))
    .toMatchObject({ scheduleDate: timeAt(1, 19, 0), message: { text: 'С днём рождения!' } });

  await input.fill('>');
  await press(page, 'Отправить');
  await expect.poll(() => lastSent('message')).toMatchObject({ message: { text: '>' } });
  // The chosen time belongs to the first message alone and must not stick to the next.
  expect(lastSent('message')).not.toHaveProperty('scheduleDate');
  app.server.faults.releaseAnswers('message');
  await page.getByText('1 отложенное сообщение').waitFor();
  // The late answers must not put any text back into the field.
  expect(await input.inputValue()).toBe('');
});

test('a tablet that is turned goes on with the answer and the edit', async () => {
  await openChat(WITH_ELENA);
  await page.setViewportSize(TABLET);
  const input = page.getByRole('textbox', { name: 'Сообщение' });
  const { id } = app.server.say(ELENA, { chatId: ANYA, chatType: 'user' }, 'Поворот?');
  await choose(page, 'Поворот?', 'Ответить');
  await page.keyboard.type('Уже');
  // The turn must keep both the answer bar and the unfinished text.
  await page.setViewportSize(STANDING);
  await page.getByText('Ответ · Елена Верескова').waitFor();
  await expect.poll(() => input.inputValue()).toBe('Уже');
  // Brings the caret to the end, so that the rest joins the word typed before the turn.
  await input.press('End');
  await page.keyboard.type(' повернула');
  await page.keyboard.press('Enter');
  await expect
    .poll(() => lastSent('message'))
    .toMatchObject({ message: { text: 'Уже повернула', replyTo: id } });

  // The message was just sent and may still be gliding, which would end the long press that opens
  // its menu.
  await atRest(message(page, 'Уже повернула'));
  await choose(page, 'Уже повернула', 'Редактировать');
  await page.keyboard.type(' к озеру');
  await page.setViewportSize(TABLET);
  await expect.poll(() => input.inputValue()).toBe('Уже повернула к озеру');
  await page.getByText('Изменение').waitFor();
  await press(page, 'Сохранить');
  // An edit carries its text at the top of the payload, not inside `message` as a new one does.
  await expect.poll(() => lastSent('messageEdit')).toMatchObject({ text: 'Уже повернула к озеру' });
  await expect.poll(() => input.inputValue()).toBe('');
});

test('a long press on a reaction tells whose it is', async () => {
  await openChat(FAMILY);
  // The first request for the list fails, so that the button to try again appears; the second gets
  // a real answer.
  app.server.faults.refuseNext('getMessageReactors', []);
  const reaction = message(page, 'Полная банка.').getByRole('button', { name: /«Нравится»/ });
  await longPress(reaction, page.getByText('👍 Нравится'));
  await press(page, 'Повторить');
  await press(page, /^Максим Дроздов, реакция 👍/);
  await page.waitForURL(/\/user\/2/);
  await page.goBack();
  await page.waitForURL(/\/chat\/group\/101/);
});
