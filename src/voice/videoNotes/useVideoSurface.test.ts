// @vitest-environment jsdom
import { createStore } from '@/store/store';

import { useVideoSurface } from './useVideoSurface';
import { renderHook } from '../../../test/renderHook';

/**
 * One move: which bubble acts, what it does, and who should hold the video afterwards, with null
 * for nobody.
 */
type Step = ['a' | 'b', 'wants' | 'rests' | 'goes', expected: 'a' | 'b' | null];

test.each<[string, ...Step[]]>([
  ['is had as long as it is wanted', ['a', 'wants', 'a'], ['a', 'rests', null]],
  ['is free again when its bubble goes away', ['a', 'wants', 'a'], ['a', 'goes', null]],
  [
    'goes to the next only when it is free',
    ['a', 'wants', 'a'],
    ['b', 'wants', 'a'],
    ['a', 'rests', 'b'],
    ['a', 'wants', 'b'],
    ['b', 'goes', 'a'],
  ],
  [
    'isn’t taken from the one that has it by another that goes',
    ['a', 'wants', 'a'],
    ['b', 'goes', 'a'],
  ],
])('the one video %s', async (_, ...steps) => {
  // Both bubbles share this store, so they compete for the same video, and neither wants it at
  // first.
  const store = createStore();
  const bubbles = {
    a: await renderHook(store, useVideoSurface, false),
    b: await renderHook(store, useVideoSurface, false),
  };
  // When a rests while b still wants the video, the freed place alone makes b claim it, without b
  // being drawn anew by the test.
  for (const [name, what, expected] of steps) {
    if (what === 'goes') await bubbles[name].unmount();
    else await bubbles[name].render(what === 'wants');
    const holders = (['a', 'b'] as const).filter((one) => bubbles[one].result.current);
    // A bubble that went away may still show its last answer, so it doesn't count as a holder.
    const gone = what === 'goes' ? name : null;
    expect(holders.find((one) => one !== gone) ?? null).toBe(expected);
    expect(store.getState().audioPlayback.videoViewer === null).toBe(expected === null);
  }
});
