/*
 * Drives `createTakes` with a fake microphone and trimmer whose promises stay open until the test
 * settles them, so that presses, chat changes and endings can fall in between. `openChat` holds
 * the fake device's state and notes where each clip lands: posted, staged, discarded or under
 * review. The first tests play fixed stories and compare places and hints. The last one plays
 * random stories and checks after each step that nothing records unasked, and at the end that each
 * clip has landed in exactly one place.
 */
import type { HoldOutcome } from './holdGesture';
import {
  type CaptureMode,
  createTakes,
  type RecordedClip,
  type Recorder,
  type StartOutcome,
} from './takes';
import { dice } from '../../../test/apps';

/**
 * Shorter takes count as ones that nobody misses.
 */
const MIN_MS = 700;
const MAX_MS = 10_000;

/** Until nothing is left that needn't wait for anybody. */
const settle = () => new Promise((resolve) => setImmediate(resolve));

/** A chat with a microphone that answers only when it is told to. */
const openChat = () => {
  const posted: string[] = [];
  // A stop on the way for some clips: the callback given to `show` moves them from here to
  // `posted`.
  const staged: string[] = [];
  const discarded: string[] = [];
  const hints: string[] = [];
  /** Clips that nobody misses. */
  const done = new Set<string>();
  // Changed both by the fake recorders and by the tests, which play the user and the system
  // through it.
  const chat = {
    isMicrophoneOn: false,
    /** While it is being switched off. */
    isEnding: false,
    isWanted: true,
    isSlidAway: false,
    /** The user has said so of the take under way. */
    isCancelled: false,
    isToldRecording: false,
    elapsedMs: 0,
    mode: 'voice',
  };
  // The callbacks of the latest start; `speak` and `lose` report through them.
  let watch: { onElapsed(ms: number): void; onLost(): void } | null = null;
  /** What the microphone or the trimming is busy with. */
  let finishStart: ((outcome: StartOutcome) => void) | null = null;
  // Null unless a finish is waiting, which is also how `underWay` knows.
  let finishEnd: ((hasFile: boolean) => void) | null = null;
  // A queue, since several cuts may wait at once, unlike starts and finishes.
  const finishTrim: ((isGood: boolean) => void)[] = [];
  // Numbers the clips, so that `all` can name every one ever made.
  let made = 0;

  // Numbers a clip, and notes at its birth whether throwing it away would be a loss.
  const makeClip = (kind: RecordedClip['kind'], durationMs: number): RecordedClip => {
    made += 1;
    const uri = `clip ${made}`;
    if (durationMs < MIN_MS || chat.isCancelled) done.add(uri);
    return { kind, uri, durationMs, mime: '', name: '' };
  };
  // The microphone counts as on until the finish is settled, so whoever asks whether it really
  // records must look at `isEnding` too.
  const end = () => {
    expect(chat.isMicrophoneOn, 'ends what runs').toBe(true);
    expect(chat.isEnding, 'ends it once').toBe(false);
    chat.isEnding = true;
    return new Promise<boolean>((resolve) => (finishEnd = resolve)).then((hasFile) => {
      finishEnd = null;
      chat.isMicrophoneOn = false;
      chat.isEnding = false;
      return hasFile;
    });
  };

  // Both modes share one chat state, so a video take that starts during a voice take fails the
  // check in `start`.
  const recorderOf = (mode: CaptureMode, kind: RecordedClip['kind']): Recorder => ({
    minMs: MIN_MS,
    maxMs: MAX_MS,
    async start(watching) {
      // Also fails when an earlier start is still waiting for its answer.
      expect(chat.isMicrophoneOn || finishStart !== null, 'one take at a time').toBe(false);
      const outcome = await new Promise<StartOutcome>((resolve) => (finishStart = resolve));
      finishStart = null;
      // After `requested` or `denied` it stays off.
      chat.isMicrophoneOn = outcome === 'started';
      chat.mode = mode;
      chat.elapsedMs = 0;
      // A cancelled take must not excuse the loss of the next one.
      chat.isCancelled = false;
      watch = watching;
      return outcome;
    },
    async stop() {
      // Read before the wait, so the clip is as long as the take was when its stop was asked for.
      const { elapsedMs } = chat;
      expect(chat.mode, 'ends it where it runs').toBe(mode);
      // Without a file no clip is made and no number is used up.
      return (await end()) ? makeClip(kind, elapsedMs) : null;
    },
  });
  const takes = createTakes({
    recorders: { voice: recorderOf('voice', 'audio'), video: recorderOf('video', 'videoNote') },
    discard: (uri) => discarded.push(uri),
    async trim(clip) {
      const isGood = await new Promise<boolean>((resolve) => finishTrim.push(resolve));
      if (!isGood) throw new Error('It can’t be cut');
      // The cut clip takes this one's place, so the original may be discarded. After a failed cut
      // it may not.
      done.add(clip.uri);
      return makeClip(clip.kind, MIN_MS);
    },
    // Read anew on each call, so a test can change the answer in the middle of a take.
    isWanted: () => chat.isWanted,
    isSlidAway: () => chat.isSlidAway,
    setRecording: (isOn) => (chat.isToldRecording = isOn),
    stage: ({ uri }) => staged.push(uri),
    hint: (text) => hints.push(text),
  });
  // Null exactly while the chat is not shown.
  let leave: (() => void) | null = null;
  // `splice(0)` empties the same array that `places` reads, so a posted clip no longer counts as
  // staged.
  const enter = () => (leave = takes.show(() => posted.push(...staged.splice(0))));
  enter();

  return {
    chat,
    takes,
    posted,
    staged,
    discarded,
    hints,
    done,
    all: () => Array.from({ length: made }, (_, i) => `clip ${i + 1}`),
    isShown: () => leave !== null,
    enter,
    leave() {
      leave!();
      leave = null;
    },
    async speak(ms: number) {
      chat.elapsedMs += ms;
      // A take that reaches its full length under a finger that has slid away is as good as
      // cancelled, so its loss is fine.
      if (chat.isSlidAway && chat.elapsedMs >= MAX_MS) chat.isCancelled = true;
      watch!.onElapsed(chat.elapsedMs);
      await settle();
    },
    lose: () => watch!.onLost(),
    /** What somebody waits for. */
    underWay: () => [
      ...(finishStart ? (['start'] as const) : []),
      ...(finishEnd ? (['finish'] as const) : []),
      ...(finishTrim.length ? (['trim'] as const) : []),
    ],
    /** Each settles what is under way, if anything is. */
    async started(outcome: StartOutcome = 'started') {
      finishStart?.(outcome);
      // Lets the promise chains that this answer sets off run to their end before the test looks.
      await settle();
    },
    async ended(hasFile = true) {
      finishEnd?.(hasFile);
      await settle();
    },
    async trimmed(isGood = true) {
      // The oldest cut is settled first.
      finishTrim.shift()?.(isGood);
      await settle();
    },
  };
};

