// @vitest-environment jsdom
import { act } from 'react';

import { pauses } from '@/lib/keepTrying';
import { getUsers } from '@/people/requests';
import { connectionActions } from '@/store/connectionSlice';

import { useProfilePhotos } from './useProfilePhotos';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';

/**
 * Runs inside `act`, so state set by answers during the wait is rendered before the test goes on.
 */
const pause = (ms: number) => act(() => new Promise((next) => setTimeout(next, ms)));

test('the history comes again when the photo changes, and isn’t asked for after a lasting refusal', async () => {
  // Retries would follow after a few milliseconds, so the wait of 100 below is long enough to
  // reveal an unwanted one.
  pauses.firstMs = 5;
  const { server, store, dispatch, sent, close } = await signedIn(1);
  const asked = () => sent('getProfilePhotos').length;
  dispatch(connectionActions.setStatus('connected'));
  server.faults.refuseNext('getProfilePhotos', ['FORBIDDEN']);
  const view = await renderHook(store, useProfilePhotos, { targetType: 'user', id: 1 } as const);
  await pause(100);
  expect([asked(), view.result.current]).toEqual([1, null]);

  // The server's change reaches the hook only through `getUsers`: the new avatar in the store
  // restarts the effect, which makes the second and last request.
  Object.assign(server.world.people.get(1)!, { avatar: '/b.png', photos: ['/b.png', '/a.png'] });
  await act(() => dispatch(getUsers([1])));
  while (view.result.current?.length !== 2) await pause(5);
  expect(asked()).toBe(2);
  await view.unmount();
  await close();
});
