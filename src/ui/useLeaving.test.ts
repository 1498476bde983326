// @vitest-environment jsdom
import { act } from 'react';

import { createStore } from '@/store/store';

import { useLeaving } from './useLeaving';
import { renderHook } from '../../test/renderHook';

const itself = (key: string) => key;

test('what goes keeps its place for a moment, whatever comes and goes meanwhile', async () => {
  vi.useFakeTimers();
  const isSeen = (index: number) => index < 4;
  const hook = await renderHook(
    createStore(),
    useLeaving<string>,
    [...'abcdef'],
    itself,
    50,
    isSeen,
  );
  const become = async (items: string) => {
    await hook.render([...items], itself, 50, isSeen);
    const { rows, leaving } = hook.result.current;
    return [rows.join(''), [...leaving].join('')];
  };
  expect(await become('acdf')).toEqual(['abcdf', 'b']);
  expect(await become('nacdf')).toEqual(['nabcdf', 'b']);
  expect(await become('ncdf')).toEqual(['nabcdf', 'ab']);
  await act(async () => vi.advanceTimersByTime(50));
  expect(hook.result.current.rows.join('')).toBe('ncdf');
  expect(await become('')).toEqual(['', '']);
  vi.useRealTimers();
});