type Chat = ReturnType<typeof openChat>;

/**
 * Leaves a take running with the finger still down. The start has to be answered before `speak`,
 * which needs its callbacks.
 */
const record = async ({ takes, started, speak }: Chat, ms = 2000) => {
  takes.press();
  await started();
  await speak(ms);
};

/**
 * Lists every place at once, so a comparison also shows that a clip isn't in two of them.
 */
const places = ({ posted, staged, discarded, takes }: Chat) => ({
  posted,
  staged,
  discarded,
  review: takes.get().review?.uri ?? null,
});
const NOWHERE = { posted: [], staged: [], discarded: [], review: null };

// Each row gets a running take of 2000 ms and says how it ends, where its clip must land and which
// hints appear.
test.each<[string, (chat: Chat) => unknown, object, string[]]>([
  [
    'is sent when the finger lifts',
    ({ takes }) => takes.release('stop'),
    { posted: ['clip 1'] },
    [],
  ],
  [
    'is dropped when the finger slid away',
    ({ takes }) => takes.release('cancel'),
    { discarded: ['clip 1'] },
    [],
  ],
  [
    'is reviewed when the system took the finger away',
    ({ takes }) => takes.release('interrupted'),
    { review: 'clip 1' },
    [],
  ],
  [
    'that is locked is sent with a tap',
    ({ takes }) => {
      // The lock comes before the finger lifts, as in a real slide up.
      takes.lock();
      takes.release('locked');
      takes.end('send');
    },
    { posted: ['clip 1'] },
    [],
  ],
  [
    'is sent when it is as long as it may be',
    ({ speak }) => speak(MAX_MS),
    { posted: ['clip 1'] },
    [],
  ],
  [
    'that is locked is reviewed when it is as long as it may be',
    ({ takes, speak }) => {
      takes.lock();
      takes.release('locked');
      return speak(MAX_MS);
    },
    { review: 'clip 1' },
    [],
  ],
  ['is reviewed when the microphone is gone', ({ lose }) => lose(), { review: 'clip 1' }, []],
  ['is kept when its chat is left', ({ leave }) => leave(), { staged: ['clip 1'] }, []],
  [
    'is kept when its chat is left while it is being finished',
    ({ takes, leave }) => {
      // The finish is still waiting when the chat goes, because it is settled only after the row's
      // steps.
      takes.release('stop');
      leave();
    },
    { staged: ['clip 1'] },
    [],
  ],
  [
    'is thrown away with its chat or its user',
    ({ chat, leave }) => {
      chat.isWanted = false;
      leave();
    },
    { discarded: ['clip 1'] },
    [],
  ],
])('a take %s', async (_, how, expected, hints) => {
  const chat = openChat();
  await record(chat);
  await how(chat);
  // Only now does the recorder hand over its file. Rows that already asked for the end have been
  // waiting for it.
  await chat.ended();
  expect(places(chat)).toEqual({ ...NOWHERE, ...expected });
  expect(chat.hints).toEqual(hints);
  expect(chat.takes.get()).toMatchObject({ isRecording: false, isLocked: false });
});

