// @vitest-environment jsdom
/** Plays the phone: pushes arrive, and the user does something on the phone's own call screen, or opens the app. */
import { inspect } from 'node:util';

import { aMoment } from './aMoment';
import { ANNA, ILYA, VERA } from './apps';
import { fakeWebRtc } from './fakeWebRtc';
import { startPhone } from './phone';
import { startRinger, type Ringer } from './ringer';
import type { LocalServer } from '../server/start';
import { TestClient } from '../server/testClient';

let ringer: Ringer;
let server: LocalServer;
let caller: TestClient;
let storage: Map<string, string>;
let rtc: ReturnType<typeof fakeWebRtc>;

beforeAll(async () => {
  ringer = await startRinger();
  ({ server, caller } = ringer);
});
beforeEach(() => {
  // Lies there before the app starts, so the new process finds Анна's login. A test for another
  // user replaces it before `startApp`.
  storage = new Map([['secure:auth_jwt', server.tokenFor(ANNA)]]);
  rtc = fakeWebRtc();
});
// A test that fails midway leaves its clock and its calls behind. Both are put right here, as the
// next test meets the same server and caller.
afterEach(async () => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  await ringer.hangUpAll();
});
afterAll(() => ringer.close());

/** The process that a push, or the user, starts. */
const startApp = async () => {
  const app = await startPhone(server, storage, async () => ({
    ...(await import('@/calls/control/acceptCall')),
    ...(await import('@/calls/control/reset')),
    ...(await import('@/calls/control/startCall')),
  }));
  return {
    ...app,
    push: async (data: Record<string, unknown>) => app.receive({ data }),
    current: () => app.state().calls.current,
    past: () => app.screen.past().map(({ reason }) => reason),
    // The reset is awaited before `close` disconnects, so the two do not run into each other.
    async end() {
      await app.dispatch(app.api.resetCallsOnLogout());
      app.close();
    },
  };
};

type Phone = Awaited<ReturnType<typeof startApp>>;

const isConnected = (phone: Phone) =>
  vi.waitFor(() => expect(phone.state().connection.status).toBe('connected'));
const isRinging = (phone: Phone, callId: string) =>
  vi.waitFor(() =>
    expect(phone.current()).toMatchObject({ callId, phase: 'incoming', systemRing: true }),
  );
/**
 * Over means over on both sides: no call in the store and none on the phone's screen. Only the
 * last reason counts, since one process may see several rings end.
 */
const isOver = (phone: Phone, reason: string) =>
  vi.waitFor(() => {
    expect([phone.current(), phone.screen.shown()]).toEqual([null, null]);
    expect(phone.past().at(-1)).toBe(reason);
  });
/**
 * The caller lives through all tests, so `data` should name the call, to tell its event from those
 * of earlier ones.
 */
const callerHears = (type: string, data: object) =>
  vi.waitFor(() =>
    expect(caller.events).toContainEqual({ type, data: expect.objectContaining(data) }),
  );
/** What Anna's devices have asked the server about the call. */
const askedAbout = (callId: string) =>
  server.received
    .filter(({ userId, payload }) => userId === ANNA && inspect(payload).includes(callId))
    .map(({ type }) => type);

test('a push rings while the app is not running, and the answer ends in a call', async () => {
  const { callId, ring } = await ringer.call();
  const phone = await startApp();
  // Not awaited, because the push may stay unfinished for as long as the app has to run for it,
  // and the answer is given meanwhile.
  void phone.push(ring);
  // Tried again for as long as `answer` throws, as the push may not have brought up the call
  // screen yet.
  await vi.waitFor(() => phone.screen.answer());
  await vi.waitFor(() => expect(phone.current()).toMatchObject({ callId, phase: 'active' }));
  await vi.waitFor(() => expect(phone.screen.shown()).toMatchObject({ status: 'connected' }));
  await callerHears('callAccepted', { callId });
  // No screen is there yet: the phone may still be locked.
  await vi.waitFor(() => expect(rtc.asked()).toEqual(['microphone']));

  phone.screen.end();
  await callerHears('callEnded', { callId, reason: 'completed' });
  await isOver(phone, 'user');
  await phone.end();
});

test('a ring that is refused on the phone ends for the caller, without opening the app', async () => {
  const { callId, ring } = await ringer.call();
  const phone = await startApp();
  await phone.push(ring);
  // The same `end` as in the test before, but without an answer first: the caller hears `declined`
  // instead of `completed`.
  phone.screen.end();
  await callerHears('callEnded', { callId, reason: 'declined' });
  await isOver(phone, 'user');
  await phone.end();
});

