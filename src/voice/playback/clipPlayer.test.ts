/*
 * Runs the clip player on a store and two fake backends, with timers that move only when a test
 * advances them. A scenario is a string of steps: run splits each into a name and an argument and
 * acts on the player, the store or a backend, and describe puts the resulting state into words to
 * compare. The backends are asked separately what sounds, so that the state is held against what
 * is heard. Each start builds a new store, player and pair of backends, so nothing carries over
 * between scenarios.
 */
import { callsActions } from '@/calls/slice';
import { messagesActions } from '@/messages/slice';
import type { Attachment, Message } from '@/messages/types';
import { resetData } from '@/store/rootReducer';
import { createStore } from '@/store/store';

import type { Clip } from './clip';
import { createClipPlayer } from './clipPlayer';
import { createFakeClipBackend, type FileFate } from './fakeClipBackend';
import { followStore } from './followStore';
import { audioPlaybackActions as actions } from './slice';

const chatKey = 'user:7';
/** Words stand between a, b and the rest. */
const FILES: Record<string, [id: number, type: 'audio' | 'videoNote']> = {
  a: [1, 'audio'],
  b: [3, 'audio'],
  note: [4, 'videoNote'],
  c: [5, 'audio'],
  missing: [6, 'audio'],
  broken: [7, 'audio'],
  slow: [8, 'audio'],
  last: [9, 'audio'],
};
/**
 * The name of a file decides its fate; one that matches none of the three words gets undefined.
 */
const fateOf = (uri: string) =>
  (/missing|broken|slow/.exec(uri)?.[0] ?? undefined) as FileFate | undefined;

/**
 * The date equals the id, so both give the same order of messages.
 */
const messageOf = ([uri, [id, type]]: (typeof entries)[number]): Message => {
  const attachment = { type, url: uri, durationMs: 2000 } as Attachment;
  return { id, date: id, from: 7, attachments: [attachment] };
};
const entries = Object.entries(FILES);
/**
 * The text has id 2 and so belongs between a and b, though it stands last in this list.
 */
const history = [...entries.map(messageOf), { id: 2, date: 2, text: 'Привет' }];

const start = (lagMs?: () => number) => {
  const store = createStore();
  const { dispatch } = store;
  dispatch(messagesActions.historyLoaded({ chatKey, messages: history, hasMore: false }));
  const backends = [0, 0].map(() => createFakeClipBackend(fateOf, lagMs));
  const [audio, video] = backends;
  const wait = (ms: number) => () => new Promise((resolve) => setTimeout(resolve, ms));
  let isInView = true;
  const player = createClipPlayer({
    createAudio: () => audio,
    createVideo: () => video,
    // Without a lag, preparing takes 20 ms and recovering 450, which the waits in the scenarios
    // count on: missing is checked at 720 ms, started again by 1190 and given up at 1890, between
    // the waits of 1800 and 2000. With a lag, an odd draw means that the sound is ready and the
    // clip begins within the tap.
    prepareSound: () => (lagMs && lagMs() % 2 ? undefined : wait(20)()),
    recoverSound: wait(450),
    isInView: () => isInView,
  });
  // The player ignores taps until it has a store.
  player.setStore(store);
  followStore(player, store);

  const tap = (uri: string, more: Partial<Clip> = {}) => {
    const [messageId, kind] = FILES[uri];
    player.toggleClip({ kind, uri, durationMs: 2000, chatKey, messageId, ...more });
  };
  const remove = (uri: string) =>
    dispatch(messagesActions.deleted({ chatKey, messageId: FILES[uri][0] }));
  // With nothing held this is the audio backend, so a headset can also start a clip that the
  // player has let go of.
  const held = () => backends[player.getHeld()?.clip.kind === 'videoNote' ? 1 : 0];
  const call = { callId: 'x', seq: 1, chatId: 7, chatType: 'user', media: 'audio' } as const;

  const steps: Record<string, (argument: string) => unknown> = {
    tap: (uri) => tap(uri),
    // Without a chat and an id the clip is known by its address alone, and no other follows it.
    quote: (uri) => tap(uri, { chatKey: undefined, messageId: undefined }),
    bar: () => player.toggleHeldClip(),
    close: () => player.stopClip(),
    cover: () => player.pauseHeldClip(),
    record: () => dispatch(actions.setRecording(true)),
    recorded: () => dispatch(actions.setRecording(false)),
    video: () => dispatch(actions.setPlaying(null)),
    // Goes to the backend past the player, which learns of it only from the status reports.
    headset: (button) => (button === 'play' ? held().play() : held().pause()),
    delete: remove,
    logout: () => dispatch(resetData()),
    call: () =>
      dispatch(
        callsActions.outgoingStarted({
          ...call,
          ...{ alreadyActive: false, grant: null, transport: 'p2p', iceServers: [] },
        } as never),
      ),
    // Out of view a finished note has no shrinking to wait for, so the next clip starts without
    // the pause of 320 ms.
    leave: () => (isInView = false),
    // The argument is evaluated first: the clip is paused if it was on, and that answer lets
    // endScrub start it again.
    drag: () => player.endScrub(player.beginScrub()),
    wait: (ms) => vi.advanceTimersByTimeAsync(Number(ms)),
  };
  return {
    store,
    player,
    remove,
    run: (step: string) => {
      const [name, argument = ''] = step.split(' ');
      return steps[name](argument);
    },
    getSounds: () => backends.map(({ getSound }) => getSound()).filter((uri) => uri !== null),
    describe() {
      const { nowPlaying, playingUri, failure } = store.getState().audioPlayback;
      const clip = nowPlaying ? `${nowPlaying.uri} ${nowPlaying.phase}` : 'nothing';
      // A pause for a recording keeps the slot, unlike one by the user, so the two read
      // differently here.
      const slot = playingUri === null ? '' : ', in its slot';
      return clip + slot + (failure ? `, failed: ${failure.uri}` : '');
    },
    end: () => backends.forEach((backend) => backend.end()),
  };
};

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

