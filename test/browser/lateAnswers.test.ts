// Answers are held back and let go in any order while the user goes elsewhere. What was asked somewhere
// happens only there.
import type { Page } from 'playwright-core';

import { readMarkup } from '../../server/content/markup';
import { dice } from '../apps';
import { PHONE, startApp, TABLET, type App } from './browser';
import { ANYA, ELENA, MAXIM } from './people';

const INVITATION = 'our-team';
const GROUP = 103;

/** What a press on these words in a chat asks the server, and what the answer shows. */
const QUESTIONS = {
  resolveHandle: { words: '@tvaleev', shows: '/user/8' },
  resolveShareLink: { words: 'наша команда', shows: `/chat/group/${GROUP}` },
  botCallback: { words: 'Полить', shows: 'Полито' },
};
type Question = keyof typeof QUESTIONS;
const ALL = Object.keys(QUESTIONS) as Question[];

let app: App;

beforeAll(async () => (app = await startApp()));
afterEach(() => app.server.faults.clear());
afterAll(() => app.close());

const sent = (type: string) => app.server.received.filter((one) => one.type === type).length;

/** Whatever an answer sets going on the screen has begun by then. */
const aMoment = (page: Page) =>
  page.evaluate(async () => {
    for (let frames = 0; frames < 12; frames++) await new Promise(requestAnimationFrame);
  });

const pathOf = (page: Page) => new URL(page.url()).pathname;

/** The address says nothing about the pane. */
const whatShows = async (page: Page) => [
  pathOf(page),
  ...(await page.locator('#zl-action-sheet').allInnerTexts()),
  ...(await page.getByRole('heading').allInnerTexts()),
];

const sayWhatToPress = () => {
  const { say, url, world } = app.server;
  world.groups.get(GROUP)!.invitation = INVITATION;
  const text = `Это @tvaleev, <a ${url}/s/${INVITATION}>наша команда</a>`;
  const inlineKeyboard = [[{ text: 'Полить', callbackData: 'water' }]];
  for (const friend of [ANYA, ELENA])
    say(friend, { chatId: MAXIM, chatType: 'user' }, { ...readMarkup(text), inlineKeyboard });
};

test.each([
  ['phone', PHONE],
  ['tablet', TABLET],
])('on a %s', async (_, size) => {
  const { faults } = app.server;
  const { oneOf, steps } = dice({ seed: 5, steps: 30 });
  sayWhatToPress();
  const page = await app.openAs(MAXIM, '/', { viewport: size, screen: size });
  const log: string[] = [];

  /** Each arrival somewhere is a place of its own. */
  let place = 0;
  let isInChat = false;
  const asked = new Map<Question, number>();

  const goToChat = async () => {
    for (; pathOf(page) !== '/'; await aMoment(page)) await page.goBack();
    const name = oneOf(['Аня Верескова', 'Елена Верескова']);
    await page.getByRole('button').filter({ hasText: name }).first().click();
    // The other one's chat shows the same text.
    await page.getByRole('heading', { name }).last().waitFor();
    await page.getByText('@tvaleev').last().waitFor();
    place++;
    isInChat = true;
  };

  const ask = async (question: Question) => {
    if (!isInChat || asked.has(question)) return;
    faults.holdAnswers(question);
    if (question === 'botCallback') faults.answerNext(question, { status: true, toast: 'Полито' });
    const before = sent(question);
    await page.getByText(QUESTIONS[question].words).last().click();
    await expect.poll(() => sent(question), { message: log.join('\n') }).toBe(before + 1);
    // A link is looked up on a page of its own.
    isInChat = question !== 'resolveShareLink';
    if (!isInChat) place++;
    asked.set(question, place);
  };

  const answer = async (question: Question) => {
    if (!asked.has(question)) return;
    // What a bot says moves nobody, and is shown wherever they are.
    const isToShow = asked.get(question) === place || question === 'botCallback';
    asked.delete(question);
    const before = [sent('joinRoomByInvite'), await whatShows(page)];
    faults.releaseAnswers(question);
    if (isToShow) {
      await expect
        .poll(() => whatShows(page))
        .toContainEqual(expect.stringContaining(QUESTIONS[question].shows));
      await page.keyboard.press('Escape');
      await goToChat();
    } else {
      await aMoment(page);
      expect([sent('joinRoomByInvite'), await whatShows(page)], log.join('\n')).toEqual(before);
    }
  };

  await goToChat();
  for (let step = 0; step < steps; step++) {
    const act = oneOf([ask, ask, answer, goToChat]);
    const question = oneOf(ALL);
    log.push(`${act.name} ${question}`);
    await act(question);
  }
});

test('a username saved late leaves the chat open that was opened above its step', async () => {
  const { faults, say } = app.server;
  faults.answerNext('getOnboardingState', { status: true, needsOnboarding: true });
  const page = await app.openAs(ANYA, '/');
  await page.getByPlaceholder('username').fill('anya_new');
  await page.getByText('Свободно').waitFor();
  faults.holdAnswers('setUsername');
  const before = sent('setUsername');
  await page.getByRole('button', { name: 'Продолжить' }).click();
  await expect.poll(() => sent('setUsername')).toBe(before + 1);

  say(ELENA, { chatId: ANYA, chatType: 'user' }, 'Ты тут?');
  await page.getByRole('button').filter({ hasText: 'Ты тут?' }).last().click();
  await page.waitForURL(/\/chat\/user\/3/);
  faults.releaseAnswers('setUsername');
  await aMoment(page);
  expect(pathOf(page)).toBe('/chat/user/3');
  await page.goBack();
  await page.getByPlaceholder('Поиск чатов, каналов и людей').waitFor();
});