// The hint depends on how the take ended, and for a lifted finger on the mode as well.
test.each<[CaptureMode, HoldOutcome, string]>([
  ['voice', 'stop', 'Удерживайте для записи'],
  ['voice', 'interrupted', 'Запись прервана'],
  ['video', 'stop', 'Удерживайте для записи видео'],
  ['video', 'interrupted', 'Запись прервана'],
  ['video', 'locked', 'Слишком короткая запись'],
])('a short take: %s, %s', async (mode, outcome, hint) => {
  const chat = openChat();
  chat.takes.setMode(mode);
  // 699 ms, just under the limit of 700.
  await record(chat, MIN_MS - 1);
  if (outcome === 'locked') chat.takes.lock();
  chat.takes.release(outcome);
  // Ends the locked take. In the other rows the release has already done so, and a second stop
  // would fail the fake's check that it ends once.
  chat.takes.end('send');
  await chat.ended();
  expect(places(chat)).toEqual({ ...NOWHERE, discarded: ['clip 1'] });
  expect(chat.hints).toEqual([hint]);
});

// Without a file the hint goes by the time: 200 ms is below the minimum and counts as a tap, 2000
// ms as a failed recording.
test.each<[CaptureMode, number, string]>([
  ['voice', 200, 'Удерживайте для записи'],
  ['voice', 2000, 'Запись прервана'],
  ['video', 200, 'Удерживайте для записи видео'],
  ['video', 2000, 'Не удалось записать видео'],
])('a %s take of %i ms that left no file', async (mode, ms, hint) => {
  const chat = openChat();
  chat.takes.setMode(mode);
  await record(chat, ms);
  chat.takes.release('stop');
  // The stop yields null, so there is no clip that could land anywhere.
  await chat.ended(false);
  expect(places(chat)).toEqual(NOWHERE);
  expect(chat.hints).toEqual([hint]);
});

test('what a screen reader starts is locked, and ends with its next press', async () => {
  const chat = openChat();
  const { takes } = chat;
  takes.activate();
  // Only the permission was asked for, so nothing records yet and a second press is needed.
  await chat.started('requested');
  expect(chat.hints).toEqual(['Нажмите ещё раз, чтобы начать запись']);
  takes.activate();
  await chat.started();
  expect(takes.get().isLocked).toBe(true);
  takes.end('send');
  // Nothing was spoken, so the take is 0 ms long and too short to send.
  await chat.ended();
  expect(chat.hints).toEqual([chat.hints[0], 'Слишком короткая запись']);
});

test('a finger that comes back while the microphone is being switched on goes on with the take', async () => {
  const chat = openChat();
  const { takes } = chat;
  takes.press();
  // The finger lifts before the microphone has answered; the next press must take up the same
  // start, as a second one would fail the fake's check.
  takes.release('stop');
  takes.press();
  await chat.started();
  await chat.speak(2000);
  expect(takes.get()).toMatchObject({ isRecording: true, isHeld: true, isEngaged: false });
});

