// @vitest-environment jsdom
/** A call answered on the phone's own call screen, while no screen of the app is there: the phone may be locked. */
import { EventEmitter } from 'node:events';

import { aMoment } from './aMoment';
import { ANNA } from './apps';
import { SilentRoom } from './callers';
import { fakeWebRtc } from './fakeWebRtc';
import { startPhone } from './phone';
import { startRinger, type Ringer } from './ringer';
import type * as Notifications from '../src/platform/push/notifications.web';

let ringer: Ringer;
let rtc: ReturnType<typeof fakeWebRtc>;
/**
 * What the faked phone is like, read by the mocks at the moment they are called, so a test may
 * change it while the app runs. open holds the devices that are capturing, tries counts the
 * attempts to load the room client. Between tests hides, hasLine and tries are set back; open and
 * isDark depend on the app ending its call.
 */
const phone = { open: new Set<string>(), isDark: false, hides: '', hasLine: true, tries: 0 };

const makeTrack = (stop: () => void) =>
  Object.assign(new EventEmitter(), {
    isMuted: false,
    mediaStreamTrack: {},
    stop,
    unmute: vi.fn(async () => {}),
  });
/**
 * The track handed out last, so that a test can mute it from outside as the phone would.
 */
let lastTrack: ReturnType<typeof makeTrack>;

/** With a microphone and a camera. */
class Room extends SilentRoom {
  /**
   * One track for each request, named by whether video was asked for. Its stop takes the name out
   * of phone.open, so a track that is never stopped stays visible there.
   */
  override localParticipant = {
    createTracks: async ({ video }: { video?: object }) => {
      const name = video ? 'camera' : 'microphone';
      phone.open.add(name);
      const stop = () => phone.open.delete(name);
      lastTrack = makeTrack(stop);
      return [lastTrack];
    },
    publishTrack: async () => {},
    getTrackPublications: () => [],
  } as never;
}

beforeAll(async () => {
  ringer = await startRinger();
});
beforeEach(() => {
  rtc = fakeWebRtc();
  Object.assign(phone, { hides: '', hasLine: true, tries: 0 });
});
afterEach(async () => {
  vi.unstubAllGlobals();
  await ringer.hangUpAll();
});
afterAll(() => ringer.close());

type Kind = [chatType: 'user' | 'group', media: 'audio' | 'video'];

const startApp = async () => {
  // doMock works only for imports that come after it, so these mocks must stand before startPhone
  // loads the app. A factory that throws makes the import fail, which is how a missing line looks
  // to the app.
  vi.doMock('@/platform/calls/roomClient', async (original) => {
    phone.tries += 1;
    if (!phone.hasLine) throw new Error('no line');
    return { ...(await original<object>()), Room };
  });
  vi.doMock('@/platform/calls/proximity', () => ({
    setScreenOffByProximity: (isOn: boolean) => (phone.isDark = isOn),
  }));
  vi.doMock('@/platform/push/notifications', async (original) => {
    const own = await original<typeof Notifications>();
    const importance = () => (phone.hides === 'rings' ? own.IMPORTANCE_NONE : own.IMPORTANCE_HIGH);
    return {
      ...own,
      readPermission: async () => ({ granted: phone.hides !== 'everything', appImportance: null }),
      listChannels: async () => [{ id: 'incoming_calls', importance: importance(), sound: 1 }],
    };
  });
  // A stored token makes the app start with Anna already signed in.
  const storage = new Map([['secure:auth_jwt', ringer.server.tokenFor(ANNA)]]);
  const app = await startPhone(ringer.server, storage, async () => ({
    ...(await import('@/calls/callMedia')),
    ...(await import('@/calls/control/acceptCall')),
    ...(await import('@/calls/control/reset')),
    ...(await import('@/calls/p2p/session')),
    ...(await import('@/lib/keepTrying')),
  }));
  const { api, dispatch, store } = app;
  // Tries that fail are repeated almost at once, so the tests need not sit through real pauses.
  api.pauses.firstMs = 1;
  const current = () => app.state().calls.current;

  return {
    ...app,
    current,
    // The call is placed on the server, but the app learns of it through the push data given to
    // receive. The returned id is what unlock and acceptCall need.
    async ring([chatType, media]: Kind) {
      const { callId, ring } = await ringer.call({ chatType, media });
      await app.receive({ data: ring });
      await vi.waitFor(() => expect(current()).toMatchObject({ callId, phase: 'incoming' }));
      return callId;
    },
    /** As the call's screen does when it comes to the front. */
    unlock(callId: string) {
      dispatch(api.showCall(callId));
      api.ensureCallMedia(store, callId);
    },
    async end() {
      await dispatch(api.resetCallsOnLogout());
      app.close();
    },
  };
};

/**
 * The server's view: Anna's peers across the open rooms. Joining twice would show as two entries.
 */