test('a ring that is called off goes away unanswered, and may come again', async () => {
  const { callId, ring, cancel } = await ringer.call();
  const phone = await startApp();
  await phone.push(ring);
  await isRinging(phone, callId);
  await phone.push(cancel);
  await isOver(phone, 'unanswered');

  // Only `Date` is replaced, so timers and waits go on in real time while the app finds itself 5
  // seconds later.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 5000 });
  // Both orders are tried, with the two pushes sent together. In the second round the phone is
  // told of the end before the ring, and still must not go on ringing.
  for (const pushes of [
    [ring, cancel],
    [cancel, ring],
  ]) {
    await Promise.all(pushes.map((push) => phone.push(push)));
    await isOver(phone, 'unanswered');
  }
  // Another 5 seconds on, the same ring counts again, although this very call has been called off
  // before.
  vi.setSystemTime(Date.now() + 5000);
  await phone.push(ring);
  await isRinging(phone, callId);
  vi.useRealTimers();
  // A ring that goes away unanswered must not reach the server as a refusal. The call is still
  // open there, until the caller hangs up below.
  expect(askedAbout(callId)).not.toContain('callDecline');
  await ringer.hangUp(callId);
  await isOver(phone, 'remoteEnded');
  await phone.end();
});

test('answered on another device, the phone stops ringing and refuses nothing', async () => {
  const { callId, ring } = await ringer.call();
  const tablet = new TestClient(server, server.tokenFor(ANNA));
  await tablet.next('start');
  const phone = await startApp();
  await phone.push(ring);
  await isRinging(phone, callId);
  // No push tells of the answer on the tablet. The phone hears of it over its connection, which
  // must stand before the tablet accepts.
  await isConnected(phone);
  await tablet.ask('callAccept', { callId });
  await isOver(phone, 'remoteEnded');
  expect(askedAbout(callId)).not.toContain('callDecline');
  // The tablet hangs up here, as it is the device that took the call.
  await ringer.hangUp(callId, tablet);
  tablet.close();
  await phone.end();
});

test('an answer in the app ends the ring on the phone, and the call goes on', async () => {
  const { callId, ring } = await ringer.call();
  const phone = await startApp();
  await phone.push(ring);
  await isRinging(phone, callId);
  await isConnected(phone);
  await phone.dispatch(phone.api.acceptCall(callId));
  // For the phone's call screen the app itself is elsewhere: the ring ends there, while the call
  // in the store becomes active.
  expect(phone.past()).toEqual(['answeredElsewhere']);
  expect(phone.current()).toMatchObject({ callId, phase: 'active' });
  await phone.end();
});

test("a push for somebody else's call, or for one's own, rings nowhere", async () => {
  const { ring } = await ringer.call();
  // One push covers both cases: it is meant for Анна and names Илья as the caller, and this phone
  // is logged in as Илья.
  storage.set('secure:auth_jwt', server.tokenFor(ILYA));
  const phone = await startApp();
  await phone.push(ring);
  expect([phone.screen.shown(), phone.past()]).toEqual([null, []]);
  expect(phone.Messenger.socket).toBeNull();
  await phone.end();
});

test('the phone shows a call that is placed in the app, and can end it', async () => {
  const phone = await startApp();
  phone.open();
  await isConnected(phone);
  await phone.dispatch(phone.api.startCall(ILYA, 'audio'));
  const { callId } = phone.current()!;
  await vi.waitFor(() => expect(phone.screen.shown()).toMatchObject({ status: 'connecting' }));
  await caller.ask('callAccept', { callId });
  await vi.waitFor(() => expect(phone.screen.shown()).toMatchObject({ status: 'connected' }));

  // The clock stands 2 seconds ahead for this one `end`, so that it comes some time after the call
  // was placed and counts as the user's. The waits below have the real clock again.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 2000 });
  phone.screen.end();
  vi.useRealTimers();
  await isOver(phone, 'user');
  await vi.waitFor(() => expect(server.world.calls.get(callId)?.state).toBe('ended'));

  // The phone may refuse a call at once, say because of another app's.
  await phone.dispatch(phone.api.startCall(ILYA, 'audio'));
  await vi.waitFor(() => phone.screen.end());
  // An `end` right after the placing leaves the app's call going, unlike the one above that came 2
  // seconds later.
  expect(phone.current()).toMatchObject({ phase: 'outgoing' });
  await phone.end();
});

test('the other side may accept before the answer to whoever calls', async () => {
  const phone = await startApp();
  phone.open();
  await isConnected(phone);
  server.faults.holdAnswers('callStart');
  const calls = server.world.calls.size;
  const placing = phone.dispatch(phone.api.startCall(ILYA, 'audio'));
  // The call exists on the server now, but the phone has no answer yet. Its id is taken from the
  // server's map, which keeps the order of insertion, so the last key is the newest call.
  await vi.waitFor(() => expect(server.world.calls.size).toBe(calls + 1));
  const callId = [...server.world.calls.keys()].at(-1)!;
  await caller.ask('callAccept', { callId });
  // Lets the news of the acceptance go out first. Released earlier, the answer to `callStart`
  // could overtake it, and the usual order would be tested.
  await server.delivered();
  server.faults.releaseAnswers('callStart');
  await placing;
  await vi.waitFor(() => expect(phone.current()).toMatchObject({ callId, phase: 'active' }));
  await ringer.hangUp(callId);
  await vi.waitFor(() => expect(phone.current()?.phase).toBe('ended'));
  await phone.end();
});

