/*
 * Tests the field where messages are written: formatting, mentions, emoji, drafts and edits. Text
 * is typed with the real keyboard into whatever has the focus, and the results are read from three
 * places: the field through `text`, the request that reached the server through `sent`, and the
 * draft stored there through `savedDraft`. Drafts and messages stay in the shared world, and only
 * faults are cleared between tests.
 */
import type { Page } from 'playwright-core';

import type { ChatKey } from '@/store/chatKey';

import { startApp, TABLET, type App } from './browser';
import { ANYA, ELENA, MAXIM, NIKOLAI } from './people';
import { button, choose, countWork, isGone, longPress, message, press } from './steps';

const FAMILY = '/chat/group/101';

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());
afterEach(() => app.server.faults.clear());

/**
 * The click gives the field the focus, without which `page.keyboard` would type into nothing.
 */
const openChat = async (path: string, user = ANYA) => {
  const page = await app.openAs(user, path);
  await page.getByRole('textbox').click();
  return page;
};

/** What the text field holds. */
const text = (page: Page) => page.getByRole('textbox', { name: 'Сообщение' }).inputValue();

/** The last message that the server was sent, once it has this text. */
const sent = async (expected: string) => {
  // Gives undefined as long as nobody has sent a message, so that the poll tries again instead of
  // failing on a missing payload.
  const last = () => {
    const request = app.server.received.findLast(({ type }) => type === 'message');
    return (request?.payload as { message: Record<string, unknown> } | undefined)?.message;
  };
  await expect.poll(() => last()?.text).toBe(expected);
  return last()!;
};

/**
 * Reads the server's copy, which can lag behind the field, so it is polled.
 */
const savedDraft = (key: ChatKey, user = ANYA) =>
  app.server.world.people.get(user)!.drafts.get(key)?.text;

test('text is formatted with buttons and by hand, and goes out with its last letter', async () => {
  const page = await openChat('/chat/user/2');
  await page.keyboard.type('купи хлеб');
  await page.keyboard.press('Control+Shift+ArrowLeft');
  await press(page, 'Жирный');
  await press(page, 'Курсив');
  // The word stays selected after the first button, so the second pair of marks ends up inside the
  // first. Each press is one step to undo, hence two undos and two redos.
  expect(await text(page)).toBe('купи **__хлеб__**');
  await page.keyboard.press('Control+z');
  await page.keyboard.press('Control+z');
  expect(await text(page)).toBe('купи хлеб');
  await page.keyboard.press('Control+Shift+z');
  await page.keyboard.press('Control+Shift+z');
  await page.keyboard.press('End');
  await page.keyboard.type(' и ||сюрприз||!');
  await page.keyboard.press('Enter');
  // Offsets count in the text without its marks: "хлеб" starts after the 5 characters of "купи ",
  // and "сюрприз" at 9 + 3 = 12. Enter follows the last key at once, so the exclamation mark must
  // not be left behind.
  expect((await sent('купи хлеб и сюрприз!')).entities).toEqual([
    { type: 'bold', offset: 5, length: 4 },
    { type: 'italic', offset: 5, length: 4 },
    { type: 'spoiler', offset: 12, length: 7 },
  ]);

  await page.keyboard.type('сайт');
  // As with a finger: without a key or the mouse.
  await page.evaluate(() => document.execCommand('selectAll'));
  await press(page, 'Ссылка');
  // Nothing is clicked first: pressing the button must itself put the focus where the address
  // belongs.
  await page.keyboard.type('https://example.ru');
  await press(page, 'Отправить');
  expect((await sent('сайт')).entities).toEqual([
    { type: 'text_url', offset: 0, length: 4, url: 'https://example.ru' },
  ]);
  expect(await text(page)).toBe('');
});

test('people are mentioned from the suggestions, also while messages are selected', async () => {
  const page = await openChat(FAMILY);
  await page.keyboard.type('@max');
  await press(page, 'Упомянуть @max_drozd');
  await page.keyboard.type('и @вер');
  await press(page, 'Упомянуть Николай Вересков');

  await choose(page, 'Полная банка.', 'Выбрать');
  await page.getByRole('textbox').waitFor(isGone);
  // The field is hidden while messages are selected. These letters must get lost, and the
  // half-written text must come back with its mention intact.
  await page.keyboard.type('мимо');
  await press(page, 'Отменить выбор');

  await press(page, 'Отправить');
  const { mentions } = await sent('@max_drozd и Николай Вересков');
  // Somebody with a username is mentioned by plain text, so only the one picked by name is listed:
  // 10 characters and " и " put him at 13, and his name is 16 long.
  expect(mentions).toEqual([{ userId: NIKOLAI, offset: 13, length: 16 }]);
});

