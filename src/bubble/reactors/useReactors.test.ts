// @vitest-environment jsdom
import { act } from 'react';

import { connectionActions } from '@/store/connectionSlice';

import { useReactors } from './useReactors';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';

const GROUP = { chatId: 101, chatType: 'group' } as const;
const REACTIONS = ['like', 'love', 'lol', 'norm', 'sad', 'angry', 'dislike'] as const;

// Follows one list through a refused first page, a lost and regained connection, a retry and a
// second page.
test('the list comes page by page, and once more when the first one failed', async () => {
  const { server, store, sent, close } = await signedIn(1);
  const { id, reactionsGiven } = server.say(2, GROUP, 'Кто за?');
  // Gives 60 different pairs of user and reaction: `i` = 13 is user 2 with the second reaction.
  // With pages of 50 that makes two pages.
  for (let i = 0; i < 60; i++) {
    reactionsGiven.push({ userId: (i % 12) + 1, reaction: REACTIONS[Math.floor(i / 12)], ts: i });
  }
  server.faults.refuseNext('getMessageReactors', []);
  const { result } = await renderHook(store, useReactors, { kind: 'message', messageId: id });
  expect(result.current.phase).toBe('loading');
  // The request is still running here. The hook reports a loading list as failed while offline,
  // without changing its own state.
  await act(async () => void store.dispatch(connectionActions.setStatus('disconnected')));
  expect(result.current.phase).toBe('failed');
  await act(async () => void store.dispatch(connectionActions.setStatus('connected')));
  // Flushes React's work before each look, since the answers arrive outside of `act`.
  const shows = (expected: object) =>
    vi.waitFor(async () => {
      await act(async () => {});
      expect(result.current).toMatchObject(expected);
    });
  await shows({ phase: 'failed' });

  await act(async () => result.current.retry());
  await shows({ phase: 'ready', hasMore: true, rows: { length: 50 } });

  // Somebody reacts meanwhile, which moves the list on the server by one.
  reactionsGiven.push({ userId: 1, reaction: 'dislike', ts: 100 });
  // Both calls see the same list; the second is dropped because the first is still running.
  await act(async () => {
    result.current.loadMore();
    result.current.loadMore();
  });
  await shows({ hasMore: false, rows: { length: 60 } });
  // The refused request, the retry and a single further page. The 61 reactions now on the server
  // give 50 + 11 rows, and the one that comes twice is dropped, which leaves 60.
  expect(sent('getMessageReactors').map(({ offset }) => offset)).toEqual([0, 0, 50]);
  await close();
});

test('nothing is asked for without a target', async () => {
  const { server, store, close } = await signedIn(1);
  const { result } = await renderHook(store, useReactors, null);
  // Failed from the first render on, as no request would ever end the loading.
  expect(result.current.phase).toBe('failed');
  expect(server.received.filter(({ type }) => type === 'getMessageReactors')).toEqual([]);
  await close();
});
