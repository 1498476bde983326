// @vitest-environment jsdom
/** Whatever fails, hangs or ends during a logout, the next user finds nothing of the last one, and stays. */
import { connect, createServer, type AddressInfo, type Socket } from 'node:net';
import { setTimeout as sleep } from 'node:timers/promises';
import { inspect } from 'node:util';

// Its own times stay real: it takes them when it loads.
import 'socket.io-client';

import { ANNA, dice, ILYA, startWorld, VERA } from './apps';
import { startClient, type StorageAccess } from './client';
import type { LocalServer } from '../server/start';
import type { AppThunk } from '../src/store/types';

const VERAS = `user:${VERA}` as const;
/** For a longer search: `SEED=7 STEPS=500 npx vitest run test/logouts.test.ts`. */
const { steps: STEPS, random, oneOf } = dice({ seed: 5, steps: 12 });
/** So much faster pass the app's limits and pauses; an answer on a busy machine must still keep within them. */
const HASTE = 20;
const PATIENCE_MS = 15_000;

/** What only this user may see, in messages and drafts. */
const secretOf = (userId: number) => `Тайна-${userId}`;

/** The way to the server, which can be closed. */
const openLine = async (server: LocalServer) => {
  const sockets = new Set<Socket>();
  let isOpen = true;
  const gate = createServer((near) => {
    // While the line is closed, a new connection is accepted and dropped at once, so the app sees
    // a broken connection rather than a long silence.
    if (!isOpen) return near.destroy();
    const far = connect(server.port, '127.0.0.1');
    // Either end closing takes the other with it, so no half of a pair lingers. The empty error
    // handler is needed because an unhandled error event would throw and end the test run.
    for (const socket of [near, far]) {
      sockets.add(socket);
      socket.on('error', () => {});
      socket.on('close', () => {
        sockets.delete(socket);
        near.destroy();
        far.destroy();
      });
    }
    near.pipe(far).pipe(near);
  });
  // Port 0 lets the system pick a free one, which url then reads back.
  await new Promise<void>((resolve) => gate.listen(0, '127.0.0.1', resolve));
  return {
    url: `http://127.0.0.1:${(gate.address() as AddressInfo).port}`,
    isOpen: () => isOpen,
    set(open: boolean) {
      isOpen = open;
      // Connections that are already open are cut as well; refusing new ones alone would leave a
      // signed-in app online.
      if (!open) for (const socket of sockets) socket.destroy();
    },
    close() {
      // The sockets go first, as a server that is closing waits for its open connections.
      this.set(false);
      gate.close();
    },
  };
};

type Line = Awaited<ReturnType<typeof openLine>>;
type Trouble = 'fails' | 'hangs' | null;

/**
 * Awaiting this stops a function for good. It stands for a storage that hangs and for an app that
 * has been ended.
 */
const never = new Promise<never>(() => {});

/** What outlives the app: the storages, and the name that the push service knows. */
class Phone {
  readonly storage = new Map<string, string>();
  readonly trouble: { plain: Trouble; secure: Trouble } = { plain: null, secure: null };
  pushToken = 'phone-0';
  private run = 0;

  constructor(
    private readonly server: LocalServer,
    readonly line: Line,
  ) {}

  /** Ends the app, wherever it is, and starts it anew. */
  async start() {
    const run = ++this.run;
    // Compares the run this app was started with to the latest one. After a second start run is 1
    // and this.run is 2, so whatever the first app still asks of the storage or the push service
    // never returns, as if its process were gone.
    const whileRunning = async () => (run === this.run ? undefined : never);
    const access: StorageAccess = async (store) => {
      await sleep(random() * 2);
      // Checked after the random delay, so an app that ends during the delay does not reach the
      // storage either.
      await whileRunning();
      // The trouble is read anew for each access. Clearing it helps later accesses, but one that
      // already hangs stays so.
      if (this.trouble[store] === 'hangs') await never;
      if (this.trouble[store] === 'fails') throw new Error('The storage fails');
    };
    vi.doMock('@/platform/push/pushMessaging', () => ({
      requestPushPermission: async () => true,
      getFcmToken: () => whileRunning().then(() => this.pushToken),
      deleteFcmToken: async () => {
        await whileRunning();
        if (!this.line.isOpen()) throw new Error('offline');
        // A new name makes the old one worthless: an entry the server still keeps for it no longer
        // counts in receivers.
        this.pushToken = `phone-${random()}`;
      },
    }));
    const load = async () => ({
      ...(await import('@/chats/timeline')),
      ...(await import('@/messages/drafts/requests')),
      ...(await import('@/messages/outbox/sendMessage')),
      ...(await import('@/messages/requests')),
      ...(await import('@/session/connect')),
      ...(await import('@/session/logout')),
    });
    // The app goes through the line that can be closed, while the test keeps talking to the server
    // directly.
    const server = { ...this.server, url: this.line.url };
    return startClient(server, load, this.storage, access);
  }

  /** Whether the next start will know of the logout. */
  hasNoted(jwt: string) {
    // Two ways to pass: the token is gone from the secure storage, or its last eight characters
    // stand in the list of left ones.
    const left = this.storage.get('left_tokens') ?? '';
    return this.storage.get('secure:auth_jwt') !== jwt || left.includes(jwt.slice(-8));
  }

  /** Who gets pushes here. */
  receivers() {
    const devices = [...this.server.world.pushDevices.values()];
    return devices
      .filter(({ deviceToken }) => deviceToken === this.pushToken)
      .map(({ receiver }) => receiver);
  }
}

type App = Awaited<ReturnType<Phone['start']>>;

