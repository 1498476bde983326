// @vitest-environment jsdom
import { startRecording } from './recording.web';

/** It begins and ends when the test says so. */
class Recorder {
  static isTypeSupported = () => true;
  state = 'inactive';
  onstart = () => {};
  ondataavailable = (_event: { data: Blob }) => {};
  onstop = () => {};
  constructor() {
    // Hands the test the recorder that `startRecording` makes for itself.
    recorder = this;
  }
  start() {
    this.state = 'recording';
  }
  /** What there is comes with the end, at the latest: without a picture, the sound alone. */
  stop() {
    // Comes before `onstart`, which reads it: anything but 'recording' there means that no picture
    // came.
    this.state = 'inactive';
    this.onstart();
    this.ondataavailable({ data: new Blob(['sound']) });
    this.onstop();
  }
}
let recorder: Recorder;

beforeEach(() => {
  vi.stubGlobal('MediaRecorder', Recorder);
  vi.stubGlobal(
    'MediaStream',
    class {
      /**
       * With no tracks in it, the stream can't stop `picture`: only the branch for a missing
       * microphone does.
       */
      getTracks = () => [];
    },
  );
});
afterEach(() => vi.unstubAllGlobals());

const picture = { stop: vi.fn() } as unknown as MediaStreamTrack;

/** Without a microphone. */
const start = async () => {
  const starting = startRecording(picture, { maxSeconds: 10 });
  // A timer lets the pending promises go first, so the microphone has failed and `recorder` is the
  // new one by then.
  await new Promise((resolve) => setTimeout(resolve));
  return { starting, recorder };
};

test('a recording has begun when its first picture is there, or has ended without one', async () => {
  // One after the other, as both go through the shared `recorder`.
  const [slow, lost] = [await start(), await start()];
  const told = vi.fn();
  const tell = slow.starting.then(told);
  await new Promise((resolve) => setTimeout(resolve));
  expect(told).not.toHaveBeenCalled();
  slow.recorder.onstart();
  await tell;

  lost.recorder.stop();
  // The five bytes of sound did arrive, but without a picture they aren't kept as a file.
  expect(await (await lost.starting).finished).toBeUndefined();
});

test('what needs sound isn’t recorded without a microphone, and its picture is let go of', async () => {
  await expect(startRecording(picture, { maxSeconds: 10, needsSound: true })).rejects.toThrow();
  expect(picture.stop).toHaveBeenCalled();
});