test('a press during a finish starts the next take only if the finger stays', async () => {
  const chat = openChat();
  const { takes } = chat;
  await record(chat);
  takes.lock();
  takes.release('locked');
  takes.end('send');
  // The first take is still being finished, so this press can only wait.
  takes.press();
  // The finger slides up, but the lock it sees is that of the last take.
  takes.lock();
  takes.release('locked');
  // The finger is gone by now, so the finish must not be followed by a start.
  await chat.ended();
  expect(takes.get().isRecording).toBe(false);

  await record(chat);
  takes.release('stop');
  // The same press during a finish, but this finger stays down and the next take starts.
  takes.press();
  await chat.ended();
  await chat.started();
  expect(chat.chat.isMicrophoneOn).toBe(true);
  expect(chat.posted).toEqual(['clip 1', 'clip 2']);
});

test('a review is sent cut; when it can’t be cut, it opens again or waits among the attachments', async () => {
  const chat = openChat();
  const { takes } = chat;
  const window = { startMs: 0, endMs: 1000 };
  await record(chat);
  takes.release('interrupted');
  await chat.ended();

  // Not awaited: the cut waits for `trimmed` on the next line, so awaiting it here would never
  // end.
  void takes.sendReview(window);
  await chat.trimmed(false);
  expect(places(chat)).toEqual({ ...NOWHERE, review: 'clip 1' });
  void takes.sendReview(window);
  await chat.trimmed();
  // The cut clip is a new one with its own number, and the original is discarded only now that it
  // exists.
  expect(places(chat)).toEqual({ ...NOWHERE, discarded: ['clip 1'], posted: ['clip 2'] });

  await record(chat);
  takes.release('interrupted');
  await chat.ended();
  void takes.sendReview(window);
  // The press comes while the cut is waiting. When that fails, the clip goes to the attachments
  // instead of back to the review.
  takes.press();
  await chat.trimmed(false);
  expect(places(chat)).toMatchObject({ review: null, staged: ['clip 3'] });
});

/**
 * Repeated entries are weights: four of these five picks are a finger.
 */
const PRESSES = ['press', 'press', 'press', 'press', 'screenReader'] as const;
const RECORDING = ['speak', 'speak', 'speak', 'speak', 'loseMicrophone', 'logout'] as const;
const REVIEWING = ['sendReview', 'sendReview', 'stageReview', 'discardReview'] as const;

