// @vitest-environment jsdom
import { act } from 'react';

import { createStore } from '@/store/store';

import { startCallSound, useSpeaker } from './callSound';
import { renderHook } from '../../../test/renderHook';
import type { CallMedia } from '../types';

const phone = vi.hoisted(() => ({
  outputs: [] as string[],
  asked: [] as string[],
  // Replaced by the listener of the latest call to play; a test calls it as the phone would on
  // changing the route.
  tellRoute: (_speakerOn: boolean) => {},
}));
vi.mock('@/platform/calls/audioRoutes', async (original) => ({
  ...(await original<object>()),
  listAudioOutputs: async () => phone.outputs,
  selectAudioOutput: async (name: string) => void phone.asked.push(name),
}));
vi.mock('../system/screenNews', () => ({
  onSystemAudioRouteChanged: (listener: typeof phone.tellRoute) => {
    phone.tellRoute = listener;
    return () => {};
  },
}));

beforeEach(() => {
  vi.useFakeTimers();
  phone.outputs = ['speaker', 'earpiece'];
});
afterEach(() => void vi.useRealTimers());

const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
/**
 * Empties the record, so each check sees only what was asked since the one before.
 */
const askedSince = () => phone.asked.splice(0).join(' ');

let calls = 0;
const startCall = () => {
  // The id is fixed here, so showing the call again finds the user's choice, which is held by call
  // id.
  const callId = `call ${++calls}`;
  /** The call begins to be heard, also for another time. */
  return async (media: CallMedia) => {
    const sound = startCallSound(callId);
    const play = () => act(async () => sound.play(media));
    await play();
    const { result } = await renderHook(createStore(), useSpeaker, callId, media);
    const flip = () => act(async () => result.current.toggleSpeaker());
    const end = () => act(async () => sound.end());
    return { play, flip, end, isOn: () => result.current.speakerOn };
  };
};

// Three speakers are the asks at 0, 1500 and 4000 ms; the look for a headset every 2000 ms adds
// none while nothing changes. With a headset, or in an audio call without a choice, no route is
// asked for.
test.each<[CallMedia, string[], boolean, string]>([
  ['video', ['speaker', 'earpiece'], true, 'speaker speaker speaker'],
  ['video', ['speaker', 'BLUETOOTH SCO'], false, ''],
  ['audio', ['speaker', 'earpiece'], false, ''],
])('%s with the outputs %j: loudspeaker %s', async (media, outputs, isOn, asked) => {
  phone.outputs = outputs;
  const sound = await startCall()(media);
  await pass(5000);
  expect([sound.isOn(), askedSince()]).toEqual([isOn, asked]);
});

test('a video call moves into a headset that is put on, and back to the loudspeaker', async () => {
  const sound = await startCall()('video');
  await pass(5000);
  expect(askedSince()).toBe('speaker speaker speaker');
  phone.outputs = ['speaker', 'earpiece', 'bluetooth'];
  // The look at 6000 ms finds the headset while the call is on the loudspeaker and asks once;
  // those at 8000 and 10000 ms find it settled.
  await pass(5000);
  expect([sound.isOn(), askedSince()]).toEqual([false, 'bluetooth']);
  phone.outputs = ['speaker', 'earpiece'];
  await pass(5000);
  expect([sound.isOn(), askedSince()]).toEqual([true, 'speaker']);
});

test('a flip holds against what was asked before, and for as long as the call lasts', async () => {
  const show = startCall();
  const first = await show('video');
  await pass(1000);
  // The flip at 1000 ms differs from the choice the repeats began with, so those due at 1500 and
  // 4000 ms ask nothing.
  await first.flip();
  await pass(5000);
  expect([first.isOn(), askedSince()]).toEqual([false, 'speaker earpiece']);
  await first.play();
  await pass(5000);
  expect(askedSince()).toMatch(/^(earpiece ?)+$/);
  await first.end();

  const second = await show('video');
  // The phone has begun anew with the sound of the call and tells so.
  await act(async () => phone.tellRoute(true));
  // The news came while the repeats were still waiting, so it changed what is shown but not the
  // choice, and the earpiece is asked for again.
  await pass(5000);
  expect(askedSince()).toMatch(/^(earpiece ?)+$/);
  await second.end();

  const other = await startCall()('video');
  await pass(5000);
  expect([other.isOn(), askedSince()]).toEqual([true, 'speaker speaker speaker']);
});

test("what the user chooses on the phone's own call screen is shown, and kept like a flip", async () => {
  const show = startCall();
  const first = await show('audio');
  await first.flip();
  // No repeats wait in an audio call begun without a choice, so this news turns the flip's true
  // into false; otherwise the second showing would begin on the loudspeaker.
  await act(async () => phone.tellRoute(false));
  expect(first.isOn()).toBe(false);
  await first.end();
  const second = await show('audio');
  expect(second.isOn()).toBe(false);
});
