/*
 * Drives signing in, signing up and logging out in a browser page against a test server, through
 * the number, the code, the name, the key and the username, until the field for searching chats
 * stands for success. Small helpers do what a person does on each screen, while the tests disturb
 * the server through its faults or change the people in its world. One server serves all the
 * tests: accounts made for a number stay, and what is put back after each test is the faults and
 * the invitation mode. So a test that takes somebody out of the world has to put them back itself.
 */
import type { Page } from 'playwright-core';

import { startApp, type App } from './browser';
import { ANYA, MAXIM } from './people';
import { giveUpLate, longPress } from './steps';
import { TestClient } from '../../server/testClient';

/** Nobody has this number yet, and its code needs the captcha. */
const NEW_NUMBER = '0000000010';

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());
// A fault that is still armed, or the mode set by the first test, would otherwise reach into the
// next test.
afterEach(() => {
  app.server.faults.clear();
  app.server.world.invitationMode = 'entry';
});

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

/**
 * Key by key rather than in one go, so the field handles each digit as it does for a person. The
 * country code is added here, so callers pass the ten digits after it.
 */
const typeNumber = (page: Page, digits: string) =>
  page.getByPlaceholder('+7 900 123-45-67').pressSequentially(`+7${digits}`);

const passCaptcha = async (page: Page) => {
  // Once it has slid in: inside its frame nothing seems to move, and a click would miss.
  await page.getByRole('button', { name: 'Закрыть' }).click({ trial: true });
  // The checkbox sits in a frame within a frame, and each has to be entered in turn.
  await page.frameLocator('iframe').frameLocator('iframe').getByRole('checkbox').click();
};

/** Once the field is ready for it. */
const typeCode = async (page: Page, code: string) => {
  // The keyboard types into whatever has the focus, so digits sent before the field has it would
  // be lost. Waiting also checks that the focus comes back after a refused code.
  await page.locator('[aria-label="Код подтверждения"]:focus').waitFor();
  await page.keyboard.type(code);
};

/** Screens beneath the one on top may show the same text. */
const says = (page: Page, text: string) => page.getByText(text).last().waitFor();

const chats = (page: Page) => page.getByPlaceholder('Поиск чатов, каналов и людей');

// In this mode the key is asked for together with the name. The two reloads show that both the
// session and the logout are kept beyond the life of the page.
test('a new user signs up, chooses a username, comes back at once and logs out', async () => {
  app.server.world.invitationMode = 'registration';
  const page = await app.open();
  expect(await page.title()).toBe('Зелори');
  await typeNumber(page, NEW_NUMBER);
  await press(page, 'Получить код');
  await passCaptcha(page);

  // The fourth digit sends the code, there is no button to press. After the refusal the next four
  // are typed without deleting anything, so the field has to have emptied itself.
  await typeCode(page, '0000');
  await says(page, 'Неверный код');
  await typeCode(page, '1111');

  await page.getByPlaceholder('Имя', { exact: true }).fill('Ника');
  // The name alone is not enough here: the button waits for the key as well.
  expect(await page.getByRole('button', { name: 'Продолжить' }).isDisabled()).toBe(true);
  await page.getByPlaceholder('Ключ приглашения').fill('aaaa-2222');
  await press(page, 'Продолжить');

  await page.getByPlaceholder('username').pressSequentially('nika_new');
  await page.getByText('Свободно').waitFor();
  await press(page, 'Продолжить');
  await chats(page).waitFor();

  await page.reload();
  await chats(page).waitFor();
  await page.getByRole('tab', { name: 'Настройки' }).click();
  await page.getByText('@nika_new').waitFor();
  await press(page, 'Выйти');
  await page.getByText('Ваш номер телефона').waitFor();
  await page.reload();
  await page.getByText('Ваш номер телефона').waitFor();
});

