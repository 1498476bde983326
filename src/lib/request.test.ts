// @vitest-environment jsdom
import { change } from '@/store/change';

import { config } from './config';
import { isEqual } from './isEqual';
import { Messenger } from './messenger';
import { request, signInRequest } from './request';
import { Unheard } from './requestsUnderWay';
import { startServer, type LocalServer } from '../../server/start';

/**
 * Goes by `signInRequest` and so over the `auth` event, as the connection opened before each test
 * is anonymous.
 */
const ask = (options = {}) =>
  signInRequest('getPhoneLimits', { data: { phone: '+70000000001' } }, options);

let server: LocalServer;
beforeAll(async () => {
  server = await startServer({ quiet: true });
  // `Messenger.url()` reads `config` whenever it opens a socket, so changing the shared object
  // before the first connection is enough.
  Object.assign(config, { socketUrl: server.url });
});
// The promise is returned so that a test starts with an open connection; without a socket `emit`
// throws at once.
beforeEach(() => Messenger.connectAnonymous());
afterEach(() => {
  Messenger.disconnect();
  server.faults.clear();
});
afterAll(() => server.close());

// Rows name just the fields that matter, since `toMatchObject` ignores the rest. In the last row
// there is neither a `status` nor an `error`, so `judge` sees no refusal, although `codesOf` still
// collects the code from `errors`.
test.each([
  [{ smsAllowed: true }, { ok: true, fields: { smsAllowed: true } }],
  [[1, 2], { ok: true, raw: [1, 2], fields: {} }],
  [{ status: false }, { ok: false, refused: true, code: 'UNKNOWN', errors: [], retryable: false }],
  [
    { status: false, errors: ['BUSY', 'LATE'], retryable: true },
    { ok: false, refused: true, code: 'BUSY', errors: ['BUSY', 'LATE'], retryable: true },
  ],
  [
    { status: false, errors: [{ key: 'GATE' }] },
    { ok: false, code: 'GATE' },
  ],
  [
    { status: false, error: 'BAD_LOGO' },
    { ok: false, code: 'BAD_LOGO' },
  ],
  [{ error: 'FORBIDDEN' }, { ok: false, refused: true, code: 'FORBIDDEN' }],
  [{ errors: ['BLOCKED_BY_OPPONENT'] }, { ok: true, errors: ['BLOCKED_BY_OPPONENT'] }],
])('the reply %j reads as %j', async (reply, outcome) => {
  server.faults.answerNext('getPhoneLimits', reply);
  expect(await ask()).toMatchObject({ raw: reply, ...outcome });
});

test('where a status is needed, a reply without one is a refusal', async () => {
  server.faults.answerNext('getPhoneLimits', { status: true });
  expect(await ask({ needsStatus: true })).toMatchObject({ ok: true });
  // The same kind of reply as in the last row above, which passed there: `needsStatus` alone turns
  // the missing `status` into a refusal.
  server.faults.answerNext('getPhoneLimits', { errors: ['FORBIDDEN'] });
  expect(await ask({ needsStatus: true })).toMatchObject({ ok: false, code: 'FORBIDDEN' });
});

test('no answer in time and no connection are told from a refusal', async () => {
  // Both ways end in the `catch` of `request`, which builds this outcome. `unheard` is left out:
  // it is false for the plain error that `emit` throws without a socket.
  const silence = { ok: false, refused: false, code: 'NETWORK', retryable: true };
  server.faults.dropAnswers('getPhoneLimits');
  expect(await ask({ timeoutMs: 50 })).toMatchObject(silence);
  Messenger.disconnect();
  expect(await ask()).toMatchObject(silence);
});

test('no answer outlives its connection, so none reaches the next user', async () => {
  server.faults.holdAnswers('getPhoneLimits');
  const asked = ask();
  // Not awaited before this: `logout` has to abandon the request while its answer is outstanding.
  // The answers are released once a new connection is open, and the outcome must still be the
  // silence.
  Messenger.logout();
  await Messenger.connectAnonymous();
  server.faults.releaseAnswers('getPhoneLimits');
  expect(await asked).toMatchObject({ ok: false, code: 'NETWORK' });
});

