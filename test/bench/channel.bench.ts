// A channel's feed beside a chat that holds the same: 5,000 texts and photos, on a slow processor.
import type { Page } from 'playwright-core';

import { takePhotos } from './photos';
import { scrollChat } from './scrolling';
import { report } from './table';
import { messageRecord } from '../../server/world/views';
import type { Attachment } from '../../src/messages/types';
import type { ChatRef } from '../../src/store/chatKey';
import { startApp, type App } from '../browser/browser';
import { ANYA, ELENA, LYOSHA } from '../browser/people';

const POSTS = 5000;
const TEXT = 'Дорога, по которой хочется опоздать: сосны, песок и ни одного указателя. ';

let app: App;
let page: Page;

beforeAll(async () => {
  app = await startApp();
  page = await app.openAs(ANYA, '/', { hasTouch: true });
}, 300_000);

afterAll(() => app.close());

/** All at once: what the page then holds is the same as after 100 pages. */
const scroll = async (chat: ChatRef, name: RegExp, what: string, photos: Attachment[]) => {
  const { world } = app.server;
  const start = Math.floor(Date.now() / 1000) - POSTS * 600;
  const records = Array.from({ length: POSTS }, (_, i) => {
    const post = {
      from: chat.chatType === 'channel' ? LYOSHA : ELENA,
      date: start + i * 600,
      text: TEXT.repeat(1 + (i % 4)),
      attachments: i % 2 ? [photos[i]] : [],
    };
    return messageRecord(world.write(world.openChat(ANYA, chat)!, post), ANYA);
  });
  return scrollChat(app, page, { name, what, records });
};

test('5,000 posts with photos scroll like a chat', async () => {
  const photos = await takePhotos(app, page, POSTS);
  // Without a graphics card the processor draws the frosted bars, which hides what the rows cost.
  await page.addStyleTag({ content: '* { backdrop-filter: none !important }' });
  const chat = await scroll({ chatId: ELENA, chatType: 'user' }, /Елена Верескова/, 'chat', photos);
  const feed = await scroll({ chatId: 201, chatType: 'channel' }, /Тихие маршруты/, 'feed', photos);
  report('frames dropped more than by the chat', 100 * (feed.dropped - chat.dropped), '%', 1);
  report('late frames more than with the chat', 100 * (feed.late - chat.late), '%', 10);
  report('work for the feed beside that for the chat', feed.work / chat.work, 'times', 1.6);
});