/** What the request does is done, but the line breaks before anybody hears of it. */
const cutDuring = async (type: string, act: () => Promise<void>) => {
  // The order matters. The answer is set to be dropped before the act, and the line is cut only
  // once the server has the request, else the request itself might be lost and nothing would be
  // done. Requests of earlier tests are in the list too, so the count is compared: with one
  // `checkPhone4` there before, it waits for the second.
  const { faults, received } = app.server;
  const sent = () => received.filter((request) => request.type === type).length;
  const before = sent();
  faults.dropAnswers(type, 1);
  await act();
  await expect.poll(sent).toBeGreaterThan(before);
  faults.cut();
};

test('a line that breaks at any step says so and keeps what was entered', async () => {
  const page = await app.open();
  const noConnection = 'Нет соединения с сервером';

  await typeNumber(page, '0000000031');
  await cutDuring('checkPhone4', () => press(page, 'Получить код'));
  await says(page, noConnection);
  // The number is not typed again: it has to have stayed in its field.
  await press(page, 'Получить код');

  await cutDuring('ackPhone2', () => typeCode(page, '1111'));
  await says(page, noConnection);
  await typeCode(page, '1111');

  await page.getByPlaceholder('Имя', { exact: true }).fill('Зоя');
  await cutDuring('registerByPhone', () => press(page, 'Продолжить'));
  await says(page, noConnection);
  expect(await page.getByPlaceholder('Имя', { exact: true }).inputValue()).toBe('Зоя');

  // The account is there all the same, and the code is used up.
  await press(page, 'Продолжить');
  await says(page, 'Неверный код');
  // Two steps back lead from the name to the number, where a new code can be had. The number has
  // an account by now, so after this code comes the key and no name is asked for.
  await page.goBack();
  await page.goBack();
  await press(page, 'Получить код');
  await typeCode(page, '1111');

  // Without a key nobody enters.
  await page.getByPlaceholder('Ключ приглашения').fill('bbbb3333');
  // From here on only answers get lost.
  await cutDuring('redeemInviteKey', () => press(page, 'Войти'));
  // Nothing is pressed a second time here or after the username: the next screen has to come by
  // itself although the answer was lost.
  await page.getByPlaceholder('username').pressSequentially('zoya_new');
  await page.getByText('Свободно').waitFor();
  await cutDuring('setUsername', () => press(page, 'Продолжить'));
  await chats(page).waitFor();
});

// The first two links hold a name, while their goals hold a numeric id, so the name has to be
// looked up and what follows the question mark carried along.
test('a link leads to its goal after signing in, and back from there to the chats', async () => {
  const goals = [
    ['/u/tihie_marshruty?post=5', /\/channel\/\d+\?post=5/],
    ['/u/polivaika_bot?start=abc', /\/chat\/bot\/\d+\?.*start=abc/],
    ['/user/2', /\/user\/2/],
  ] as const;
  // Each link gets a page that is signed out, and its context is closed at the end. Going back
  // must lead to the chats, not to the form for signing in.
  for (const [link, goal] of goals) {
    const page = await app.open(link);
    await typeNumber(page, '0000000001');
    await press(page, 'Получить код');
    await typeCode(page, '1111');
    await page.waitForURL(goal);
    await page.goBack();
    await chats(page).waitFor();
    await page.context().close();
  }
});

test('a code that is being checked holds nobody up, and its late refusal disturbs nothing', async () => {
  const { faults, received } = app.server;
  const page = await app.open();
  // Else the time for the answer might run out, and nobody would be held up any more.
  await page.evaluate(giveUpLate);
  await typeNumber(page, '0000000001');
  await press(page, 'Получить код');
  // Held before the wrong code is typed, so that its refusal is still on the way when the number
  // is changed.
  faults.holdAnswers('ackPhone2');
  await typeCode(page, '0000');
  // The server must have the wrong code before the person leaves the screen, or there would be no
  // late answer to test.
  await expect.poll(() => received.at(-1)?.type).toBe('ackPhone2');

  await page.getByRole('button', { name: 'Изменить номер' }).click();
  await press(page, 'Получить код');
  // Half of the new code is in the field when the old refusal arrives. Were the field emptied by
  // it, the later `11` would make two digits instead of four, and the chats would never come.
  await typeCode(page, '11');
  faults.releaseAnswers('ackPhone2');
  // Nothing on the page should tell that the refusal has come, so there is nothing to wait for but
  // time.
  await page.waitForTimeout(200);
  await typeCode(page, '11');
  await chats(page).waitFor();
});