/** For a longer search: `SEED=7 STEPS=100000 npx vitest run src/voice/recording/takes.test.ts`. */
test('whatever happens in whatever order, nothing is recorded unasked and no take is lost', async () => {
  const { steps: sequences, random, oneOf } = dice({ seed: 19, steps: 1000 });
  for (let sequence = 0; sequence < sequences; sequence++) {
    const chat = openChat();
    const { takes } = chat;
    const state = () => takes.get();
    // The test's own idea of the finger, against which the microphone is checked.
    let isFingerDown = false;
    let hasSlidUp = false;
    // The names of the steps so far, for the error message.
    const story: string[] = [];

    const steps = {
      press() {
        // A locked take is sent with a tap; the button may not know yet that it is locked.
        if (state().isLocked && random() < 0.8) return takes.end('send');
        isFingerDown = true;
        hasSlidUp = false;
        takes.press();
      },
      // Offered whenever the finger is down, so it may also come before the take has started.
      slideUp() {
        hasSlidUp = true;
        takes.lock();
      },
      slideAway: () => (chat.chat.isSlidAway = true),
      lift() {
        isFingerDown = false;
        // Read before the flag is reset below. A finger that has slid up has locked the take, so
        // sliding away no longer cancels it.
        const isCancelled = chat.chat.isSlidAway && !hasSlidUp;
        chat.chat.isSlidAway = false;
        // Has to be set before the release, since the clip notes when it is made whether it will
        // be missed.
        if (isCancelled) chat.chat.isCancelled = true;
        const end = isCancelled ? 'cancel' : oneOf(['stop', 'interrupted'] as const);
        takes.release(hasSlidUp ? 'locked' : end);
      },
      start: () => chat.started(oneOf(['started', 'started', 'started', 'requested', 'denied'])),
      finish: () => chat.ended(random() < 0.9),
      trim: () => chat.trimmed(random() < 0.5),
      // At up to 4000 ms each, three steps can pass the limit of 10000.
      speak: () => chat.speak(random() * 4000),
      loseMicrophone: () => chat.lose(),
      call: () => takes.end('interrupted'),
      endLocked() {
        const end = oneOf(['send', 'review', 'discard'] as const);
        if (end === 'discard') chat.chat.isCancelled = true;
        takes.end(end);
      },
      screenReader: () => takes.activate(),
      changeMode: () => takes.setMode(oneOf(['voice', 'video'])),
      sendReview() {
        void takes.sendReview(random() < 0.5 ? null : { startMs: 0, endMs: 900 });
      },
      stageReview: () => takes.stageReview(),
      discardReview() {
        // Noted first, because the address is gone from the state once the review is discarded. A
        // review exists here, as this step is offered only with one.
        chat.done.add(state().review!.uri);
        takes.discardReview();
      },
      leave: () => chat.leave(),
      enter: () => chat.enter(),
      // Once false it stays false: a user who has logged out doesn't come back within a sequence.
      logout: () => (chat.chat.isWanted &&= random() < 0.95),
    };

    /** What can happen now; the more likely more than once. */
    const possible = (): (keyof typeof steps)[] => {
      const { isMicrophoneOn, isEnding } = chat.chat;
      // A microphone that is being switched off can no longer hear, get lost or lead to a logout
      // step.
      const isOn = isMicrophoneOn && !isEnding;
      const isShown = chat.isShown();
      const hasButton = isShown && !state().review;
      // Never empty: a hidden chat can be entered, a review offers its own steps, and a shown chat
      // without one has a button to press or a finger to lift.
      return [
        ...chat.underWay(),
        ...(isShown ? [] : (['enter'] as const)),
        ...(random() < 0.3 ? (['changeMode'] as const) : []),
        ...(isShown && random() < 0.2 ? (['call', 'leave'] as const) : []),
        ...(hasButton && !isFingerDown ? PRESSES : []),
        ...(isFingerDown ? (['lift', 'slideAway', 'slideUp'] as const) : []),
        ...(isOn ? RECORDING : []),
        ...(isShown && state().isLocked ? (['endLocked'] as const) : []),
        ...(state().review ? REVIEWING : []),
      ];
    };

    const check = () => {
      const { isMicrophoneOn, isEnding, isToldRecording } = chat.chat;
      // A button that goes takes the finger with it.
      if (!chat.isShown() || state().review) isFingerDown = false;
      // A lock counts as asking only while the chat is shown, since otherwise nobody could see
      // that it records.
      const isSeen = chat.isShown() && state().isLocked;
      if (isMicrophoneOn && !isEnding) expect(isFingerDown || isSeen, 'nobody asked').toBe(true);
      // Holds during the finish too, as the microphone is still on then.
      if (isMicrophoneOn) expect(isToldRecording, 'clips sound into it').toBe(true);
    };

    try {
      for (let i = 0; i < 60; i++) {
        const name = oneOf(possible());
        story.push(name);
        await steps[name]();
        // Steps such as a press return at once, so what they set off must run before the check.
        await settle();
        check();
      }
      if (chat.isShown()) chat.leave();
      // Settling one thing can set off another, such as a start after a finish, so a few rounds
      // are made. Calls with nothing to settle do nothing.
      for (let i = 0; i < 4; i++) {
        await chat.started();
        await chat.ended();
        await chat.trimmed(false);
      }
      expect(chat.chat).toMatchObject({ isMicrophoneOn: false, isToldRecording: false });
      const { posted, staged, discarded } = chat;
      // Comparing sorted lists catches both a clip that is missing and one that has landed twice.
      expect([...posted, ...staged, ...discarded].sort()).toEqual(chat.all().sort());
      // After a logout takes are thrown away on purpose, so discards prove nothing.
      if (chat.chat.isWanted) {
        expect(
          discarded.filter((uri) => !chat.done.has(uri)),
          'lost takes',
        ).toEqual([]);
      }
    } catch (error) {
      // Names the steps that led here and keeps the failed check as the cause.
      throw new Error(`Sequence ${sequence}: ${story.join(', ')}`, { cause: error });
    }
  }
});
