// @vitest-environment jsdom
import { act } from 'react';

import { createStore } from '@/store/store';

import { useActiveSpeaker } from './useActiveSpeaker';
import { renderHook } from '../../../../test/renderHook';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('the stage is drawn again only when somebody begins or ends to speak', async () => {
  // Each render of the hook is one call of this mock, so the growth of its call count is the
  // number of renders.
  const draw = vi.fn(useActiveSpeaker);
  // Later changed in place without a render, so only the hook's own sampling can notice it.
  const participant = { isSpeaking: false, audioLevel: 0.5, isMicrophoneEnabled: true };
  const hook = await renderHook(createStore(), draw, [{ id: '1' }, { id: '2', participant }]);
  const pass = (ms: number) => act(async () => vi.advanceTimersByTime(ms));
  const drawn = async (ms: number) => {
    const before = draw.mock.calls.length;
    await pass(ms);
    return draw.mock.calls.length - before;
  };

  expect(await drawn(5000)).toBe(0);
  participant.isSpeaking = true;
  await pass(1500);
  expect(hook.result.current).toEqual({ activeId: '2', audible: ['2'] });
  // Twenty samples of 250 ms pass while the participant still speaks; each gives an equal result,
  // so no state is set.
  expect(await drawn(5000)).toBe(0);

  // Who comes counts from the next look on.
  await hook.render([
    { id: '2', participant },
    { id: '3', participant },
  ]);
  // Time for four samples, which read the new list although the timer was started with the old
  // one.
  await pass(1000);
  expect(hook.result.current).toEqual({ activeId: '2', audible: ['2', '3'] });
});
