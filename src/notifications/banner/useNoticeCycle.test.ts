// @vitest-environment jsdom
import { act } from 'react';

import { createStore } from '@/store/store';
import { audioPlaybackActions } from '@/voice/playback/slice';

import { inAppNotifyActions, type InAppNotice } from './slice';
import { useNoticeCycle } from './useNoticeCycle';
import { renderHook } from '../../../test/renderHook';

/**
 * Hoisted, because vi.mock is moved above the imports and its factory needs this object. Every
 * sound the hook creates is this one, so the tests can count its calls.
 */
const sound = vi.hoisted(() => ({ play: vi.fn(), release: vi.fn() }));
vi.mock('@/platform/sound/shortSound', () => ({ createSound: () => sound }));

const { show, setSoundEnabled } = inAppNotifyActions;

let store: ReturnType<typeof createStore>;
let cycle: Awaited<ReturnType<typeof renderHook<[], InAppNotice | null>>>;

const notice = (id: number, text = 'Привет'): InAppNotice => ({
  id,
  text,
  chatId: 2,
  chatType: 'user',
  fromName: 'Макс',
  avatarUrl: null,
});
/**
 * The async act lets effects and the promises behind the ringing settle before a test looks.
 */
const dispatch = (action: Parameters<typeof store.dispatch>[0]) =>
  act(async () => void store.dispatch(action));
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
const shown = () => cycle.result.current?.text;

beforeEach(async () => {
  vi.clearAllMocks();
  store = createStore();
  cycle = await renderHook(store, useNoticeCycle);
  // Only these two are faked, and only after the first render, which has no notice and so starts
  // no timer.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
});

afterEach(async () => {
  // Unmounted while the timers are still fake, so that the cleanup clears a timer of the same kind
  // as it was started with.
  await cycle.unmount();
  vi.useRealTimers();
});

// The first timer would end at 4000, just 1000 after the second notice. The new id clears it, so
// the second is still there at 6999 and gone at 7000.
test('a second notice sounds again and stays four seconds from its own arrival', async () => {
  await dispatch(show(notice(1, 'Первое')));
  await pass(3000);
  await dispatch(show(notice(2, 'Второе')));
  await pass(3999);
  expect(shown()).toBe('Второе');
  await pass(1);
  expect(shown()).toBeUndefined();
  expect(sound.play).toHaveBeenCalledTimes(2);
});

// The effect depends on the id and not on the text, so the timer runs on: 3000 + 1000 = 4000.
test('a new text of the same notice changes neither its time nor makes a sound', async () => {
  await dispatch(show(notice(1, 'Черновик')));
  await pass(3000);
  await dispatch(show(notice(1, 'Готово')));
  expect(shown()).toBe('Готово');
  await pass(1000);
  expect(shown()).toBeUndefined();
  expect(sound.play).toHaveBeenCalledTimes(1);
});

// The sound setting is a dependency of the same effect. Turning it on at 3000 clears the timer,
// rings and starts another four seconds, which end at 7000.
test('without sound a notice is silent; turning it on rings at once and starts the time anew', async () => {
  await dispatch(setSoundEnabled(false));
  await dispatch(show(notice(1)));
  await pass(3000);
  expect(sound.play).not.toHaveBeenCalled();
  await dispatch(setSoundEnabled(true));
  expect(sound.play).toHaveBeenCalledTimes(1);
  await pass(3999);
  expect(shown()).toBe('Привет');
  await pass(1);
  expect(shown()).toBeUndefined();
});

// Recording holds back the sound but not the banner.
test('a notice is silent while a message is recorded', async () => {
  await dispatch(audioPlaybackActions.setRecording(true));
  await dispatch(show(notice(1)));
  expect(shown()).toBe('Привет');
  expect(sound.play).not.toHaveBeenCalled();
});

// Two cleanups run here: one releases the sound, the other clears the timer of the notice.
test('the sound goes with the banner, and no timer is left', async () => {
  await dispatch(show(notice(1)));
  await cycle.unmount();
  expect(sound.release).toHaveBeenCalledTimes(1);
  expect(vi.getTimerCount()).toBe(0);
});