test('a second press on the button leaves the focus in the field for the code', async () => {
  const page = await app.open();
  await typeNumber(page, '0000000001');
  // Measured before the first press, since the button may be gone afterwards. The second press
  // goes to the same point of the window, whatever lies there by then.
  const { x, y, width } = (await page.getByRole('button', { name: 'Получить код' }).boundingBox())!;
  const at = [x + width / 2, y + 10] as const;
  await page.mouse.click(...at);
  // The second press has to come when the field already has the focus, else it could not take it
  // away. `typeCode` then asks for the focus once more.
  await page.locator('[aria-label="Код подтверждения"]:focus').waitFor();
  await page.mouse.click(...at);
  await typeCode(page, '1111');
  await chats(page).waitFor();
});

test('on a network that swallows everything, a press is one attempt', async () => {
  const page = await app.open();
  // The reload comes after the clock is in place, so the app starts with the timers that the test
  // moves.
  await page.clock.install();
  await page.reload();
  await typeNumber(page, '0000000001');
  app.server.faults.swallowsWebSockets = true;
  // A handler that does nothing leaves the request hanging: it neither fails nor gets an answer.
  // With WebSockets swallowed too, cutting the line leaves no way to connect again.
  await page.route('**/socket.io/**', () => {});
  app.server.faults.cut();
  await press(page, 'Получить код');
  // A WebSocket gets five seconds, polling fifteen, and there are pauses between.
  for (let seconds = 0; seconds < 25; seconds++) {
    // In steps of a second, with a visit to the page after each, so that what happens outside the
    // clock, such as a socket closing, gets its turn. The two limits make 20 seconds, which leaves
    // 5 for the pauses.
    await page.clock.runFor(1000);
    await page.waitForFunction(() => true);
  }
  await says(page, 'Нет соединения с сервером');
  // Before the server lets go of what it has swallowed, of which the browser would complain.
  await page.close();
});

test('whoever lets the browser keep nothing of the site can sign in all the same', async () => {
  const page = await app.open();
  // Runs before the scripts of the page, but only from the next load on, hence the reload. The
  // getters throw as soon as the storage is touched, before any method of it is called.
  await page.addInitScript(() => {
    const get = () => {
      throw new DOMException('Access is denied for this document.', 'SecurityError');
    };
    Object.defineProperties(window, { localStorage: { get }, sessionStorage: { get } });
  });
  await page.clock.install();
  await page.reload();
  // Until the app gives up on the storage, and then on the name of the device in it.
  for (let seconds = 0; seconds < 15; seconds++) {
    await page.clock.runFor(1000);
    await page.waitForFunction(() => true);
  }
  await page.clock.resume();
  await typeNumber(page, '0000000001');
  await press(page, 'Получить код');
  await typeCode(page, '1111');
  await chats(page).waitFor();
});

test('a refused key stays to be corrected, even if nobody says whether one is needed', async () => {
  const page = await app.open();
  await typeNumber(page, '0000000032');
  await press(page, 'Получить код');
  await typeCode(page, '1111');
  await page.getByPlaceholder('Имя', { exact: true }).fill('Рита');
  const key = page.getByPlaceholder('Ключ приглашения');
  await key.fill('zzzz9999');
  // An empty answer tells nothing about whether a key is needed. It is meant for the next such
  // request, so it is set just before the press.
  app.server.faults.answerNext('getInviteConfig', {});
  await press(page, 'Продолжить');
  await says(page, 'Неверный ключ приглашения');
  // The empty answer may come after the message, so the key is looked at once that has had time to
  // do harm.
  await page.waitForTimeout(200);
  expect(await key.inputValue()).toBe('zzzz9999');
});

