import {
  recoverAudioSession,
  setInCall,
  setPlaybackAudioMode,
  setRecordAudioMode,
  startNotice,
} from './audioSession';

/** What the phone was told, in the order in which it was done. */
const phone = vi.hoisted(() => ({ log: [] as string[], fails: 0 }));
const slowly = async (change: string) => {
  await new Promise((resolve) => setTimeout(resolve, 20));
  phone.log.push(phone.fails > 0 ? `${change} fails` : change);
  if (phone.fails-- > 0) throw new Error(change);
};
vi.mock('@/platform/sound/audioMode', () => ({
  applyAudioMode: (mode: { allowsRecording?: boolean; interruptionMode?: string }) =>
    slowly(mode.allowsRecording ? 'record' : (mode.interruptionMode ?? '')),
  setAudioActive: (isActive: boolean) => slowly(isActive ? 'on' : 'off'),
}));

const steps = {
  playback: setPlaybackAudioMode,
  record: setRecordAudioMode,
  notice: () => startNotice(async () => void phone.log.push('ding')),
  recover: recoverAudioSession,
  'call begins': () => setInCall(true),
  'call ends': () => setInCall(false),
  'a while': () => vi.advanceTimersByTimeAsync(1000),
  'a moment': () => vi.advanceTimersByTimeAsync(200),
  'one failure': () => void (phone.fails = 1),
};

beforeEach(async () => {
  vi.useFakeTimers();
  void setPlaybackAudioMode();
  await vi.runAllTimersAsync();
  Object.assign(phone, { log: [], fails: 0 });
});
afterEach(() => vi.useRealTimers());

test.each([
  ['record, playback', 'record doNotMix'],
  ['one failure, record, playback', 'record fails doNotMix'],
  ['recover', 'off doNotMix on'],
  ['record, a while, recover', 'record'],
  ['recover, a moment, playback', 'doNotMix'],
  ['recover, a moment, recover', 'off doNotMix on'],
  ['recover, a moment, record', 'record'],
  // A short sound neither disturbs a recording nor holds a recovery up.
  ['notice', 'mixWithOthers ding doNotMix'],
  ['notice, notice', 'mixWithOthers ding doNotMix mixWithOthers ding doNotMix'],
  ['record, notice', 'record'],
  ['recover, a moment, notice', 'off doNotMix on mixWithOthers ding doNotMix'],
  ['call begins, record, playback, recover, notice, a while', ''],
  ['call begins, record, a while, call ends, a while, playback', 'record doNotMix'],
  ['recover, a moment, call begins, a while, call ends', 'doNotMix'],
])('%s: %s', async (requests, log) => {
  const settled: Promise<unknown>[] = [];
  for (const request of requests.split(', ') as (keyof typeof steps)[]) {
    const step = steps[request]();
    if (/^a /.test(request)) await step;
    else settled.push(Promise.resolve(step));
  }
  await vi.runAllTimersAsync();
  await Promise.all(settled);
  expect(phone.log.join(' ')).toBe(log);
  void setInCall(false);
  await vi.runAllTimersAsync();
});

test('a session that can’t be activated is tried once more, 300 ms later', async () => {
  const recovered = recoverAudioSession();
  await vi.advanceTimersByTimeAsync(445);
  phone.fails = 1;
  await vi.runAllTimersAsync();
  await recovered;
  expect(phone.log).toEqual(['off', 'doNotMix', 'on fails', 'on']);
});
