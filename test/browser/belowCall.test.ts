// What a call's full screen covers: nobody sees it, and nothing of it sounds into the call.
import { randomUUID } from 'node:crypto';

import type { Page } from 'playwright-core';

import { startApp, type App } from './browser';
import { pressControl } from './callMedia';
import { playSlowly } from './devices';
import { ANYA, MAXIM } from './people';
import { button, isGone, press } from './steps';
import { lock, untilClock } from './voiceTake';
import clips from '../../server/clips/clips.json';
import { clipAddress } from '../../server/media';
import { TestClient } from '../../server/testClient';
import { unreadIn } from '../../server/world/pages';
import { publishStory } from '../../server/world/stories';

const VIDEO = clips.tent;
const VOICE = 'low-voice.m4a';

let app: App;
let caller: TestClient;
/**
 * Set by `open` and used by the helpers below, so each test has to call `open` before it rings or
 * listens.
 */
let page: Page;

const TO_MAXIM = { chatId: MAXIM, chatType: 'user' } as const;

beforeAll(async () => {
  app = await startApp();
  caller = new TestClient(app.server, app.server.tokenFor(ANYA));
  // The client asks for calls only after the server has greeted it.
  await caller.next('start');
});
// A call left over from one test would still be there when the next one rings.
afterEach(() => app.server.world.calls.clear());
afterAll(async () => {
  caller.close();
  await app.close();
});

const open = async (path: string) => {
  // Scripts for the start of a page work only from the next load on, so a first page is opened
  // just to add them, and then the real one.
  page = await app.openAs(MAXIM, '/dev', { permissions: ['camera', 'microphone'] });
  await page.addInitScript(playSlowly);
  await page.addInitScript(keepPlayers);
  await page.goto(app.server.url + path);
};

/** They stand in no document. */
const keepPlayers = () => {
  const players = new Set<HTMLMediaElement>();
  Object.assign(window, { players });
  const { play } = HTMLMediaElement.prototype;
  // A plain function, since `this` is the player. It is noted before it plays, and the promise of
  // the real play goes back to the app unchanged.
  HTMLMediaElement.prototype.play = function () {
    players.add(this);
    return play.call(this);
  };
};
declare const players: Set<HTMLMediaElement>;

/**
 * Waits until exactly these files are heard, in the order in which their players first started;
 * without arguments it waits for silence. A player counts if it runs, isn't muted and has enough
 * data to go on. Those with a srcObject play a live stream, such as the voice of a call, and are
 * left out.
 */
const hear = (...files: string[]) =>
  expect
    .poll(() =>
      page.evaluate(() =>
        [...players]
          .filter(
            ({ paused, muted, readyState, srcObject }) =>
              !paused && !muted && !srcObject && readyState > 2,
          )
          .map(({ src }) => /[^/]*$/.exec(src)![0]),
      ),
    )
    .toEqual(files);

/**
 * Returns once the call can be answered on the page, so the full screen is up by then.
 */
const ring = async () => {
  const clientCallId = randomUUID();
  await caller.ask('callStart', { ...TO_MAXIM, media: 'audio', clientCallId });
  await button(page, 'Принять').waitFor();
};
/**
 * Needs an accepted call: the controls it presses belong to one that is going on.
 */
const minimize = async () => {
  await pressControl(page, 'Ещё');
  await press(page, 'Свернуть звонок');
};

test('a story waits', async () => {
  const story = { type: 'video', url: clipAddress(VIDEO.file), durationMs: 60_000 } as const;
  const audience = 'everyone';
  // Published before the page is opened, so that the story is there from the first load.
  publishStory(app.server.world, { from: ANYA, text: 'Утро', attachments: [story], audience });
  await open(`/story?authors=${ANYA}`);
  await hear(VIDEO.file);
  await ring();
  await hear();
  await press(page, 'Отклонить');
  // Declining is enough: the story goes on without another press.
  await hear(VIDEO.file);
});

test('a video in the viewer and a voice message fall silent, and a small call leaves room', async () => {
  for (const attachment of [
    { type: 'audio', url: clipAddress(VOICE), durationMs: 4000 },
    { type: 'video', url: clipAddress(VIDEO.file), width: VIDEO.width, height: VIDEO.height },
  ] as const) {
    // The voice message comes first and the video after it, both before the chat is opened.
    app.server.say(ANYA, TO_MAXIM, { text: '', attachments: [attachment] });
  }
  await open(`/chat/user/${ANYA}`);
  await press(page, /^Открыть видео/);
  await hear(VIDEO.file);
  await ring();
  await hear();
  await press(page, 'Отклонить');
  await press(page, 'Закрыть');

  await press(page, 'Воспроизвести голосовое');
  await hear(VOICE);
  await ring();
  await hear();
  await press(page, 'Принять');
  await minimize();
  const player = button(page, 'Воспроизвести').last();
  const back = button(page, 'Назад');
  // The free space between the lower edge of the back button and the upper edge of the player.
  // With the button at 10 and 40 high and the player at 120 it is 120 - 10 - 40 = 70; a negative
  // number means that they overlap.
  const gap = async () => {
    const [above, below] = [(await back.boundingBox())!, (await player.boundingBox())!];
    return below.y - above.y - above.height;
  };
  const during = await gap();
  expect(during).toBeGreaterThan(0);
  await press(page, 'Завершить звонок');
  await button(page, 'Завершить звонок').waitFor(isGone);
  // The small call has gone and nothing moved: the gap is the same to the pixel.
  expect(await gap()).toBe(during);
});

test('what is written below stays unread until the user is back', async () => {
  await open(`/chat/user/${ANYA}`);
  const chat = app.server.world.findChat(ANYA, TO_MAXIM)!;
  const unread = () => unreadIn(chat, MAXIM).map(({ text }) => text);
  await page.getByRole('textbox').waitFor();
  // Everything older is read first, so that the only unread text below can be the new one.
  await expect.poll(unread).toEqual([]);
  await ring();
  const { id } = app.server.say(ANYA, TO_MAXIM, 'Ты где?');
  // Attached is all that can be asked of it: the row is in the document, but the call covers it.
  await page.locator(`#zl-msg-${id}`).waitFor({ state: 'attached' });
  // It would be marked at once.
  await page.waitForTimeout(500);
  expect(unread()).toEqual(['Ты где?']);
  await press(page, 'Принять');
  await minimize();
  // The small call uncovers the chat, and the message is marked as read without being touched.
  await expect.poll(unread).toEqual([]);
});

test('a locked take goes on when the call is declined', async () => {
  await open(`/chat/user/${ANYA}`);
  await lock(page);
  await ring();
  await press(page, 'Отклонить');
  // The clock of the take gets on to 4, so the recording has outlived the ringing.
  await untilClock(page, 4);
});
