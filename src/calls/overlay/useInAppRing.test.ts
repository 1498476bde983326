// @vitest-environment jsdom
import { act } from 'react';

import { createStore } from '@/store/store';

import { RING_SURFACE_GRACE_MS, useInAppRing } from './useInAppRing';
import { renderHook } from '../../../test/renderHook';
import { newCall } from '../callRecord';

const phone = vi.hoisted(() => ({ canRing: true }));
vi.mock('@/platform/calls/callScreen', () => ({ isVoipRingReady: () => phone.canRing }));

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

type Step = 'rings' | 'stops' | 'waits' | 'is answered';

test.each<[canRing: boolean, first: boolean, ...[Step, boolean][]]>([
  [false, true, ['is answered', false]],
  [true, false, ['waits', true]],
  // At once when the phone's own ring goes, however short it was.
  [true, false, ['rings', false], ['stops', true]],
  [true, false, ['rings', false], ['waits', false], ['stops', true], ['rings', false]],
  [false, true, ['rings', false], ['stops', true]],
])('a phone with a call screen: %j; the app rings: %j, then %j %j %j %j', async (...row) => {
  const [canRing, first, ...steps] = row;
  phone.canRing = canRing;
  const ring = { callId: 'a', media: 'audio', chatType: 'user', chatId: 7, seq: 1 } as const;
  let call = newCall({ ...ring, phase: 'incoming' });
  const { result, render } = await renderHook(createStore(), useInAppRing, call);
  expect(result.current).toBe(first);
  for (const [step, expected] of steps) {
    if (step === 'waits') await act(() => vi.advanceTimersByTimeAsync(RING_SURFACE_GRACE_MS));
    else {
      if (step === 'is answered') call = { ...call, phase: 'active' };
      else call = { ...call, systemRing: step === 'rings' };
      await render(call);
    }
    expect(result.current).toBe(expected);
  }
});
