/*
 * Sends messages with formatting, links and deliberately heavy content into a group chat, and
 * checks how they look and what their links open. All the tests use one page that stays on that
 * chat, so messages pile up, and a test that leaves the chat has to come back to it. Each message
 * is said through the server, and its row is then found by the id that the server gave it. What is
 * checked is the outcome in the browser: computed styles, opened pages, measured widths.
 */
import type { Locator, Page } from 'playwright-core';

import { startApp, type App } from './browser';
import { ANYA, LYOSHA } from './people';
import { countWork } from './steps';
import { readMarkup } from '../../server/content/markup';

const HIKE = { chatId: 102, chatType: 'group' } as const;

let app: App;
let page: Page;

beforeAll(async () => {
  app = await startApp();
  page = await app.openAs(ANYA, '/chat/group/102');
  await page.getByRole('textbox', { name: 'Сообщение' }).waitFor();
  // Other sites.
  await page.context().route(/^https:\/\/example\.org/, (route) => route.fulfill({ body: '' }));
});
afterAll(() => app.close());

const write = (source: string) => app.server.say(LYOSHA, HIKE, readMarkup(source));

/** The message's row. */
const arrival = async ({ id }: { id: number }) => {
  // Found by id, since the same words may stand in several messages.
  const row = page.locator(`#zl-msg-${id}`);
  await row.waitFor();
  return row;
};

/**
 * The function runs in the page and can't see variables from here, so the name is handed over as
 * an argument.
 */
const lookOf = (part: Locator, name: string) =>
  part.evaluate((element, name) => getComputedStyle(element).getPropertyValue(name), name);

test('each kind of formatting has its look, and a spoiler opens by itself', async () => {
  const row = await arrival(
    write(
      '<b>жирно</b> <i>косо</i> <u><s>обе черты</s></u> <code>слово</code> ' +
        '<spoiler>первая <b>тайна</b></spoiler> и <spoiler>вторая</spoiler>\n' +
        '<pre>a = 1;\n  b = 2;</pre>\n<quote>Чужие слова</quote>\nконец',
    ),
  );
  const look = (text: string, name: string) => lookOf(row.getByText(text, { exact: true }), name);
  expect(Number(await look('жирно', 'font-weight'))).toBeGreaterThanOrEqual(600);
  expect(await look('косо', 'font-style')).toBe('italic');
  expect(await look('обе черты', 'text-decoration-line')).toBe('underline line-through');
  expect(await look('слово', 'font-family')).toContain('monospace');
  // Playwright's search by text treats a line break and spaces as one space, so this finds the
  // block of two lines.
  expect(await look('a = 1; b = 2;', 'white-space')).toBe('pre-wrap');

  const hidden = row.getByRole('link', { name: 'Скрытый текст' });
  // Three pieces for two spoilers: the bold word splits the first in two. A click on one piece
  // opens both, which leaves one.
  expect(await hidden.count()).toBe(3);
  expect(await lookOf(hidden.first(), 'color')).toBe('rgba(0, 0, 0, 0)');
  await hidden.first().click();
  await expect.poll(() => hidden.count()).toBe(1);
  expect(await look('тайна', 'color')).not.toBe('rgba(0, 0, 0, 0)');
  expect(await hidden.textContent()).toBe('вторая');
});

test('links and mentions open what they name, and nothing unsafe', async () => {
  const row = await arrival(
    write(
      `Тут <a example.org/a>сайт</a>, <a javascript:alert(1)>ловушка</a>, <@ 3>, @gleb_yasen и ` +
        `<a ${app.server.url}/u/polivaika_bot?start=les>бот</a>: https://example.org/b?c=1&d=2, вот`,
    ),
  );
  const press = (name: string) => row.getByRole('link', { name, exact: true }).click();
  const opened = async (name: string) => {
    // The wait for the new page begins before the press, or a page that opens quickly would be
    // missed.
    const [site] = await Promise.all([page.context().waitForEvent('page'), press(name)]);
    await site.waitForURL(/example/);
    const address = site.url();
    await site.close();
    return address;
  };
  // Written without a scheme, the address gets https.
  expect(await opened('сайт')).toBe('https://example.org/a');
  expect(await opened('https://example.org/b?c=1&d=2')).toBe('https://example.org/b?c=1&d=2');

  for (const [name, place] of [
    ['Елена Верескова', /\/user\/3/],
    ['@gleb_yasen', /\/user\/10/],
    ['бот', /\/chat\/bot\/301\?.*start=les/],
  ] as const) {
    await press(name);
    await page.waitForURL(place);
    await page.goBack();
    await page.waitForURL(/\/chat\/group\/102/);
  }

  const before = page.url();
  await press('ловушка');
  // The press has neither opened another page nor, as the next line shows, led this one elsewhere.
  expect(page.context().pages()).toEqual([page]);
  expect(page.url()).toBe(before);
});

test('the first link gets a card, which opens its page', async () => {
  const row = await arrival(write('Карта: https://example.org/karty/tihoe и www.example.com'));
  const card = row.getByRole('link', { name: /^Озеро Тихое/ });
  const [site] = await Promise.all([page.context().waitForEvent('page'), card.click()]);
  await site.waitForURL('https://example.org/karty/tihoe');
  await site.close();

  const message = app.server.say(LYOSHA, HIKE, {
    text: 'Без карточки: https://example.org/karty/tihoe',
    noPreview: true,
  });
  const plain = await arrival(message);
  // The link in the text itself. A card would be a second one.
  expect(await plain.getByRole('link').count()).toBe(1);
});

test('texts made to hurt are shown, fit, and hold nobody up', async () => {
  const types = ['bold', 'spoiler', 'pre', 'text_url', 'blockquote'] as const;
  // Each entity lies within the one before: the first covers 0 to 100 000, the second 1 to 99 999,
  // the last 4999 to 95 001. That makes 5000 levels, with all five types in turn.
  const entities = Array.from({ length: 5000 }, (_, i) => ({
    type: types[i % types.length],
    offset: i,
    length: 100_000 - 2 * i,
    url: 'file:///etc/passwd',
  }));
  // Five characters, 20 000 times: as long as the other text.
  const rightToLeft = 'שלום '.repeat(20_000);
  const forward = { type: 'forward', message: { text: rightToLeft, date: 1 } } as const;
  for (const message of [
    { text: 'а'.repeat(100_000), entities },
    { text: rightToLeft, attachments: [forward] },
  ]) {
    // Counting starts before the message is said, so that its arrival and layout are included.
    const work = await countWork(page);
    const row = await arrival(app.server.say(LYOSHA, HIKE, message));
    const { x, width } = (await row.boundingBox())!;
    const widest = await row.evaluate((element) => element.scrollWidth);
    // The row starts at the left edge, and its content is no wider than the row, so nothing sticks
    // out sideways.
    expect([x, width, widest]).toEqual([0, 412, 412]);
    // Laid out in one piece, a text of right-to-left letters takes more than that.
    expect(await work()).toBeLessThan(20);
  }
});
