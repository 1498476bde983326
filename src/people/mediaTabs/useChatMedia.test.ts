// @vitest-environment jsdom
import { act } from 'react';

import { pauses } from '@/lib/keepTrying';
import { connectionActions } from '@/store/connectionSlice';

import type { ChatMediaCategory } from './tabs';
import { useChatMedia } from './useChatMedia';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';

const FRIEND = 2;
const CHAT = { chatId: FRIEND, chatType: 'user' } as const;
const PHOTO = { type: 'image' as const, url: '/media/photo/tent-240x240.png' };

let app: Awaited<ReturnType<typeof signedIn>>;
beforeEach(async () => {
  app = await signedIn(1, {
    content: {
      people: [1, 2].map((id) => ({ id, name: `Имя ${id}`, seenMinutesAgo: 5 })),
      groups: [],
      channels: [],
      bots: [],
      conversations: [],
    },
  });
});
afterEach(() => app.close());

/**
 * Writes as the friend into the chat with user 1 and gives the new message's id.
 */
const write = (text: string, attachments?: [typeof PHOTO]) => {
  const { world } = app.server;
  const chat = world.openChat(1, CHAT)!;
  return world.write(chat, { from: FRIEND, text, attachments }).id;
};
const setStatus = (status: 'connected' | 'disconnected') =>
  act(async () => void app.dispatch(connectionActions.setStatus(status)));
/**
 * The empty `act` lets React apply what has arrived before each look at the result.
 */
const eventually = (check: () => void) =>
  vi.waitFor(async () => {
    await act(async () => {});
    check();
  });
/**
 * The connection comes first, as the hook asks for nothing without one.
 */
const open = async (category: ChatMediaCategory) => {
  await setStatus('connected');
  const { result, render, unmount } = await renderHook(app.store, useChatMedia, CHAT, category);
  const settled = () => eventually(() => expect(result.current.isLoading).toBe(false));
  const ids = () => result.current.items.map(({ id }) => id);
  return { result, render, unmount, settled, ids };
};
const cursors = () => app.sent('getChatMedia').map(({ fromOffset }) => fromOffset);

test('pages follow from the newest on; a message that comes meanwhile shifts none of them', async () => {
  // Written oldest first, so the order is turned to match the pages, which begin with the newest.
  const photos = Array.from({ length: 40 }, () => write('', [PHOTO])).reverse();
  const media = await open('media');
  await media.settled();
  expect(media.ids()).toEqual(photos.slice(0, 30));

  const newest = write('', [PHOTO]);
  // Both calls see the same state, in which more may be loaded. The first marks a load as under
  // way, so the second does nothing, and two requests remain in all.
  await act(async () => {
    media.result.current.loadMore();
    media.result.current.loadMore();
  });
  await eventually(() => expect(media.ids()).toEqual(photos));
  expect(media.result.current.hasMore).toBe(false);
  expect(cursors()).toHaveLength(2);

  // Nobody loses their place when the connection returns.
  await setStatus('disconnected');
  expect(media.ids()).toEqual(photos);
  await setStatus('connected');
  // The new first page is the newest message and 29 photos. Its last one is found at place 28 of
  // what was shown, so the eleven photos behind it stay: 30 and 11 make 41.
  await eventually(() => expect(media.ids()).toEqual([newest, ...photos]));
  await media.unmount();
});

test('after five pages without anything the user decides', async () => {
  // Six empty answers wait. The first scan takes five of them and stops with the cursor at 10; the
  // sixth is left for the call of `loadMore`.
  for (const nextCursor of [50, 40, 30, 20, 10, 5])
    app.server.faults.answerNext('getChatMedia', { items: [], nextCursor });
  const media = await open('links');
  await media.settled();
  expect(cursors()).toEqual([0, 50, 40, 30, 20]);
  expect(media.result.current).toMatchObject({ items: [], hasMore: true, isDry: true });

  // Queued behind the sixth empty answer: the scan from 10 gets that one, goes on from 5 and finds
  // the message.
  app.server.faults.answerNext('getChatMedia', { items: [{ id: 7, date: 1 }], nextCursor: 4 });
  await act(async () => media.result.current.loadMore());
  await eventually(() => expect(media.ids()).toEqual([7]));
  expect(cursors().slice(5)).toEqual([10, 5]);
  expect(media.result.current.hasMore).toBe(true);
  await media.unmount();
});

test('a lost answer is asked for again; nothing passes for an empty chat or its end meanwhile', async () => {
  pauses.firstMs = 5;
  const photos = Array.from({ length: 40 }, () => write('', [PHOTO])).reverse();
  // With nothing shown yet a lost first page leaves `isLoading` true, so `settled` waits until the
  // repeat has succeeded.
  app.loseAnswer('getChatMedia');
  const media = await open('media');
  await media.settled();
  expect(media.ids()).toEqual(photos.slice(0, 30));

  // A lost later page ends the loading and keeps the cursor. It isn't repeated by itself, so
  // `loadMore` is called once more below.
  app.loseAnswer('getChatMedia');
  await act(async () => media.result.current.loadMore());
  await media.settled();
  expect(media.result.current.hasMore).toBe(true);
  await act(async () => media.result.current.loadMore());
  await eventually(() => expect(media.ids()).toEqual(photos));
  await media.unmount();
});

test('what comes for another tab is dropped', async () => {
  const link = write('https://a.ru');
  write('', [PHOTO]);
  // Both answers are held until the second tab has asked, so the first tab's answer arrives when
  // nobody wants it.
  app.server.faults.holdAnswers('getChatMedia');
  const media = await open('media');
  await eventually(() => expect(cursors()).toHaveLength(1));
  await media.render(CHAT, 'links');
  await eventually(() => expect(cursors()).toHaveLength(2));
  app.server.faults.releaseAnswers('getChatMedia');
  await media.settled();
  expect(media.ids()).toEqual([link]);
  await media.unmount();
});