/**
 * Without these limits lifted, inspect would shorten deep or long values, and a secret hidden in
 * them would be missed.
 */
const everythingIn = (value: unknown) =>
  inspect(value, { depth: null, maxArrayLength: null, maxStringLength: null });

/** An answer that comes when it likes. */
const lateAnswer =
  ({ api }: App, userId: number): AppThunk<Promise<void>> =>
  async (dispatch) => {
    // Up to 200 ms, longer than the pauses around a logout, so this draft often arrives when its
    // user has already gone.
    await sleep(random() * 200);
    dispatch(api.draftEdited(VERAS, secretOf(userId)));
  };

const use = async (app: App, userId: number) => {
  const { api, dispatch } = app;
  const steps = [
    () => dispatch(api.draftEdited(VERAS, `${secretOf(userId)} ${random()}`)),
    () => dispatch(api.sendMessage(VERA, 'user', secretOf(userId))),
    () => dispatch(api.loadHistory(VERA, 'user')),
    () => dispatch(api.loadTimeline()),
    () => dispatch(lateAnswer(app, userId)),
    () => sleep(random() * 40),
  ];
  // None waits for the one before, and the last ones are still under way at the logout.
  for (let i = 0; i < 4; i++) void oneOf(steps)();
  await sleep(random() * 60);
};

const hastily = () => {
  const { setTimeout: real } = globalThis;
  // A pause of 10 seconds passes in 500 ms. The real function is taken before the spy replaces it,
  // or the two would call each other without end. The sleep of this test comes from
  // node:timers/promises and keeps its own pace.
  const hasty = (run: () => void, ms = 0, ...args: []) => real(run, ms / HASTE, ...args);
  vi.spyOn(globalThis, 'setTimeout').mockImplementation(hasty as never);
};

test(
  'nothing of a user is left after a logout, and the next one stays signed in',
  async () => {
    const server = await startWorld();
    // Each user's history holds a text that the other must never find.
    for (const userId of [ANNA, ILYA])
      server.say(VERA, { chatId: userId, chatType: 'user' }, secretOf(userId));
    const line = await openLine(server);
    hastily();
    const phone = new Phone(server, line);
    let app = await phone.start();
    await app.open();

    const settle = () => {
      phone.trouble.plain = phone.trouble.secure = null;
      line.set(true);
      server.faults.clear();
    };

    for (let step = 0; step < STEPS; step++) {
      // Anna has the even steps and Ilya the odd ones, so each sign-in follows the other user's
      // logout.
      const [userId, other] = step % 2 ? [ILYA, ANNA] : [ANNA, ILYA];
      const trace = `step ${step}: `;
      // Two tokens of one second would be the same.
      vi.spyOn(Date, 'now').mockReturnValueOnce(Date.now() + 1000 * step);
      const jwt = server.tokenFor(userId);
      void app.dispatch(app.api.applyToken(jwt));
      await sleep(random() * 30);
      // Troubles left from the previous round last until here, so the sign-in may begin with a
      // failing storage or a closed line, and must still succeed once they are over.
      settle();

      await vi.waitFor(() => {
        const { auth, chats } = app.state();
        expect(auth, trace).toMatchObject({ phase: 'authenticated', userId });
        expect(chats.loaded).toBe(true);
        expect(everythingIn(app.state()), trace).not.toContain(secretOf(other));
        expect(everythingIn(phone.storage), trace).not.toContain(secretOf(other));
        expect(phone.storage.get('secure:auth_jwt'), trace).toBe(jwt);
        // Exactly one receiver: the last user's entry must be gone, not merely joined by the new
        // one.
        expect(phone.receivers(), trace).toEqual([userId]);
      }, PATIENCE_MS);

      if (random() < 0.3) {
        app.close();
        app = await phone.start();
        await app.open();
        expect(app.state().auth, trace).toMatchObject({ userId });
      }

      await use(app, userId);
      if (random() < 0.6)
        phone.trouble[oneOf(['plain', 'secure'] as const)] = oneOf(['fails', 'hangs']);
      if (random() < 0.4) line.set(false);
      if (random() < 0.4)
        server.faults.holdAnswers(oneOf(['removePushReceiver', 'getUnread', 'getChatHistory']));
      // Not awaited yet: the user goes on acting, and the connection may be cut, while the logout
      // is under way.
      const leaving = app.dispatch(app.api.logout());
      void use(app, userId);
      if (random() < 0.3) server.faults.cut();
      await sleep(random() * 60);

      if (random() < 0.5) {
        // The app is ended only once the storage tells of the logout. Before that, the next start
        // could not know that the user wanted to leave.
        await vi.waitFor(() => expect(phone.hasNoted(jwt), trace).toBe(true), PATIENCE_MS);
        app.close();
        app = await phone.start();
        if (random() < 0.5) settle();
        void app.open();
        await sleep(random() * 60);
      } else {
        await leaving;
      }
      // Must hold even while storage, line or server are still in trouble.
      expect(app.state().auth.userId, trace).toBeNull();
      // Half of the rounds leave the troubles and leftovers to the next sign-in; the others check
      // that the cleaning up finishes without one.
      if (random() < 0.5) continue;
      settle();
      await vi.waitFor(() => {
        expect(phone.receivers(), trace).not.toContain(userId);
        expect(everythingIn(phone.storage), trace).not.toContain(secretOf(userId));
      }, PATIENCE_MS);
    }
    settle();
    app.close();
    line.close();
    await server.close();
    expect(server.complaints).toEqual([]);
  },
  30_000 + 3000 * STEPS,
);
