/*
 * Checks which media files sound in a real page while the user plays clips, moves between screens,
 * records and logs out. Each test has its clips sent by openWith, which also sets the shared
 * `page` and patches it before the chat loads. The patch collects every element on which play is
 * called, and hear and skipToEnd look into that collection from inside the page. One app and its
 * server serve all the tests.
 */
import type { Page } from 'playwright-core';

import { startApp, type App } from './browser';
import { clockFrom, playSlowly } from './devices';
import { ANYA, MAXIM } from './people';
import { button, drag, isGone, longPress, messageMenu, press } from './steps';
import clips from '../../server/clips/clips.json';
import { clipAddress } from '../../server/media';
import type { Attachment } from '../../src/messages/types';

const PLAY = 'Воспроизвести голосовое';
const PAUSE = 'Пауза';

let app: App;
let page: Page;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());

/**
 * Exists only inside the page, where keepPlayers puts it on window; the declaration is for the
 * functions that are handed to evaluate.
 */
declare const players: Set<HTMLMediaElement>;

/** They stand in no document. */
const keepPlayers = () => {
  const known = new Set<HTMLMediaElement>();
  Object.assign(window, { players: known });
  // The built-in method is taken out before it is replaced, so that the new one can still start
  // the sound.
  const { play } = HTMLMediaElement.prototype;
  HTMLMediaElement.prototype.play = function () {
    known.add(this);
    return play.call(this);
  };
};

/**
 * Waits until exactly these files sound, in the order in which their players were first started;
 * with no arguments it waits for silence. A player that is still loading is not paused either, so
 * readyState has to show that there is data to go on with.
 */
const hear = (...files: string[]) =>
  expect
    .poll(() =>
      page.evaluate(() =>
        [...players]
          .filter(({ paused, readyState }) => !paused && readyState > 2)
          .map(({ src }) => /[^/]*$/.exec(src)![0]),
      ),
    )
    .toEqual(files);

const skipToEnd = () =>
  page.evaluate(() =>
    players.forEach((player) => {
      // Stops just short of the end, so that the clip finishes by itself and whatever follows it
      // is set off. Call this after hear: until the length is known, duration is NaN and the
      // assignment throws.
      if (!player.paused) player.currentTime = player.duration - 0.05;
    }),
  );

const untilClock = (seconds: number) =>
  page.locator('#zl-composer').getByText(clockFrom(seconds)).waitFor();

const voice = (file: string): Attachment => ({
  type: 'audio',
  url: clipAddress(file),
  durationMs: 4000,
});

/** Opens Maxim's chat, where he has just sent these; returns their rows. */
const openWith = async (...attachments: Attachment[]) => {
  // One message for each attachment, so the rows come back in the order of the arguments.
  const ids = attachments.map(
    (attachment) =>
      app.server.say(
        MAXIM,
        { chatId: ANYA, chatType: 'user' },
        { text: '', attachments: [attachment] },
      ).id,
  );
  page = await app.openAs(ANYA);
  // Init scripts take effect from the next load on, so both have to be added before goto.
  await page.addInitScript(keepPlayers);
  await page.addInitScript(playSlowly);
  await page.goto(`${app.server.url}/chat/user/${MAXIM}`);
  const rows = ids.map((id) => page.locator(`#zl-msg-${id}`));
  await rows.at(-1)!.waitFor();
  return rows;
};

test('a voice message goes on while the user looks around, and the next one follows', async () => {
  const [low, high] = await openWith(voice('low-voice.m4a'), voice('high-voice.m4a'));
  await low.getByRole('button', { name: PLAY }).click();
  await hear('low-voice.m4a');
  await press(page, 'Назад');
  const bar = button(page, 'Голосовое сообщение, Максим Дроздов. Открыть');
  await bar.waitFor();
  await page.getByRole('button', { name: /Лёша Рябинин/ }).click();
  await page.getByRole('textbox', { name: 'Сообщение' }).waitFor();
  await hear('low-voice.m4a');
  await skipToEnd();
  // The next clip starts although another chat is open.
  await hear('high-voice.m4a');

  await bar.last().click();
  await high.getByRole('button', { name: PAUSE }).click();
  await hear();
  await press(page, 'Воспроизвести');
  await hear('high-voice.m4a');
  await skipToEnd();
  await bar.waitFor(isGone);
  await hear();
});

