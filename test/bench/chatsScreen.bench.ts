// The chat list as people use it: 1,000 chats in a browser, scrolled on a slow processor.
import type { Page } from 'playwright-core';

import { countDrawnRows, takeDrawnRows } from './drawnRows';
import { measureScrolling } from './scrolling';
import { report } from './table';
import { portraitsOf } from '../../server/media';
import { newPerson } from '../../server/session/accounts';
import { startApp, type App } from '../browser/browser';

const ME = 1;
const CHATS = 1000;
/**
 * The people get the ids 50,000 to 50,999, clear of ME.
 */
const FIRST_ID = 50_000;

let app: App;
let page: Page;

const fill = ({ world }: App['server']) => {
  const date = Math.floor(Date.now() / 1000);
  for (let i = 0; i < CHATS; i++) {
    const id = FIRST_ID + i;
    const { avatar } = portraitsOf('person', 1 + (i % 9));
    world.people.set(id, newPerson({ id, name: `Собеседник ${i}`, avatar, online: i % 3 === 0 }));
    const chat = world.openChat(ME, { chatId: id, chatType: 'user' })!;
    world.write(chat, { from: id, text: `Встречаемся у входа в ${i % 24} часов.`, date });
  }
};

/**
 * Takes the index used in fill, not an id: send(5) writes as person 50,005.
 */
const send = (person: number) =>
  app.server.say(FIRST_ID + person, { chatId: ME, chatType: 'user' }, 'Я уже здесь');

beforeAll(async () => {
  app = await startApp();
  fill(app.server);
  page = await app.openAs(ME, '/');
  // An init script runs only in documents loaded after it was added, so the reload has to follow.
  await countDrawnRows(page);
  await page.reload();
  // This is the person whose message was written last.
  await page.getByText(`Собеседник ${CHATS - 1}`).waitFor();
  await page.waitForTimeout(3000);
}, 300_000);

afterAll(() => app.close());

test('one new message draws one row', async () => {
  for (const [where, person] of [
    ['on the screen', CHATS - 5],
    ['far down', 5],
  ] as const) {
    // Empties the set, so that rows drawn while loading, or for the message before, don't count.
    await takeDrawnRows(page);
    send(person);
    await page.waitForTimeout(1000);
    const drawn = await takeDrawnRows(page);
    report(`one new message in a chat ${where}: rows drawn`, drawn.length, 'rows', 2);
  }
});

const scroll = (what: string) =>
  measureScrolling(page, what, {
    distances: [-4000, -4000, 4000, -4000],
    row: '[role=button]',
    rowsAt: [200, 700],
  });

test('scrolling on a slow processor, alone and while 30 messages a second arrive', async () => {
  // The run without messages comes first, before the timer starts, to have something to hold the
  // second one against.
  await scroll('scrolling');
  // Every 33 ms or so one of the 1,000 writes, picked at random, so most messages come from chats
  // outside the visible part.
  const timer = setInterval(() => send(Math.floor(Math.random() * CHATS)), 1000 / 30);
  await scroll('the same while 30 messages a second arrive');
  clearInterval(timer);
});