test('the answer about the phone moves no button under the finger', async () => {
  const person = app.server.world.people.get(9)!;
  person.phoneConfirmed = false;
  // The page starts with a session already in its storage, so it opens signed in as someone whose
  // phone is not confirmed.
  const session = [{ name: 'secure:auth_jwt', value: app.server.tokenFor(person.id) }];
  const origins = [{ origin: app.server.url, localStorage: session }];
  const page = await app.open('/', { storageState: { cookies: [], origins } });
  const check = page.getByRole('button', { name: 'Проверить снова' });
  const place = await check.boundingBox();
  await check.click();
  await says(page, 'Телефон всё ещё не подтверждён');
  // The whole box is compared, position and size, so the message has to appear without shifting or
  // stretching the button.
  expect(await check.boundingBox()).toEqual(place);
  person.phoneConfirmed = true;
  await check.click();
  await chats(page).waitFor();
});

test('a logout without a connection holds, though the app is closed at once', async () => {
  const page = await app.openAs(MAXIM, '/');
  await chats(page).waitFor();
  await page.getByRole('tab', { name: 'Настройки' }).click();
  // Both are needed: being offline prevents a new connection, and the cut ends the one that is
  // open.
  await page.context().setOffline(true);
  app.server.faults.cut(MAXIM);
  await press(page, 'Выйти');
  await says(page, 'Ваш номер телефона');
  // The page can't load again without a network. If the logout had only changed what is on screen,
  // the session would be back after this reload.
  await page.context().setOffline(false);
  await page.reload();
  await says(page, 'Ваш номер телефона');
});

test('whoever signs in next begins at the chats, wherever the last user was', async () => {
  const page = await app.openAs(MAXIM, '/');
  await page.getByRole('tab', { name: 'Настройки' }).click();
  await press(page, 'Выйти');
  await typeNumber(page, '0000000001');
  await press(page, 'Получить код');
  await typeCode(page, '1111');
  // The last user left from the settings, so that tab would be selected here if the place were
  // carried over.
  await page.getByRole('tab', { name: 'Чаты', selected: true }).waitFor();
});

test('a link that the last user had opened is nothing for the next', async () => {
  const page = await app.openAs(ANYA, '/u/nobody_here');
  await says(page, 'Здесь никого нет');
  // A second device of the same person. It waits for its greeting before it asks, and its request
  // ends the session in the browser but not its own.
  const tablet = new TestClient(app.server, app.server.tokenFor(ANYA));
  await tablet.next('start');
  await tablet.ask('revokeOtherSessions');
  await typeNumber(page, '0000000002');
  await press(page, 'Получить код');
  await typeCode(page, '1111');
  // The click succeeds only if the chat is in the list and nothing lies over it, so the page of
  // the old link can't be open.
  await page.getByText('Аня Верескова', { exact: true }).first().click();
  tablet.close();
});

test('an open menu closes with the session that is ended from elsewhere', async () => {
  const page = await app.openAs(ANYA, '/');
  const sheet = page.locator('#zl-action-sheet');
  await longPress(page.getByText('Елена Верескова').first(), sheet);
  const { people } = app.server.world;
  // Kept to be put back below, since later tests share this world. With her gone, the page that
  // connects again after the cut finds its session ended.
  const anya = people.get(ANYA)!;
  people.delete(ANYA);
  app.server.faults.cut(ANYA);
  await says(page, 'Ваш номер телефона');
  people.set(ANYA, anya);
  await sheet.waitFor({ state: 'detached' });
});