test('a video note follows a voice message, and a video in the viewer silences both', async () => {
  const { file: clip, width, height } = clips.tent;
  const [low] = await openWith(
    voice('low-voice.m4a'),
    { type: 'videoNote', url: clipAddress(clips.lesha.file), durationMs: 7000 },
    { type: 'video', url: clipAddress(clip), width, height },
  );
  await low.getByRole('button', { name: PLAY }).click();
  await hear('low-voice.m4a');
  // The note starts without a click once the voice message has run out.
  await skipToEnd();
  await hear(clips.lesha.file);
  await button(page, /^Открыть видео/)
    .last()
    .click();
  // The list must match exactly, so this also proves that the voice message and the note are
  // silent.
  await hear(clip);
  await press(page, 'Закрыть');
  await hear();
});

test('a clip waits for a recording, and either it or the take under review sounds', async () => {
  const [row] = await openWith(voice('low-voice.m4a'));
  await page.context().grantPermissions(['microphone']);
  await row.getByRole('button', { name: PLAY }).click();
  await hear('low-voice.m4a');
  const record = button(page, 'Голосовое сообщение — удерживайте для записи');
  const { x, y } = (await record.boundingBox())!;
  await page.mouse.move(x + 20, y + 20);
  await page.mouse.down();
  // Pressing the record button is enough to silence the clip, before the finger moves.
  await hear();
  await untilClock(1);
  // Sliding up 70 pixels keeps the recording going without the finger: the clock still reaches 2
  // after the button is let go.
  await drag(page, { x: x + 20, y: y + 20 }, [0, -70]);
  await page.mouse.up();
  await untilClock(2);
  await press(page, 'Пауза — остановить запись');
  // The clip goes on by itself once the recording has stopped.
  await hear('low-voice.m4a');

  await press(page, 'Прослушать запись');
  await row.getByRole('button', { name: PLAY }).waitFor();
  // The name of the take is not known beforehand, so the matcher stands for one file without
  // "voice" in its name. As it is the only entry, the clip must be silent too.
  await hear(expect.not.stringContaining('voice') as string);
  await row.getByRole('button', { name: PLAY }).click();
  await button(page, 'Прослушать запись').waitFor();
  await hear('low-voice.m4a');
});

test('what was just recorded plays at once', async () => {
  await openWith(voice('low-voice.m4a'));
  await page.context().grantPermissions(['microphone']);
  await button(page, 'Голосовое сообщение — удерживайте для записи').hover();
  await page.mouse.down();
  await untilClock(2);
  await page.mouse.up();
  // The newest comes first.
  const own = page.locator('[id^=zl-msg-]').first();
  await own.getByText(clockFrom(2)).waitFor();
  // It plays for two seconds, which a busy machine may need for the click alone.
  await Promise.all([
    button(page, 'Голосовое сообщение, Вы. Открыть').waitFor(),
    own.getByRole('button', { name: PLAY }).click(),
  ]);
});

test('a clip that is slow to come can be called off, and a missing one ends as paused', async () => {
  const [row] = await openWith(voice('high-voice.m4a'));
  const file = /high-voice/;
  let requests = 0;
  // The first request gets no answer and hangs, which leaves time to call it off; each later one
  // gets status 500.
  await page.route(file, (route) => (requests++ ? route.fulfill({ status: 500 }) : undefined));
  const play = row.getByRole('button', { name: PLAY });
  await play.click();
  await row.getByRole('progressbar').waitFor();
  // A second click while the clip is loading calls it off.
  await play.click();
  const isPaused = () => button(page, 'Воспроизвести').waitFor();
  await isPaused();

  await play.click();
  await row.getByRole('progressbar').waitFor();
  await isPaused();
  // Shows that the second try asked for the file again and did not just wait for the first
  // request.
  expect(requests).toBeGreaterThan(1);
  await page.unroute(file);
  await play.click();
  await hear('high-voice.m4a');
});

test('a clip outlives a cut line, but not its user’s session', async () => {
  const [row] = await openWith(voice('low-voice.m4a'));
  await row.getByRole('button', { name: PLAY }).click();
  await hear('low-voice.m4a');
  // The clip must go on through the cut and the change of screen, and fall silent only at the
  // logout below.
  app.server.faults.cut();
  await press(page, 'Назад');
  await hear('low-voice.m4a');
  await page.getByRole('tab', { name: 'Настройки' }).click();
  await press(page, 'Выйти');
  await page.getByText('Ваш номер телефона').waitFor();
  await hear();
});

test('a finger that rests on the play button opens the menu, and nothing sounds', async () => {
  const [row] = await openWith(voice('low-voice.m4a'));
  await longPress(row.getByRole('button', { name: PLAY }), messageMenu(page));
  await hear();
});