describe('a change whose answer gets lost', () => {
  const sent = (type: string) => server.received.filter((request) => request.type === type).length;
  const ANNA = 1;

  beforeEach(async () => {
    await Messenger.authenticated(server.tokenFor(ANNA));
    // `sent` counts over the whole list, so requests from earlier tests would spoil the numbers.
    server.received.length = 0;
  });

  test('is sent again', async () => {
    // One lost answer: the first sending runs into its 100 ms, the second is answered, which makes
    // two arrivals and one success.
    server.faults.dropAnswers('blockUser', 1);
    const blocked = request('blockUser', { userId: 2 }, { timeoutMs: 100 });
    expect(await blocked).toMatchObject({ ok: true });
    expect(sent('blockUser')).toBe(2);
  });

  test('with its connection, is sent again over the next one', async () => {
    server.faults.holdAnswers('blockUser');
    const blocked = request('blockUser', { userId: 2 });
    // The cut has to fall between the request's arrival and its answer, so the arrival is awaited
    // first.
    await vi.waitFor(() => expect(sent('blockUser')).toBe(1));
    server.faults.cut();
    await vi.waitFor(() => expect(sent('blockUser')).toBe(2));
    server.faults.releaseAnswers('blockUser');
    expect(await blocked).toMatchObject({ ok: true });
  });

  test('has ended what is gone by the second time', async () => {
    const { fields } = await request('createBot', { name: 'Бот', handle: 'lost_bot' });
    const { id: botId } = fields.bot as { id: number };
    // The counterpart: a refusal at the first sending stays a refusal, because `isRepeated` is
    // false. Below, the first deletion takes effect unheard, and the refusal of the second counts
    // as success.
    expect(await request('deleteBot', { botId: 999 })).toMatchObject({ ok: false, refused: true });
    server.faults.dropAnswers('deleteBot', 1);
    const deleted = request('deleteBot', { botId }, { timeoutMs: 100 });
    expect(await deleted).toMatchObject({ ok: true, refused: false });
  });

  // The code decides, by `MAY_NOT`: DAILY_LIMIT contains LIMIT and so proves nothing about the
  // first sending, while NO_SUCH_BOT matches nothing there and is taken to mean that the bot is
  // gone.
  test.each([
    ['FORBIDDEN', false],
    ['UNAUTHORIZED', false],
    ['INTERNAL', false],
    ['DAILY_LIMIT', false],
    ['NO_SUCH_BOT', true],
  ])('counts as made when the second is refused with %s: %s', async (code, isDone) => {
    // Replaces a single call, so the first sending fails without reaching the server and the
    // repeat goes through the real `emit` to meet the refusal.
    vi.spyOn(Messenger, 'emit').mockImplementationOnce(async () => {
      throw new Unheard('operation has timed out');
    });
    server.faults.refuseNext('deleteBot', [code]);
    expect(await request('deleteBot', { botId: 5 })).toMatchObject({ ok: isDone, code });
  });

  test('is not sent again once the user has changed their mind', async () => {
    server.faults.dropAnswers('blockUser');
    const blocked = request('blockUser', { userId: 2 }, { timeoutMs: 100 });
    // `request` calls `noteChange` before its first `await`, so the newer change is known well
    // before the older one's 100 ms are over.
    const unblocked = request('unBlockUser', { userId: 2 });
    expect(await unblocked).toMatchObject({ ok: true });
    expect(await blocked).toMatchObject({ ok: false, refused: false, unheard: true });
    expect(sent('blockUser')).toBe(1);
  });

  test('never overtakes a newer one, however often the line breaks', async () => {
    const { io } = Messenger.socket!;
    // Short pauses let two reconnections fit into the time that `vi.waitFor` allows. They are set
    // on this socket's own manager, which `forceNew` keeps apart from those of later tests.
    io.reconnectionDelay(10).reconnectionDelayMax(20);
    server.faults.holdAnswers('blockUser');
    const blocked = request('blockUser', { userId: 2 });
    for (const times of [1, 2]) {
      await vi.waitFor(() => expect(sent('blockUser')).toBe(times));
      server.faults.cut();
    }
    // A cut leaves `Messenger.socket` in place, so `emit` accepts this while the line is down. The
    // older change has arrived twice by now and must not arrive a third time.
    expect(await request('unBlockUser', { userId: 2 })).toMatchObject({ ok: true });
    expect(await blocked).toMatchObject({ ok: false, unheard: true });
    expect(sent('blockUser')).toBe(2);
  });

  const ADDRESS = { channelId: 5, avatar: '/a.png' };

  // The last number tells how often the older change goes out: 2 when it is repeated, 1 when the
  // newer one has made it obsolete. A new title leaves the avatar open, so that one is repeated;
  // another `postId` replaces the channel's pin, so the first is dropped.
  test.each([
    ['of another field', 'editChannel', ADDRESS, 'editChannel', { channelId: 5, title: 'Сад' }, 2],
    [
      'of the same field',
      'editChannel',
      ADDRESS,
      'editChannel',
      { ...ADDRESS, avatar: '/b.png' },
      1,
    ],
    [
      'that undoes it',
      'changeRoomAvatar',
      { roomId: 5, avatar: '/a.png' },
      'deleteRoomAvatar',
      { roomId: 5 },
      1,
    ],
    [
      'of the only pin',
      'setChannelSticky',
      { channelId: 5, postId: 7 },
      'setChannelSticky',
      { channelId: 5, postId: 8 },
      1,
    ],
  ] as const)(
    'beside a newer change %s: %s %j goes out as it should',
    async (_, type, fields, newerType, newer, times) => {
      // `mockClear` empties the recorded calls, as the count below must not include those of an
      // earlier row.
      const emit = vi
        .spyOn(Messenger, 'emit')
        .mockClear()
        .mockImplementationOnce(async () => {
          // Runs inside the older change's first sending, so the newer one is finished before a
          // repeat is considered. The one-time implementation is used up by then, and this call
          // reaches the real `emit`.
          await request(newerType, newer as never);
          throw new Unheard('operation has timed out');
        });
      await request(type, fields as never);
      // Compares whole payloads, since both changes may share a type: by type alone, the first row
      // would count 3 instead of 2.
      const sent = emit.mock.calls.filter(([, payload]) => isEqual(payload, { type, ...fields }));
      expect(sent).toHaveLength(times);
    },
  );

  test('is sent again beside other changes to the same thing', async () => {
    const chat = { chatId: 2, chatType: 'user' } as const;
    server.faults.holdAnswers('updateChatMemberSettings');
    // Same chat, different settings: neither replaces the other, so after the cut both go out
    // again and 2 arrivals become 4.
    const changes = [{ pinned: true }, { disableNotifications: true }].map((settings) =>
      request('updateChatMemberSettings', { ...chat, settings }),
    );
    await vi.waitFor(() => expect(sent('updateChatMemberSettings')).toBe(2));
    server.faults.cut();
    await vi.waitFor(() => expect(sent('updateChatMemberSettings')).toBe(4));
    server.faults.releaseAnswers('updateChatMemberSettings');
    for (const outcome of await Promise.all(changes)) expect(outcome).toMatchObject({ ok: true });
  });

  test('is not sent again by the next user', async () => {
    server.faults.holdAnswers('blockUser');
    const blocked = request('blockUser', { userId: 2 });
    await vi.waitFor(() => expect(sent('blockUser')).toBe(1));
    // `logout` abandons the request before the next user's connection opens, so nothing is left to
    // repeat under the other token.
    Messenger.logout();
    await Messenger.authenticated(server.tokenFor(3));
    expect(await blocked).toMatchObject({ ok: false, refused: false });
    expect(sent('blockUser')).toBe(1);
  });

  test('doesn’t happen twice where that would do harm', async () => {
    server.faults.dropAnswers('createRoom');
    const room = { name: 'Дача', users: [], avatar: '' };
    const made = await request('createRoom', room, { timeoutMs: 100 });
    // A repeat could create a second room, so the caller gets `unheard` instead and has to find
    // out what happened.
    expect(made).toMatchObject({ ok: false, unheard: true });
    expect(sent('createRoom')).toBe(1);
  });
});

/** Never runs: the compiler complains if one of these is let through. */
void (() => {
  // @ts-expect-error There is no such request.
  void request('getChta');
  // @ts-expect-error It belongs to signing in.
  void request('getPhoneLimits', { data: { phone: '' } });
  // @ts-expect-error A field is missing.
  void request('getUser');
  // @ts-expect-error It has no fields.
  void request('getUnread', { chatId: 5 });
  // @ts-expect-error The field is misspelt, also deep inside.
  void request('getChat', { data: { chatId: 5, chatTyp: 'user' } });
  // @ts-expect-error The same through `change`.
  change('renameRoom', { roomId: 5, nmae: 'Дача' });
});
