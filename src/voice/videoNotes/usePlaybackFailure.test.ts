// @vitest-environment jsdom
import { act } from 'react';

import { createStore } from '@/store/store';

import { usePlaybackFailure } from './usePlaybackFailure';
import { renderHook } from '../../../test/renderHook';
import { audioPlaybackActions as actions } from '../playback/slice';

// The second failure of the other file is the point: remembering only the latest one would pass
// the first two checks and fail there.
it('remembers a broken file until it is tapped, whatever else fails', async () => {
  const store = createStore();
  const { result } = await renderHook(store, usePlaybackFailure, 'blob:own');
  const fail = async (uri: string) => {
    await act(async () => store.dispatch(actions.clipFailed(uri)));
    // Read anew after the dispatch, since a render replaces the result.
    return result.current.isBroken;
  };
  expect(await fail('blob:other')).toBe(false);
  expect(await fail('blob:own')).toBe(true);
  expect(await fail('blob:other')).toBe(true);
  await act(async () => result.current.forget());
  expect(result.current.isBroken).toBe(false);
});