const inRoom = () =>
  [...ringer.server.rooms.open.values()].flatMap(({ peers }) =>
    [...peers.values()].filter(({ userId }) => userId === ANNA),
  );
const isHeard = () =>
  vi.waitFor(() => {
    // An exact list: a camera opened too early fails here just as a missing microphone does.
    expect(inRoom()).toHaveLength(1);
    expect([...phone.open]).toEqual(['microphone']);
  });
const isAllOff = () =>
  vi.waitFor(() => {
    // Room, devices and direct connection are compared together, so a failure shows at once which
    // of them was left running.
    expect([inRoom(), [...phone.open], rtc.live()]).toEqual([[], [], []]);
    expect(phone.isDark).toBe(false);
  });

test.each<Kind>([
  ['group', 'audio'],
  ['group', 'video'],
  ['user', 'audio'],
  ['user', 'video'],
])(
  'a %s call with %s is heard at once, and the camera waits for the unlocked phone',
  async (...kind) => {
    const [chatType, media] = kind;
    const app = await startApp();
    const callId = await app.ring(kind);
    app.screen.answer();
    // A direct call first asks WebRTC for the microphone. The caller's bye then makes it go on in
    // a room, as a group call does from the start, so the checks below fit all four kinds.
    if (chatType === 'user') {
      await vi.waitFor(() => expect(rtc.asked()).toEqual(['microphone']));
      await ringer.caller.ask('callP2pSignal', { callId, payload: { v: 1, n: 1, kind: 'bye' } });
    }
    await isHeard();
    expect(phone.isDark).toBe(media === 'audio');
    // camOn tells what the user wants, not what is running: in a video call it is already true
    // while isHeard has just found the microphone alone.
    expect(app.current()!.ownMedia).toMatchObject({ micOn: true, camOn: media === 'video' });

    const [before] = inRoom();
    app.unlock(callId);
    const wanted = media === 'video' ? ['microphone', 'camera'] : ['microphone'];
    await vi.waitFor(() => expect([...phone.open]).toEqual(wanted));
    // Unlocking adds the camera to the running connection. Leaving a second peer in the room, or
    // one with other data, would fail here.
    expect(inRoom()).toEqual([before]);

    app.screen.end();
    await isAllOff();
    await app.end();
  },
);

test('a direct video call sends no picture before the phone is unlocked', async () => {
  const app = await startApp();
  const callId = await app.ring(['user', 'video']);
  app.screen.answer();
  await vi.waitFor(() => expect(rtc.asked()).toEqual(['microphone']));
  app.unlock(callId);
  // Checked without waiting: the camera has to be requested within unlock itself, and not a step
  // earlier.
  expect(rtc.asked()).toEqual(['microphone', 'user']);
  await app.end();
  await isAllOff();
});

test('a microphone that the locked phone has taken away is not asked for with each news', async () => {
  const app = await startApp();
  await app.ring(['group', 'audio']);
  app.screen.answer();
  await isHeard();
  lastTrack.isMuted = true;
  // Any action makes the store tell its listeners. The muted track must not be unmuted in answer
  // to that, so the test gives it a moment and then looks.
  app.dispatch({ type: 'news' });
  await aMoment();
  expect(lastTrack.unmute).not.toHaveBeenCalled();
  await app.end();
});

test('the way to the media server is looked for until it is there, or the call is over', async () => {
  const app = await startApp();
  phone.hasLine = false;
  await app.ring(['group', 'audio']);
  app.screen.answer();
  // More than one try proves that the app repeats a failed load by itself; only then does the line
  // come back.
  await vi.waitFor(() => expect(phone.tries).toBeGreaterThan(1));
  phone.hasLine = true;
  await isHeard();
  app.screen.end();
  await isAllOff();
  await ringer.hangUpAll();

  await app.ring(['group', 'audio']);
  app.screen.answer();
  // Here the test does not wait to be heard: the call ends as soon as it is active, while the way
  // into the room may still be under way. Nothing of it may turn up afterwards.
  await vi.waitFor(() => expect(app.current()?.phase).toBe('active'));
  await app.end();
  await isAllOff();
});

test.each(['everything', 'rings'])('a phone that hides %s rings in the app', async (hides) => {
  const app = await startApp();
  // Set after the start, so the app has to look at the permission and the channel when the call
  // comes, not remember an earlier answer.
  phone.hides = hides;
  const callId = await app.ring(['user', 'audio']);
  await vi.waitFor(() => expect(app.current()).toMatchObject({ callId, systemRing: false }));
  app.open();
  await vi.waitFor(() => expect(app.state().connection.status).toBe('connected'));
  await app.dispatch(app.api.acceptCall(callId));
  // Accepted inside the app, the call has no locked screen to wait for, so the camera is not held
  // back, and the phone's own call screen shows nothing.
  expect(app.current()).toMatchObject({ phase: 'active', cameraWaits: false });
  expect(app.screen.shown()).toBe(null);
  await app.end();
});