/** The phone shows it by itself, and knows nothing of it but the text. */
const NEWS = { notification: { title: 'Двор', body: 'Собрание в шесть' } };
const shade = (phone: Phone) => phone.shade.entries().map(({ title }) => title);
/**
 * Puts the clock 10 seconds ahead without waiting. It stays so until the test is over, when
 * `afterEach` brings back the real one.
 */
const later = () => vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 10_000 });

test.each([true, false])(
  'a message that starts the app connects nobody, and whoever opens it later connects once (drawn first: %s)',
  async (isDrawnFirst) => {
    const phone = await startApp();
    // Set up before the push, so a connection that the push itself began would be counted too.
    const connect = vi.spyOn(phone.Messenger, 'authenticated');
    await phone.push({});
    await aMoment();
    expect(phone.state().auth.phase).toBe('unknown');
    expect(phone.Messenger.socket).toBeNull();

    later();
    phone.open(isDrawnFirst);
    await isConnected(phone);
    await aMoment();
    expect(connect).toHaveBeenCalledTimes(1);
    expect(phone.state().auth).toMatchObject({ phase: 'authenticated', userId: ANNA });
    await phone.end();
  },
);

// `isNew` says whether opening the app must connect again. It need not if the process began with
// the call and the call still goes on. It must if the process is left from a visit, or if the call
// is over.
test.each([
  { process: 'the call has started', isOver: false, isNew: false },
  { process: 'lives on since a visit', isOver: false, isNew: true },
  { process: 'the call has started', isOver: true, isNew: true },
])(
  'a call takes no news away, and the app opens with all that there is: %j',
  async ({ process, isOver, isNew }) => {
    // She has read everything.
    storage.set('secure:auth_jwt', server.tokenFor(VERA));
    const phone = await startApp();
    if (process === 'lives on since a visit') {
      phone.open();
      await isConnected(phone);
      phone.leave();
      // Ends the connection of the visit, so the push finds a living process that is not
      // connected.
      server.faults.cut(VERA);
      await vi.waitFor(() => expect(phone.state().connection.status).toBe('disconnected'));
    }
    void phone.receive(NEWS);
    // Emptied so that the `getUnread` awaited below is one asked after this point, and not one
    // left from the visit.
    server.received.length = 0;
    const { callId, ring, cancel } = await ringer.call({ to: VERA });
    await phone.push(ring);
    expect(phone.current()).toMatchObject({ callId, phase: 'incoming' });
    await vi.waitFor(() => expect(server.received.map(({ type }) => type)).toContain('getUnread'));
    if (isOver) await Promise.all([ringer.hangUp(callId), phone.push(cancel)]);
    await aMoment();
    // The app has asked for what is unread by now, and Вера has nothing unread. The news stays all
    // the same, as nobody has opened the app.
    expect(shade(phone)).toEqual(['Двор']);

    // Counts from here, after the call has made its own connection, so only what the opening does
    // is seen.
    const connect = vi.spyOn(phone.Messenger, 'authenticated');
    later();
    phone.open();
    // The connection of a call that goes on is as good as new, and needed for the answer.
    expect(connect).toHaveBeenCalledTimes(Number(isNew));
    await isConnected(phone);
    if (isOver) expect(phone.current()).toBeNull();
    else {
      // Only now that the app is open may the news go, while the call must keep ringing.
      await vi.waitFor(() => expect(shade(phone)).toEqual([]));
      await isRinging(phone, callId);
      phone.screen.answer();
      await vi.waitFor(() => expect(phone.current()).toMatchObject({ callId, phase: 'active' }));
    }
    await phone.end();
  },
);

test('an answer that opens the app waits for the new connection and no longer', async () => {
  // This pause never ends, so an answer that sat one out would hang the test. It is set before
  // `startApp`, since it only holds for modules imported afterwards.
  vi.doMock('@/lib/pause', () => ({ pause: () => new Promise(() => {}) }));
  const phone = await startApp();
  phone.open();
  await isConnected(phone);
  phone.leave();
  // Comes before `ringer.call`, so the times within the ring are taken from the same clock that
  // the app reads.
  later();
  const { callId, ring } = await ringer.call();
  await phone.push(ring);
  phone.screen.answer();
  phone.open();
  await vi.waitFor(() => expect(phone.current()).toMatchObject({ callId, phase: 'active' }));
  // `afterEach` does not undo this mock, and later tests would get the endless pause as well.
  vi.doUnmock('@/lib/pause');
  await phone.end();
});

test('a new push token is made known at once, or nothing would ring any more', async () => {
  const { pushDevices } = server.world;
  // Devices from earlier tests may still be known to the shared server, and `token` simply reads
  // the first entry.
  pushDevices.clear();
  const token = () => [...pushDevices.values()][0]?.deviceToken;
  const phone = await startApp();
  phone.open();
  await vi.waitFor(() => expect(phone.state().push.enabled).toBe(true));
  const old = token();
  phone.renewToken();
  await vi.waitFor(() => expect(token()).not.toBe(old));
  await phone.end();
});