// The waits lie around the player's limits. Outside silence of 200 ms is under the 300 that make
// it a pause, and 500 is over. A headset may resume a clip 800 ms after the player's own pause, as
// reports count as stale only up to 750. A note is still shrinking after 2200 ms, and its
// successor plays after 2800.
test.each([
  ['tap a', 'a loading, in its slot'],
  ['tap a, wait 500', 'a playing, in its slot'],
  ['tap a, tap a, wait 500', 'a paused'],
  ['tap a, wait 500, bar, wait 500, bar, wait 500', 'a playing, in its slot'],
  ['tap a, tap note, wait 500', 'note playing, in its slot'],
  ['tap a, wait 500, close, wait 500', 'nothing'],
  // At the end the next one follows, over words and other kinds.
  ['tap a, wait 2500', 'b playing, in its slot'],
  ['tap b, wait 2700', 'note playing, in its slot'],
  ['tap note, wait 2200', 'note ended'],
  ['tap note, leave, wait 2200', 'c playing, in its slot'],
  ['tap note, wait 2200, bar, wait 500', 'note paused'],
  ['tap note, wait 2200, cover, wait 500', 'note paused'],
  ['tap note, wait 2200, record, wait 500', 'nothing'],
  [
    'tap note, wait 2200, delete c, delete missing, delete broken, delete slow, wait 500',
    'last playing, in its slot',
  ],
  ['tap note, wait 2800', 'c playing, in its slot'],
  ['quote a, wait 2500', 'nothing'],
  ['tap last, wait 2500', 'nothing'],
  // Nothing sounds while the user records.
  ['record, tap a', 'nothing'],
  ['tap a, wait 500, record, wait 500', 'a paused, in its slot'],
  ['tap a, wait 500, record, headset play, wait 2000', 'a paused, in its slot'],
  ['tap a, wait 500, record, wait 500, recorded, wait 500', 'a playing, in its slot'],
  ['tap a, wait 500, bar, record, recorded, wait 500', 'a paused'],
  ['tap a, wait 500, record, call, recorded, wait 500', 'a paused'],
  // Others take the sound away, and the system gives it back.
  ['tap a, wait 500, video, wait 500', 'a paused'],
  ['tap a, wait 500, headset pause, wait 200, headset play, wait 300', 'a playing, in its slot'],
  ['tap a, wait 500, headset pause, wait 500', 'a paused'],
  ['tap a, wait 500, headset pause, wait 500, headset play, wait 400', 'a playing, in its slot'],
  ['tap a, wait 500, bar, wait 800, headset play, wait 300', 'a playing, in its slot'],
  // A file that can't be had: the user may try again.
  ['tap missing, wait 1800', 'missing loading, in its slot'],
  ['tap missing, wait 2000', 'missing paused'],
  ['tap missing, wait 2000, bar, wait 1800', 'missing loading, in its slot'],
  ['tap missing, wait 2000, bar, wait 2000', 'missing paused'],
  ['tap slow, wait 10000', 'slow playing, in its slot'],
  ['tap broken, wait 2500', 'broken loading, in its slot'],
  ['tap broken, wait 30000', 'broken paused'],
  ['tap a, wait 500, delete a', 'nothing'],
  ['tap a, wait 500, delete b', 'a playing, in its slot'],
  ['tap a, wait 500, logout', 'nothing'],
  ['tap a, logout, wait 500', 'nothing'],
])('%s: %s', async (steps, expected) => {
  const { run, describe, getSounds, end } = start();
  for (const step of steps.split(', ')) await run(step);
  expect(describe()).toBe(expected);
  await vi.advanceTimersByTimeAsync(20);
  // Only a clip described as playing may sound: "b playing, in its slot" asks for b alone, any
  // other phase for silence.
  expect(getSounds()).toEqual(/(\w+) playing/.exec(describe())?.slice(1) ?? []);
  end();
});

