// @vitest-environment jsdom
import { act } from 'react';

import { pauses } from '@/lib/keepTrying';
import { messagesActions } from '@/messages/slice';
import { connectionActions } from '@/store/connectionSlice';

import { useCommentCounts } from './useCommentCounts';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';

const KEY = 'channel:201';

test('thousands of posts are asked about in portions, and again when no answer came', async () => {
  // Shortens the first pause before a retry, so the refused portion is asked about again at once.
  pauses.firstMs = 5;
  const client = await signedIn(1);
  const { dispatch, server, sent } = client;
  const load = (from: number, count: number) => {
    const messages = Array.from({ length: count }, (_, i) => ({ id: from + i, date: from + i }));
    return act(async () => {
      dispatch(messagesActions.historyLoaded({ chatKey: KEY, messages, hasMore: true }));
    });
  };
  // The number of posts in each request, in the order sent. A refused request counts as well.
  const portions = () =>
    sent('getChatMessageCountMulti').map(({ list }) => (list as unknown[]).length);

  await load(1, 1500);
  // Hits the first portion. 1500 posts make 1000 and 500, and the refused 1000 are sent again,
  // which gives the three requests expected below.
  server.faults.refuseNext('getChatMessageCountMulti', ['BUSY']);
  await act(async () => {
    dispatch(connectionActions.setStatus('connected'));
  });
  const { unmount } = await renderHook(client.store, useCommentCounts, KEY);
  await vi.waitFor(() => expect(portions()).toEqual([1000, 500, 1000]));
  await vi.waitFor(() => expect(client.state().channels.commentCountByPost[1500]).toBeDefined());
  // Changes the ids and so runs the effect again. The 1500 posts are already known, so just the
  // new one is asked about.
  await load(2000, 1);
  await vi.waitFor(() => expect(portions()).toEqual([1000, 500, 1000, 1]));
  await unmount();
  client.close();
});
