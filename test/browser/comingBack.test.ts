/*
 * Checks in a browser that screens behind others keep working and that going back leads where one
 * expects. Messages are put in place through the server first, so that chats, comments and
 * profiles link to each other, and the tests then walk along those links, reading the address
 * after most steps. One app is shared, and what is said in one test stays in the chats for the
 * next.
 */
import { startApp, TABLET, type App } from './browser';
import { ANYA, ELENA, LYOSHA, MAXIM } from './people';
import { button, choose, longPress, message, press, words } from './steps';
import { forwardsOf } from '../../server/world/forwards';

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());

const WALKS = { chatId: 201, chatType: 'channel' } as const;

test('a feed and its comments go on hearing what comes when a second screen of them has closed', async () => {
  const { say, world } = app.server;
  const post = say(LYOSHA, WALKS, 'Куда пойдём?');
  const comments = { chatId: post.id, chatType: 'external-resource' } as const;
  // The post is forwarded into its own comments, which gives the comments a link back to the
  // channel. That is how the same two screens can be opened twice on top of each other.
  const attachments = forwardsOf(world, LYOSHA, [post.id]);
  say(LYOSHA, comments, { text: 'Вот же', attachments });

  const page = await app.openAs(ELENA, `/channel/${WALKS.chatId}`);
  const discuss = () =>
    page
      .locator(`#zl-msg-${post.id}`)
      .last()
      .getByRole('button', { name: /Комментарии/ })
      .click();
  // Speaks only once the screen is in front, so the text can't come from what was loaded when it
  // opened.
  const hears = async (where: typeof WALKS | typeof comments, text: string) => {
    say(LYOSHA, where, text);
    await words(page, text).last().waitFor();
  };
  // The stack becomes feed, comments, feed, comments. Each step back closes the second screen of a
  // kind, and the first one must still get new messages.
  await discuss();
  await press(page, /^Открыть канал/);
  await page.waitForURL(/\/channel\/201$/);
  await discuss();
  await page.waitForURL(/\/chat\//);
  await hears(comments, 'Четвёртый экран');
  await page.goBack();
  await hears(WALKS, 'Третий экран');
  await page.goBack();
  await hears(comments, 'Второй экран');
  await page.goBack();
  await hears(WALKS, 'Первый экран');
});

test('a profile leads back to the chat that is open already, also after a reload', async () => {
  const { say, world } = app.server;
  const forwarded = (from: number) =>
    forwardsOf(world, ANYA, [say(from, { chatId: ANYA, chatType: 'user' }, 'Привет всем').id]);
  // Each chat gets a message forwarded from the other person, so a profile opened in one chat
  // leads to the other chat.
  const [ofMaxim, ofElena] = [forwarded(MAXIM), forwarded(ELENA)];
  say(MAXIM, { chatId: ANYA, chatType: 'user' }, { text: '', attachments: ofElena });
  say(ELENA, { chatId: ANYA, chatType: 'user' }, { text: '', attachments: ofMaxim });

  const page = await app.openAs(ANYA, '/');
  const chats = page.getByPlaceholder('Поиск чатов, каналов и людей');
  await press(page, /^Максим Дроздов/);
  await press(page, 'Открыть профиль Елена Верескова');
  await press(page, 'Открыть чат');
  await page.waitForURL(/\/chat\/user\/3$/);
  await press(page, 'Открыть профиль Максим Дроздов');
  await press(page, 'Открыть чат');
  await page.waitForURL(/\/chat\/user\/2$/);
  // One step from the second chat reaches the list, so the profiles and the first chat haven't
  // piled up behind it.
  await page.goBack();
  await chats.waitFor();

  await press(page, /^Максим Дроздов/);
  // The same label twice: the first press opens the chat from the list, the second opens the
  // profile from within the chat.
  await press(page, /^Максим Дроздов/);
  await page.waitForURL(/\/user\/2$/);
  await page.reload();
  await press(page, 'Открыть чат');
  await page.waitForURL(/\/chat\/user\/2$/);
  await page.getByPlaceholder('Сообщение').waitFor();
});

test('on a tablet, back leads from somebody who reacted to the message', async () => {
  app.server.say(MAXIM, { chatId: ANYA, chatType: 'user' }, 'Смешная история');
  const page = await app.openAs(ANYA, '/', { viewport: TABLET, screen: TABLET });
  await press(page, /^Максим Дроздов/);
  await choose(page, 'Смешная история', 'Смешно');
  const reaction = message(page, 'Смешная история').getByRole('button', { name: /«Смешно»: 1/ });
  // A long press on the reaction, unlike a plain one, offers the profile of whoever gave it.
  await longPress(reaction, button(page, /Открыть профиль$/));
  await press(page, /Открыть профиль$/);
  await press(page, 'Назад');
  await words(page, 'Смешная история').waitFor();
});
