/*
 * Drives the direct link through the real store while the devices, the connection, the messenger
 * and the clock are faked. A test puts an answered call in the store with `talk`, opens its link
 * with `start`, settles device requests with `rtc.answer` and speaks for the other side with
 * `hear`. What this side says gathers in `sent` as short strings to compare. After each test the
 * link is ended and no track may still be live, so a leak fails the test that caused it.
 */
import { AppState } from 'react-native';

import { Messenger } from '@/lib/messenger';
import { resetData } from '@/store/rootReducer';
import { createStore } from '@/store/store';

import type { P2pSignalContent } from './envelope';
import {
  ensureP2pSession,
  getP2pMediaSnapshot,
  p2pEnableVideo,
  p2pDisableVideo,
  p2pSetMicEnabled,
  p2pSwitchCamera,
} from './session';
import { ingestP2pSignal, resetP2pOnLogout, stopP2pSession } from './signals';
import { fakeWebRtc } from '../../../test/fakeWebRtc';
import { authActions } from '../../session/slice';
import { callsActions } from '../slice';

const ME = 1;
const PEER = 2;

const { dispatch, getState } = createStore();
const call = () => getState().calls.current!;

let rtc: ReturnType<typeof fakeWebRtc>;
let sent: string[];
/**
 * Read at every emit, so a test can change it halfway; one with an `error` makes the link's
 * delivery pause and try again.
 */
let reply: object;
let returnToApp: (state: 'active') => void;

