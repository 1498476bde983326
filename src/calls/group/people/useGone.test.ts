// @vitest-environment jsdom
import { act } from 'react';

import { createStore } from '@/store/store';

import { useGone } from './useGone';
import { renderHook } from '../../../../test/renderHook';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const anya = { id: '1', name: 'Аня' };
const maxim = { id: '2', name: 'Максим' };

/** Maxim is pinned and fills the screen. */
const watch = async () => {
  const dropped: string[] = [];
  const input = {
    cards: [anya, maxim],
    pinnedId: '2',
    fullscreenId: '2',
    isSteady: true,
    onPinGone: () => void dropped.push('pin'),
    onFullscreenGone: () => void dropped.push('full screen'),
  };
  const hook = await renderHook(createStore(), useGone, input);
  // Each change is laid over the first input, not over the previous one. A field that is left out
  // goes back to its start, so an empty change brings Maxim back.
  const become = async (change: Partial<typeof input>, ms: number) => {
    await hook.render({ ...input, ...change });
    await act(async () => vi.advanceTimersByTime(ms));
  };
  return { dropped, hook, become };
};

test('who has left for good is let go of, and the user is told', async () => {
  const { dropped, hook, become } = await watch();
  // 100 ms short of the grace period. His return clears the timers, so the second absence counts
  // from zero and 7800 ms away in two parts drop nothing.
  await become({ cards: [anya] }, 3900);
  await become({ cards: [anya, maxim] }, 200);
  await become({ cards: [anya] }, 3900);
  expect(dropped).toEqual([]);
  // The effects don't depend on the cards, so this new array leaves the timers running: 3900 + 100
  // reaches 4000.
  await become({ cards: [anya] }, 100);
  expect(dropped).toEqual(['pin', 'full screen']);
  expect(hook.result.current).toBe('Максим вышел из звонка — закрепление снято');
  // Anya is present, so no new timer starts and the notice runs out after its own 4000 ms.
  await become({ cards: [anya], pinnedId: '1', fullscreenId: '1' }, 4000);
  expect(hook.result.current).toBeNull();
});

test('nobody has left while the room reconnects', async () => {
  const { dropped, become } = await watch();
  // An unsteady room starts no timer, however long it lasts.
  await become({ cards: [anya], isSteady: false }, 60_000);
  await become({}, 4000);
  expect(dropped).toEqual([]);
});
