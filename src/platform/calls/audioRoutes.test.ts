/*
 * Runs the phone's half on a fake clock, with a list of outputs that the test changes: if it stays
 * empty the answer is [], if it fills late it comes back whole.
 */
import type * as phone from './audioRoutes';

const session = vi.hoisted(() => ({ outputs: [] as string[] }));
vi.mock('@livekit/react-native', () => ({
  AndroidAudioTypePresets: {},
  AudioSession: { getAudioOutputs: async () => session.outputs },
}));
vi.mock('expo-callkit-telecom', () => ({}));

test('the outputs are told once the phone knows them, or after a while as none', async () => {
  vi.useFakeTimers();
  // By its bare name a test gets the browser's half.
  const { listAudioOutputs } = await vi.importActual<typeof phone>('./audioRoutes.ts');
  const never = listAudioOutputs();
  await vi.runAllTimersAsync();
  expect(await never).toEqual([]);

  const late = listAudioOutputs();
  await vi.advanceTimersByTimeAsync(300);
  session.outputs = ['speaker'];
  await vi.advanceTimersByTimeAsync(50);
  session.outputs = ['headset', 'speaker'];
  // Looks come every 100 ms: the one at 400 finds two outputs, the one at 500 finds two again and
  // returns.
  await vi.advanceTimersByTimeAsync(300);
  expect(await late).toEqual(['headset', 'speaker']);
  vi.useRealTimers();
});
