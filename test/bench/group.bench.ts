// The members of a group, in a browser on a slow processor: 10,000 of them, and a dozen.
import type { Page } from 'playwright-core';

import { measureScrolling, scrollPlainTexts } from './scrolling';
import { slowedDown } from './slowedDown';
import { report } from './table';
import { portraitsOf } from '../../server/media';
import { newPerson } from '../../server/session/accounts';
import { startApp, type App } from '../browser/browser';
import { ANYA, MAXIM } from '../browser/people';

const MEMBERS = 10_000;
const FEW = 12;
const ROUNDS = 5;
const [CROWD, CIRCLE] = [600_000, 600_001];
/**
 * Matches any button that holds a text with dir=auto, so it isn't limited to members.
 */
const ROW = '[role=button]:has([dir=auto])';

let app: App;
let page: Page;

const addGroup = ({ world, say }: App['server'], id: number, name: string, count: number) => {
  // Maxim and Anya make up the other two. For 10,000 that leaves ids 700,000 to 709,997, named
  // from 0 to 9,997.
  const members = Array.from({ length: count - 2 }, (_, i) => 700_000 + i);
  for (const [i, member] of members.entries()) {
    // Both groups count from the same first id, so the ten of the small one exist already and
    // belong to both. That is why "Участник 5" can be awaited in either.
    if (world.people.has(member)) continue;
    const { avatar } = portraitsOf('person', 1 + (i % 9));
    world.people.set(member, newPerson({ id: member, name: `Участник ${i}`, avatar }));
  }
  const { avatar } = portraitsOf('group', 101);
  const group = { id, name, owner: MAXIM, avatar, photos: [avatar] };
  world.groups.set(id, { ...group, admins: new Set() });
  const chat = { chatId: id, chatType: 'group' } as const;
  world.addChat(MAXIM, chat, [MAXIM, ANYA, ...members]);
  // openingTime waits for this text to know that the conversation is open, so both groups need it.
  say(MAXIM, chat, 'Всем привет');
};

beforeAll(async () => {
  app = await startApp();
  addGroup(app.server, CROWD, 'Толпа', MEMBERS);
  addGroup(app.server, CIRCLE, 'Кружок', FEW);
  page = await app.openAs(ANYA, '/', { hasTouch: true });
  await page.getByText('Толпа', { exact: true }).waitFor();
  await page.waitForTimeout(3000);
}, 300_000);

afterAll(() => app.close());

/** From the tap on the conversation's header to the members, the first time and later. */
const openingTime = async (name: string) => {
  await page.getByText(name, { exact: true }).first().click();
  // The chat list may show the same words as a preview; the last match is taken for the one in the
  // conversation.
  await page.getByText('Всем привет').last().waitFor();
  await page.waitForTimeout(1000);
  const time = await slowedDown(page, () =>
    page.evaluate(async (group) => {
      const titles = Array.from(document.querySelectorAll<HTMLElement>('[dir=auto]'));
      // The clock and the click are both in the page, so the way between the test and the browser
      // isn't measured.
      const start = performance.now();
      // The name can stand in the list as well as in the header, and the last one in the document
      // is clicked.
      titles
        .filter(({ textContent }) => textContent === group)
        .at(-1)!
        .click();
      while (!document.body.innerText.includes('Участник 5')) {
        await new Promise(requestAnimationFrame);
      }
      // A frame callback runs before its frame is painted, so one more frame lets the members
      // reach the screen.
      await new Promise(requestAnimationFrame);
      return performance.now() - start;
    }, name),
  );
  // Once from the members to the conversation and once more to the list, where the next call
  // starts.
  await page.goBack();
  await page.goBack();
  await page.waitForTimeout(500);
  return time;
};

test('10,000 members open as soon as a dozen', async () => {
  // The groups take turns and the fastest of five rounds counts, so a slow first opening or a busy
  // moment doesn't decide.
  let [many, few] = [Infinity, Infinity];
  for (let round = 0; round < ROUNDS; round++) {
    many = Math.min(many, await openingTime('Толпа'));
    few = Math.min(few, await openingTime('Кружок'));
  }
  report(`${FEW} members: opened after`, few, 'ms');
  report('10,000 members: opened after', many, 'ms');
  report('10,000 members: opened, beside a dozen', many / few, 'times', 2);
});

test('10,000 members scroll like plain texts', async () => {
  await page.goto(`${app.server.url}/group/${CROWD}`);
  await page.getByText('Участник 5', { exact: true }).waitFor();
  const scrollToEnd = () =>
    page.evaluate((row) => {
      const rows = Array.from(document.querySelectorAll<HTMLElement>(row));
      // Starts at a member's row and climbs to the nearest ancestor that scrolls. It is looked up
      // anew each time, as rows may have been replaced since.
      let list = rows.find(({ textContent }) => /^Участник \d/.test(textContent))!;
      while (!/auto|scroll/.test(getComputedStyle(list).overflowY)) list = list.parentElement!;
      // A value beyond the end is cut to the largest possible, so this lands at the very bottom.
      list.scrollTop = list.scrollHeight;
    }, ROW);
  const last = page.getByText(`Участник ${MEMBERS - 3}`, { exact: true });
  // One jump need not reach the last member, as the list can grow after it; the loop goes on until
  // number 9,997 is in the page.
  while (!(await last.count())) {
    await scrollToEnd();
    await page.waitForTimeout(30);
  }
  await page.waitForTimeout(2000);
  const members = await measureScrolling(page, 'members', {
    distances: [4000, -4000, 4000],
    by: 'finger',
    row: ROW,
    rowsAt: [300, 800],
  });
  // Counted after the end was reached, so it shows how many rows stay in the page for a list that
  // was scrolled through.
  report('members in the page', await page.locator(ROW).count(), 'of 10,000', 250);

  const texts = await scrollPlainTexts(app);
  // The shares become percentage points: 0.08 beside 0.05 gives 3. The result is negative if the
  // members drop fewer frames.
  const beyond = 100 * (members.dropped - texts.dropped);
  report('members: frames dropped beyond plain texts', beyond, '%', 10);
});