beforeEach(() => {
  vi.useFakeTimers();
  rtc = fakeWebRtc();
  sent = [];
  reply = {};
  vi.spyOn(Messenger, 'emit').mockImplementation(async (_, message) => {
    const { payload } = message as { payload: { n: number; kind: string; sdp?: string } };
    // Number, kind and sdp, as in "1 offer audio"; `filter` drops a missing sdp, which leaves "1
    // bye".
    sent.push([payload.n, payload.kind, payload.sdp].filter(Boolean).join(' '));
    return reply;
  });
  vi.spyOn(AppState, 'addEventListener').mockImplementation((_, listener) => {
    returnToApp = listener as never;
    return { remove() {} } as never;
  });
  dispatch(authActions.tokenReceived({ jwt: 'x', userId: ME }));
});
afterEach(() => {
  // The link has to end before the check of live tracks, and both come before the fakes are taken
  // away.
  resetP2pOnLogout();
  dispatch(resetData());
  expect(rtc.live()).toEqual([]);
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

interface Talk {
  caller?: number | null;
  media?: 'audio' | 'video';
  startWith?: { micOn: boolean; camOn: boolean };
}

/** A call that has been answered. */
const talk = ({ caller = ME, media = 'audio', startWith }: Talk = {}) => {
  const chat = { callId: 'a', seq: 1, chatType: 'user', chatId: PEER } as const;
  const route = { mediaMode: 'p2p', alreadyActive: true, grant: null } as const;
  // Decides the role: ME makes the offers, PEER makes this side answer, and null gives the link up
  // at once.
  const rights = { callerId: caller };
  dispatch(callsActions.outgoingStarted({ ...chat, ...route, media, startWith, rights }));
};
const start = () => dispatch(ensureP2pSession('a'));

/**
 * Lets waiting promises run on without moving the clock.
 */
const moment = () => vi.advanceTimersByTimeAsync(0);
const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000);

/**
 * The number of the other side's last envelope. Back at 0, the next one is numbered 1 again, which
 * an inbox that has already given out 1 takes for a repeat.
 */
let heard = 0;
beforeEach(() => void (heard = 0));
const hear = async (content: P2pSignalContent) => {
  const signal = { callId: 'a', toDeviceUuid: 'mine', payload: { v: 1, n: ++heard, ...content } };
  dispatch(ingestP2pSignal(signal, 'mine'));
  await moment();
};
const way = (candidate: string) =>
  ({ kind: 'candidate', candidate: { candidate, sdpMid: '0', sdpMLineIndex: 0 } }) as const;

describe('however a call ends, nothing stays open', () => {
  const ends: Record<string, () => unknown> = {
    'a hang-up': () => stopP2pSession('a'),
    'a logout': resetP2pOnLogout,
    'a fallback': () => rtc.connection().becomes('failed'),
    'a "bye"': () => hear({ kind: 'bye' }),
    'a device that takes too long': () => seconds(25),
  };
  test.each(Object.keys(ends))('%s while the devices are being opened', async (name) => {
    talk({ media: 'video' });
    start();
    // `asked` names the requests that are still unanswered: microphone and camera are opened side
    // by side.
    expect(rtc.asked()).toEqual(['microphone', 'user']);
    await ends[name]();
    // Counted after the end, so that a "bye" is already in it and anything said later shows up as
    // a difference.
    const said = sent.length;
    await rtc.answer();
    await rtc.answer();
    expect(rtc.tracks.map(({ readyState }) => readyState)).toEqual(['ended', 'ended']);
    expect([rtc.connection().connectionState, sent.length]).toEqual(['closed', said]);
  });

  test.each(Object.keys(ends))('%s while the camera is being turned on', async (name) => {
    talk();
    start();
    await rtc.answer();
    rtc.connection().becomes('connected');
    const isOn = dispatch(p2pEnableVideo('a'));
    // The link is connected here, which has cleared the 25-second watchdog; waiting would end
    // nothing, so the link is stopped by hand.
    if (name === 'a device that takes too long') stopP2pSession('a');
    else await ends[name]();
    await rtc.answer();
    // What follows a link opens it again.
    const goesOn = name === 'a fallback' || name === 'a "bye"';
    expect([await isOn, getState().calls.current?.ownMedia.camOn ?? false]).toEqual([
      goesOn,
      goesOn,
    ]);
    // Holds even where `camOn` is true: there the wish is kept in the call's record, and the late
    // camera of the closed link is ended.
    expect(rtc.live()).toEqual([]);
  });
});

test('what was chosen before the media start holds for them', async () => {
  talk({ media: 'video', startWith: { micOn: true, camOn: false } });
  // There is no link yet, so this reaches the record alone; the microphone takes it from there
  // once it opens.
  dispatch(p2pSetMicEnabled(false));
  start();
  expect(rtc.asked()).toEqual(['microphone']);
  await rtc.answer();
  expect(rtc.tracks[0].enabled).toBe(false);
  dispatch(p2pSetMicEnabled(true));
  expect(rtc.tracks[0].enabled).toBe(true);
});

test('the next offer waits for the answer to the last one, and is one for all that has changed', async () => {
  talk();
  start();
  start();
  await rtc.answer();
  expect(sent).toEqual(['1 offer audio']);
  void dispatch(p2pEnableVideo('a'));
  await rtc.answer();
  // Camera and request both come while offer 1 is unanswered. They merely mark it as outdated, so
  // the answer sets off one new offer, and the second answer none.
  await hear({ kind: 'renegotiate' });
  expect(sent).toHaveLength(1);
  await hear({ kind: 'answer', sdp: 'x' });
  expect(sent).toEqual(['1 offer audio', '2 offer audio,video']);
  await hear({ kind: 'answer', sdp: 'x' });
  expect([sent.length, call().p2pFellBack]).toEqual([2, false]);
});

test('the side that was called answers, also what came before it was ready', async () => {
  talk({ caller: PEER });
  await hear(way('first'));
  await hear({ kind: 'offer', sdp: 'x' });
  start();
  await hear(way('second'));
  await rtc.answer();
  // "first" came before any description and was kept until the offer was set; "second" waited in
  // line until the answer was made.
  expect(rtc.connection().taken).toEqual(['offer', 'first', 'second']);
  expect(sent).toEqual(['1 answer audio']);
  void dispatch(p2pEnableVideo('a'));
  await rtc.answer();
  expect(sent[1]).toBe('2 renegotiate');
});

test('what has not arrived is sent again while the link lives', async () => {
  reply = { error: 'PEER_UNAVAILABLE' };
  talk();
  start();
  await rtc.answer();
  await seconds(2);
  reply = {};
  await seconds(2);
  // Tries at 0, 2 and 4 seconds. The outbox's own repeat at 3 seconds skips an envelope that is
  // still under way.
  expect(sent).toEqual(Array(3).fill('1 offer audio'));
  // The server has handed it to a line that was dead.
  await seconds(2);
  expect(sent).toHaveLength(4);
  await hear({ kind: 'answer', sdp: 'x' });
  // Without this the 8-second limit, running since the microphone opened, would end the link
  // during the wait below.
  rtc.connection().becomes('connected');
  await seconds(9);
  expect(sent).toHaveLength(4);
});

test('an answer that got lost follows on the offer that comes again', async () => {
  talk({ caller: PEER });
  start();
  await rtc.answer();
  for (let times = 0; times < 2; times++) {
    heard = 0;
    await hear({ kind: 'offer', sdp: 'x' });
  }
  // The repeated offer has number 1 again: the inbox drops it, but the outbox says the same answer
  // once more, under its old number.
  expect(sent).toEqual(Array(2).fill('1 answer audio'));
  expect(rtc.connection().taken).toEqual(['offer']);
});

describe('a link that fails gives way to the media server', () => {
  const fallback = () => call().p2pFallbackReason;

  test.each([
    ['media-denied', () => rtc.answer(false)],
    ['timeout', () => rtc.answer().then(() => seconds(8))],
    ['ice-failed', () => rtc.answer().then(() => rtc.connection().becomes('failed'))],
    ['error', () => hear({ kind: 'answer', sdp: 'unasked' })],
  ])('%s', async (reason, fail) => {
    talk();
    start();
    await fail();
    expect(fallback()).toBe(reason);
    const byes = () => sent.filter((said) => said.endsWith('bye')).length;
    expect(byes()).toBe(1);
    // The other side was away and begins only now.
    heard = 0;
    // The first late word is met with another "bye", the second with silence.
    for (const late of ['first', 'second']) await hear(way(late));
    expect(byes()).toBe(2);
    const asked = rtc.asked();
    start();
    expect(rtc.asked()).toEqual(asked);
  });

  test('the other side has gone there first: it needs no word', async () => {
    talk();
    start();
    await hear(way('first'));
    // Said by another device, which counts from the beginning.
    heard = 0;
    // Number 1 has already been given out, yet a "bye" counts, as it is read before the inbox
    // sorts by number.
    await hear({ kind: 'bye' });
    expect([fallback(), sent]).toEqual(['peer-bye', []]);
  });

  test('nobody knows who has to offer', () => {
    talk({ caller: null });
    start();
    // No session was ever made, so the "bye" goes out without one.
    expect([fallback(), sent]).toEqual(['error', ['1 bye']]);
  });

  test('a short interruption is none', async () => {
    talk();
    start();
    await rtc.answer();
    const turn = (state: string) => rtc.connection().becomes(state);
    turn('connected');
    for (let times = 0; times < 2; times++) {
      turn('disconnected');
      expect(getP2pMediaSnapshot().connected).toBe(false);
      // One second short of the grace time of 10. Connecting clears that timer, so two breaks of 9
      // seconds don't add up.
      await seconds(9);
      turn('connected');
    }
    expect([fallback(), getP2pMediaSnapshot().connected]).toEqual([null, true]);
    turn('disconnected');
    await seconds(10);
    expect(fallback()).toBe('disconnected');
  });
});

describe('the camera', () => {
  const isOn = () => [getP2pMediaSnapshot().local !== null, call().ownMedia.camOn];
  beforeEach(async () => {
    talk();
    start();
    await rtc.answer();
  });

  test('two presses turn it on once, and a press meanwhile keeps it off', async () => {
    const both = Promise.all([dispatch(p2pEnableVideo('a')), dispatch(p2pEnableVideo('a'))]);
    expect(rtc.asked()).toEqual(['user']);
    await rtc.answer();
    expect([await both, isOn()]).toEqual([
      [true, true],
      [true, true],
    ]);
    dispatch(p2pDisableVideo('a'));
    expect([rtc.live(), isOn()]).toEqual([['audio'], [false, false]]);
    const third = dispatch(p2pEnableVideo('a'));
    // Pressed while the camera is still opening: the stream that arrives afterwards is ended and
    // the third promise gives false.
    dispatch(p2pDisableVideo('a'));
    await rtc.answer();
    expect([await third, rtc.live(), isOn()]).toEqual([false, ['audio'], [false, false]]);
  });

  test('it turns once, goes back to the side that it has, and returns with the app', async () => {
    void dispatch(p2pEnableVideo('a'));
    await rtc.answer();
    p2pSwitchCamera();
    p2pSwitchCamera();
    // The second turn is ignored while the first is under way.
    expect(rtc.asked()).toEqual(['environment']);
    await rtc.answer(false);
    expect(rtc.asked()).toEqual(['user']);
    await rtc.answer();
    expect(getP2pMediaSnapshot().facing).toBe('user');
    p2pSwitchCamera();
    await rtc.answer();
    const before = getP2pMediaSnapshot().local;
    returnToApp('active');
    expect(rtc.asked()).toEqual(['environment']);
    await rtc.answer();
    expect(getP2pMediaSnapshot().local).not.toBe(before);
    // A single video track: the one from before the return has been ended.
    expect(rtc.live()).toEqual(['audio', 'video']);
  });

  test('one that is refused leaves the call as it was', async () => {
    const wanted = dispatch(p2pEnableVideo('a'));
    await rtc.answer(false);
    // Unlike a refused microphone, a refused camera doesn't send the call to the media server.
    expect([await wanted, isOn(), call().p2pFellBack]).toEqual([false, [false, false], false]);
  });
});
