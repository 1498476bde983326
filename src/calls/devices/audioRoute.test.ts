/*
 * Checks which output is picked for a wished route and when the audio session starts and stops,
 * against a fake platform module that records each request. The routing cases reset `chosen`
 * before each run; `steps` is filled only by the session test.
 */
import {
  hasExternalAudioRoute,
  holdAudioSession,
  setAudioRoute,
  type AudioRoute,
} from './audioRoute';
import { aMoment } from '../../../test/aMoment';

const phone = vi.hoisted(() => ({
  outputs: [] as string[],
  chosen: [] as string[],
  steps: [] as string[],
}));
vi.mock('@/platform/calls/audioRoutes', () => ({
  listAudioOutputs: async () => phone.outputs,
  selectAudioOutput: async (name: string) => void phone.chosen.push(name),
  preferAudioOutputs: async () => {},
  startAudioSession: async () => void phone.steps.push('start'),
  stopAudioSession: async () => void phone.steps.push('stop'),
}));

// For the earpiece a wireless output wins over a wired one, and that over the built-in one,
// whatever their order; with none of them nothing is selected.
test.each<[AudioRoute, string[], string | undefined]>([
  ['speaker', ['earpiece', 'speaker', 'bluetooth'], 'speaker'],
  ['earpiece', ['speaker', 'earpiece'], 'earpiece'],
  ['earpiece', ['speaker', 'earpiece', 'headset'], 'headset'],
  ['earpiece', ['speaker', 'headset', 'earpiece', 'bluetooth'], 'bluetooth'],
  ['earpiece', ['Speaker', 'Built-in Receiver'], 'Built-in Receiver'],
  ['earpiece', ['speaker'], undefined],
])('to the %s with %j', async (target, outputs, chosen) => {
  Object.assign(phone, { outputs, chosen: [] });
  await setAudioRoute(target);
  expect(phone.chosen[0]).toBe(chosen);
});

test('a headset is told from what is built in', () => {
  expect(hasExternalAudioRoute(['speaker', 'earpiece'])).toBe(false);
  expect(hasExternalAudioRoute(['speaker', 'Wired Headset'])).toBe(true);
});

test('the sound goes on from one view of a call to the next', async () => {
  const leaveFirst = holdAudioSession();
  await aMoment();
  // Letting go and holding again in one tick takes the holders from 1 to 0 and back before the
  // queued steps look, so nothing stops.
  leaveFirst();
  const leaveSecond = holdAudioSession();
  await aMoment();
  expect(phone.steps).toEqual(['start']);
  leaveSecond();
  await aMoment();
  expect(phone.steps).toEqual(['start', 'stop']);
});
