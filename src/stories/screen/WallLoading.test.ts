// @vitest-environment jsdom
import { act } from 'react';

import { pauses } from '@/lib/keepTrying';
import { connectionActions } from '@/store/connectionSlice';

import { WallLoading } from './WallLoading';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';

// The columns are the rest of the title, isShown, and how many posts the wall handed to onLoaded
// must have.
test.each([
  ['counts as empty when the user waits for it', true, 0],
  ['may come later when they see others', false, 1],
])('a wall that is refused twice, nobody knows why, %s', async (_, isShown, posts) => {
  const client = await signedIn(1);
  client.dispatch(connectionActions.setStatus('connected'));
  // Shortens the first pause between tries to a millisecond, so that the retries fit into waitFor.
  vi.spyOn(pauses, 'firstMs', 'get').mockReturnValue(1);
  const busy = { status: false, errors: ['BUSY'], retryable: true };
  // The two busy answers come first, then the two without a known reason that the title speaks of.
  // With isShown, the second of those ends the waiting with an empty wall. Without it, a fifth
  // request gets the real one, which has 1 post.
  const refusals = [busy, busy, { status: false }, { status: false, errors: ['E_1042'] }];
  for (const refusal of refusals) client.server.faults.answerNext('getUserWall', refusal);
  const onLoaded = vi.fn();
  const { unmount } = await renderHook(client.store, WallLoading, {
    userId: 5,
    live: true,
    isShown,
    onLoaded,
  });
  await vi.waitFor(() => expect(onLoaded).toHaveBeenCalledTimes(1));
  expect(onLoaded.mock.lastCall).toMatchObject([5, { posts: { length: posts } }]);
  await unmount();
  await client.close();
});

test('stories are asked for only with a connection, and again when their answer got lost', async () => {
  const client = await signedIn(1);
  vi.spyOn(pauses, 'firstMs', 'get').mockReturnValue(1);
  const onLoaded = vi.fn();
  const props = { userId: 5, live: false, isShown: true, onLoaded };
  const { unmount } = await renderHook(client.store, WallLoading, props);
  // Without a connection the effect returns before it asks anything.
  expect(client.sent('getUserWall')).toEqual([]);

  // Set up before the connection, since the request leaves as soon as the status changes.
  client.loseAnswer('getUserWall');
  await act(async () => client.dispatch(connectionActions.setStatus('connected')));
  await vi.waitFor(() => expect(onLoaded).toHaveBeenCalledTimes(1));
  expect(onLoaded.mock.lastCall).toMatchObject([5, { posts: [{ authorId: 5 }, { authorId: 5 }] }]);
  // The first request lost its answer, the second one brought the two posts.
  expect(client.sent('getUserWall')).toHaveLength(2);
  await unmount();
  await client.close();
});
