// A chat of photos and albums beside the same chat of texts, on a slow processor.
import type { Page } from 'playwright-core';

import { takePhotos } from './photos';
import { scrollChat } from './scrolling';
import { report } from './table';
import { videoNote } from '../../server/content/media';
import { clipAddress } from '../../server/media';
import { messageRecord } from '../../server/world/views';
import type { Attachment } from '../../src/messages/types';
import { startApp, type App } from '../browser/browser';

const ME = 1;
const MAXIM = 2;
const ELENA = 3;
const LYOSHA = 6;
const TIMUR = 8;
const NIKOLAI = 4;
const GLEB = 10;
const MESSAGES = 500;

let app: App;
let page: Page;

const fill = (
  with_: number,
  contentOf: (i: number) => { text: string; attachments?: Attachment[] },
) => {
  const { world } = app.server;
  const chat = world.openChat(ME, { chatId: with_, chatType: 'user' })!;
  // Messages stand ten minutes apart and the last is ten minutes old: 500 of them begin 300,000
  // seconds, about three and a half days, ago.
  const start = Math.floor(Date.now() / 1000) - MESSAGES * 600;
  // The records come back oldest first, and messages 0, 3, 6 and so on are the user's own.
  return Array.from({ length: MESSAGES }, (_, i) =>
    messageRecord(
      world.write(chat, { from: i % 3 ? with_ : ME, date: start + i * 600, ...contentOf(i) }),
      ME,
    ),
  );
};

/**
 * The tests share this page, and `scrollChat` goes back at its end, so the next chat can be tapped
 * in the list.
 */
const scroll = (name: RegExp, what: string, records: object[]) =>
  scrollChat(app, page, { name, what, records });

beforeAll(async () => {
  app = await startApp();
  // The chats are opened by a tap, which Playwright refuses on a page without touch.
  page = await app.openAs(ME, '/', { hasTouch: true });
}, 300_000);

afterAll(() => app.close());

test('photos and albums scroll like texts', async () => {
  // Message i takes its photos from 3 * i on. Message 3 has an album of six, photos 9 to 14, so it
  // overlaps with message 4, which shows photo 12. The last album, of message 498, takes 1494 to
  // 1498, so 1,500 photos suffice.
  const photos = await takePhotos(app, page, 3 * MESSAGES);
  const caption = 'Доброе утро! Мы уже на месте, смотрите, какой вид.';
  /** One photo, one photo, an album of three to six. */
  const pictured = fill(ELENA, (i) => ({
    text: i % 4 ? '' : caption,
    attachments: photos.slice(3 * i, 3 * i + (i % 3 ? 1 : 3 + (i % 4))),
  }));
  // One to four captions by turns, so that these rows differ in height too.
  const written = fill(MAXIM, (i) => ({ text: `${caption} `.repeat(1 + (i % 4)) }));
  // Without a graphics card the processor draws the frosted bars, which hides what the rows cost.
  await page.addStyleTag({ content: '* { backdrop-filter: none !important }' });

  const texts = await scroll(/Максим Дроздов/, 'texts', written);
  const media = await scroll(/Елена Верескова/, 'photos and albums', pictured);
  // Both figures are shares of the frames, so 0.03 against 0.025 gives 0.5 percentage points, and
  // a negative result means that the photos did better.
  report('frames dropped more than by texts', 100 * (media.dropped - texts.dropped), '%', 1);
  report('late frames more than with texts', 100 * (media.late - texts.late), '%', 10);
  report('work for photos beside that for texts', media.work / texts.work, 'times', 1.6);
});

test('voice messages scroll like texts of their height', async () => {
  // Goes 0, 7, 14, 21, 28, 3 and on through the values from 0 to 31, as 7 and 32 share no factor.
  const waveform = Array.from({ length: 100 }, (_, i) => (i * 7) % 32);
  const voice = { type: 'audio', url: clipAddress('low-voice.m4a'), durationMs: 9000 } as const;
  const spoken = fill(LYOSHA, () => ({ text: '', attachments: [{ ...voice, waveform }] }));
  const written = fill(TIMUR, () => ({ text: 'Мы уже на месте, смотрите, какой отсюда вид' }));
  const texts = await scroll(/Тимур Валеев/, 'short texts', written);
  const voices = await scroll(/Лёша Рябинин/, 'voice messages', spoken);
  report('frames dropped more than by short texts', 100 * (voices.dropped - texts.dropped), '%', 1);
  report('work for voices beside that for short texts', voices.work / texts.work, 'times', 1.3);
});

test('video notes scroll like texts of their height', async () => {
  const notes = [videoNote('lesha'), videoNote('cat-on-sill')];
  // The two clips take turns, so neighbours never show the same one.
  const round = fill(NIKOLAI, (i) => ({ text: '', attachments: [notes[i % 2]] }));
  const written = fill(GLEB, () => ({ text: 'Мы уже на месте, смотрите, какой вид. '.repeat(11) }));
  const texts = await scroll(/Глеб Ясенев/, 'long texts', written);
  const circles = await scroll(/Николай Вересков/, 'video notes', round);
  report('frames dropped more than by long texts', 100 * (circles.dropped - texts.dropped), '%', 1);
  report(
    'work for video notes beside that for long texts',
    circles.work / texts.work,
    'times',
    1.3,
  );
});
