// @vitest-environment jsdom
import { act } from 'react';

import { createStore } from '@/store/store';

import { CAMERA_HANDOFF_MS, useCameraHandoff } from './useCameraHandoff';
import { renderHook } from '../../../test/renderHook';

test('a call gets the camera a moment after the last preview has let go of it', async () => {
  vi.useFakeTimers();
  const { result } = await renderHook(createStore(), useCameraHandoff);
  const hold = (isHolding: boolean) => act(async () => result.current.onHoldingChange(isHolding));
  const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
  expect(result.current.isFree).toBe(true);

  await hold(true);
  await hold(false);
  await pass(CAMERA_HANDOFF_MS - 1);
  await hold(true);
  await pass(CAMERA_HANDOFF_MS);
  expect(result.current.isFree).toBe(false);

  await hold(false);
  await pass(CAMERA_HANDOFF_MS - 1);
  expect(result.current.isFree).toBe(false);
  await pass(1);
  expect(result.current.isFree).toBe(true);
  vi.useRealTimers();
});
