// @vitest-environment jsdom
import { act } from 'react';

import { pauses } from '@/lib/keepTrying';
import { createStore } from '@/store/store';

import { lazyView } from './lazyView';
import { renderHook } from '../../../test/renderHook';

test('a view that can’t be loaded is asked for again, and then there for good', async () => {
  pauses.firstMs = 1;
  const Call = () => null;
  let hasLine = false;
  const load = vi.fn(async () => {
    if (!hasLine) throw new Error('no line');
    return Call;
  });
  const useView = lazyView('test', load);
  const mount = () => renderHook(createStore(), useView);

  const { result, unmount } = await mount();
  expect(result.current).toBe(null);
  expect(load).toHaveBeenCalled();
  hasLine = true;
  const { length } = load.mock.calls;
  await act(() => vi.waitFor(() => expect(load.mock.calls.length).toBeGreaterThan(length)));
  expect(result.current).toBe(Call);
  await unmount();

  load.mockClear();
  expect((await mount()).result.current).toBe(Call);
  expect(load).not.toHaveBeenCalled();
});