test('emoji go in at the caret and are at hand the next time', async () => {
  const page = await openChat('/chat/user/2');
  await page.keyboard.type('да!');
  await page.keyboard.press('ArrowLeft');
  await press(page, 'Эмодзи');
  await press(page, '😎');
  await press(page, '🥳');
  // The caret moves on behind each emoji, so the second follows the first and both stay before the
  // exclamation mark.
  expect(await text(page)).toBe('да😎🥳!');

  await longPress(button(page, 'Отправить'), button(page, 'Отправить без звука'));
  await press(page, 'Отправить без звука');
  expect((await sent('да😎🥳!')).silent).toBe(true);

  await page.reload();
  await press(page, 'Эмодзи');
  await page.getByRole('tab', { name: 'Недавние эмодзи', selected: true }).waitFor();
  await press(page, '🥳');
  // Three times, as some do: the others mustn't reach what has taken the button's place.
  await button(page, 'Отправить').click({ clickCount: 3 });
  await sent('🥳');
  await page.getByRole('tablist').waitFor(isGone);
});

test('a draft stays with its chat, through a reload and in a second window; the newest wins', async () => {
  const page = await app.openAs(ANYA, '/', { viewport: TABLET, screen: TABLET });
  const input = page.getByRole('textbox', { name: 'Сообщение' });
  const openFromList = async (title: string) => {
    await page.getByText(title, { exact: true }).first().click();
    await page.getByRole('heading', { name: title }).waitFor();
    await input.click();
  };
  await openFromList('Елена Верескова');
  await page.keyboard.type('Мама, я');
  await openFromList('Максим Дроздов');
  expect(await text(page)).toBe('');
  await openFromList('Елена Верескова');
  expect(await text(page)).toBe('Мама, я');

  await page.keyboard.press('End');
  await page.keyboard.type(' скоро');
  // Nothing waits for the draft to be saved, so even the letters typed just before the reload must
  // survive it.
  await page.reload();
  await openFromList('Елена Верескова');
  expect(await text(page)).toBe('Мама, я скоро');

  const phone = await openChat('/chat/user/3');
  await expect.poll(() => text(phone)).toBe('Мама, я скоро');
  await phone.keyboard.press('End');
  await phone.keyboard.type(' буду');
  // The phone's text is newer and replaces what the tablet shows, without a reload. Sending it
  // then empties the field in both windows.
  await expect.poll(() => text(page)).toBe('Мама, я скоро буду');
  await phone.keyboard.press('Enter');
  await expect.poll(() => text(page)).toBe('');
});

test('what is typed without a connection is still there when the app was closed meanwhile', async () => {
  const page = await openChat('/chat/user/1', MAXIM);
  const context = page.context();
  await context.setOffline(true);
  app.server.faults.cut(MAXIM);
  await page.keyboard.type('Я в метро');
  // The draft must have reached the browser's storage before the page closes, as the server can't
  // be told. The key holds MAXIM's own id and then the chat.
  await page.waitForFunction(() =>
    localStorage.getItem('unsaved_draft:2:user:1')?.includes('метро'),
  );
  await page.close();

  await context.setOffline(false);
  // A new page in the same context shares its storage, which is where the text comes from. Once
  // connected, it also passes the draft on to the server.
  const next = await context.newPage();
  await next.goto(`${app.server.url}/chat/user/1`);
  await expect.poll(() => text(next)).toBe('Я в метро');
  await expect.poll(() => savedDraft('user:1', MAXIM)).toBe('Я в метро');
});

test('an edit leaves the draft alone, and a text may be as long and as odd as it likes', async () => {
  const page = await openChat('/chat/user/1', ELENA);
  await page.keyboard.type('Жду в шесть');
  await page.keyboard.press('Enter');
  await sent('Жду в шесть');
  await page.keyboard.type('черновик');
  await choose(page, 'Жду в шесть', 'Редактировать');
  await expect.poll(() => text(page)).toBe('Жду в шесть');

  const input = page.getByRole('textbox');
  // Four characters over the limit of 4096. An edit can't be spread over several messages and is
  // refused, while the same text as a new message further down is sent as two.
  await input.fill('я'.repeat(4100));
  await page.getByText('Слишком длинно: −4').waitFor();
  expect(await button(page, 'Сохранить').isDisabled()).toBe(true);
  await input.fill('Жду в семь');
  await press(page, 'Сохранить');
  await message(page, 'Жду в семь').waitFor();
  expect(await text(page)).toBe('черновик');
  await expect.poll(() => savedDraft('user:1', ELENA)).toBe('черновик');

  await input.fill('я'.repeat(4100));
  await page.getByText('Будет отправлено сообщениями: 2').waitFor();

  // Marks that are opened but never closed, 5,000 and 105,000 characters of them, the worst case
  // for whatever looks for the closing one.
  for (const hostile of ['>'.repeat(5000), '<u>[`*@'.repeat(15_000)]) {
    await input.fill(hostile);
    // Counting starts after the long text is in, so only the six typed letters are measured.
    const work = await countWork(page);
    await page.keyboard.type('привет');
    expect(await text(page)).toBe(`${hostile}привет`);
    // It takes minutes where each mark searches the rest of the text.
    expect(await work()).toBeLessThan(15);
  }
});