test('a note that the server never makes ready fails in the end', async () => {
  const { player, describe, end } = start();
  player.toggleClip({ kind: 'videoNote', uri: 'missing', durationMs: 0 });
  await vi.advanceTimersByTimeAsync(30_000);
  expect(describe()).toBe('missing loading, in its slot');
  // The watch begins after 20 ms of preparing and adds 700 at each check. The 43rd check brings it
  // to 30100, past the limit of 30000, so the note fails at 30120.
  await vi.advanceTimersByTimeAsync(200);
  expect(describe()).toBe('nothing, failed: missing');
  end();
});

test('an own clip goes on when its message is sent, and the next one follows', async () => {
  const { store, player, describe, end } = start();
  const own = { date: 10, from: 1, clientId: 'own', attachments: [] };
  const { optimisticAdd, sentAck } = messagesActions;
  store.dispatch(optimisticAdd({ chatKey, message: { ...own, id: -1, pending: true } }));
  const clip = { kind: 'audio', uri: 'file://own', durationMs: 2000, chatKey } as const;
  player.toggleClip({ ...clip, messageId: -1, clientId: 'own' });
  // In the middle of its start.
  store.dispatch(sentAck({ chatKey, tempId: -1, clientId: 'own', id: 10 }));
  // Taking the new id leaves the player's wish as it was, so the start that waits for the sound
  // isn't called off.
  await vi.advanceTimersByTimeAsync(500);
  expect(store.getState().audioPlayback.nowPlaying).toMatchObject({
    messageId: 10,
    phase: 'playing',
  });
  // Its id and date put it after the sent message. A successor is looked up only for a positive
  // id, so the own clip must have taken its 10 by now.
  const message = { ...messageOf(['b', [11, 'audio']]), date: 11 };
  store.dispatch(messagesActions.received({ chatKey, message }));
  await vi.advanceTimersByTimeAsync(2000);
  expect(describe()).toBe('b playing, in its slot');
  end();
});

test('a message that is only not loaded again isn’t deleted', async () => {
  const { store, run, describe, end } = start();
  await run('tap b');
  const load = (from: number, hasMore: boolean) => {
    store.dispatch(messagesActions.resetChat({ chatKey }));
    // The message of b, id 3, is left out of both loads.
    const messages = history.filter(({ id }) => id >= from && id !== 3);
    store.dispatch(messagesActions.historyLoaded({ chatKey, messages, hasMore }));
  };
  // What is loaded begins after b, so its absence proves nothing.
  load(5, true);
  expect(describe()).toBe('b loading, in its slot');
  // Now messages on both sides of b are there and it isn't, so it counts as deleted.
  load(1, true);
  expect(describe()).toBe('nothing');
  end();
});

/**
 * A step that is listed more than once is drawn more often.
 */
const STEPS = [
  ...Object.keys(FILES).flatMap((uri) => [`tap ${uri}`, `tap ${uri}`]),
  ...['quote a', 'bar', 'bar', 'bar', 'close', 'record', 'recorded', 'recorded', 'video', 'drag'],
  ...['headset play', 'headset play', 'headset pause', 'delete b', 'logout'],
  ...['wait 0', 'wait 15', 'wait 90', 'wait 330', 'wait 700', 'wait 2000', 'wait 9000'],
];

test('whatever happens, one clip sounds at most, and every wait ends', async () => {
  for (let round = 1; round <= 1000; round++) {
    // Seeded with the round, so a story that fails comes out the same when run again. It mustn't
    // be 0, from which the generator never gets away.
    let seed = round;
    const random = () => (seed = (seed * 48271) % 2147483647) / 2147483647;
    // The lags come from the same generator as the steps, so an added draw anywhere changes the
    // rest of the round.
    const { run, describe, getSounds, store, end } = start(() => Math.floor(random() * 60));
    const story: string[] = [];
    for (let count = 0; count < 12; count++) {
      const step = STEPS[Math.floor(random() * STEPS.length)];
      story.push(step);
      await run(step);
      expect(getSounds().length, story.join(', ')).toBeLessThan(2);
      if (!store.getState().audioPlayback.recording) continue;
      // A headset may still start it, which is answered with the next report.
      await vi.advanceTimersByTimeAsync(200);
      expect(getSounds(), `${story.join(', ')}: while recording`).toEqual([]);
    }
    // A clip paused for a recording keeps its slot and would fail the last check; this lets it go
    // on and come to its end.
    await run('recorded');
    // The longest file that never comes, and what follows it.
    await vi.advanceTimersByTimeAsync(60_000);
    // The description has to end there, so a clip still loading or playing, a slot still taken or
    // a failure left in the state doesn't pass.
    expect(describe(), story.join(', ')).toMatch(/^nothing$|paused$|ended$/);
    expect(getSounds(), story.join(', ')).toEqual([]);
    end();
  }
});
