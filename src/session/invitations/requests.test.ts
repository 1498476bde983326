// @vitest-environment jsdom
import { Messenger } from '@/lib/messenger';

import {
  generateInviteKeys,
  getInviteKeys,
  recordInviteLinkOpened,
  redeemInviteKey,
  type InviteKey,
} from './requests';
import { signedIn } from '../../../test/signedIn';

let app: Awaited<ReturnType<typeof signedIn>>;

beforeAll(async () => {
  app = await signedIn(1);
});
afterAll(() => app.close());

test('keys are listed, without what is none', async () => {
  const key = { code: 'AAAA2222', used: false };
  expect((await getInviteKeys())?.keys).toContainEqual(key);

  const { faults } = app.server;
  // Only the last entry has a text code. Its `used: 1` isn't `true` and reads as false, and 'me'
  // is no number, so `usedBy` becomes undefined, which `toEqual` overlooks.
  const keys = [null, { code: 5 }, { code: 'AAAA2222', used: 1, usedBy: 'me' }];
  faults.answerNext('getInviteKeys', { status: true, keys, isAdmin: 1, invitedBy: '5' });
  expect(await getInviteKeys()).toEqual({
    keys: [key],
    isAdmin: false,
  });
  // A list of keys without `status: true` is no answer at all.
  faults.answerNext('getInviteKeys', { keys });
  expect(await getInviteKeys()).toBeNull();
});

/**
 * Matches any five codes, since the server chooses them.
 */
const MADE = { ok: true, codes: { length: 5 } };
const generate = (known: InviteKey[] = []) => app.dispatch(generateInviteKeys(5, known));

test('only who may make keys gets new ones, and once although the answer got lost', async () => {
  const person = app.server.world.people.get(1)!;
  person.isAdmin = false;
  expect(await generate()).toMatchObject({ ok: false, code: 'FORBIDDEN' });
  person.isAdmin = true;
  expect(await generate()).toMatchObject(MADE);

  // These are the keys the user has seen. When the answer gets lost, codes outside this list show
  // that the attempt did succeed, so the total grows by 5 and not by 10.
  const { keys } = (await getInviteKeys())!;
  app.loseAnswer('generateInviteKeys');
  expect(await generate(keys)).toMatchObject(MADE);
  expect((await getInviteKeys())!.keys).toHaveLength(keys.length + 5);
});

test('an answer that approves nothing is a refusal', async () => {
  // Success needs `approved: true` as well; with no error text in the answer, the code falls back
  // to 'INTERNAL'.
  app.server.faults.answerNext('redeemInviteKey', { status: true });
  expect(await redeemInviteKey('token', 'AAAA2222')).toEqual({ ok: false, error: 'INTERNAL' });
});

test('an opened link is told once, even when there is no connection yet', async () => {
  const codes = () => app.sent('inviteLinkOpened').map(({ code }) => code);
  // Without a connection the notice has to wait for the 'connect' event.
  Messenger.logout();
  recordInviteLinkOpened('AAAA2222');
  await Messenger.connectAnonymous();
  await vi.waitFor(() => expect(codes()).toEqual(['AAAA2222']));
  // The waiting listener removes itself before it sends, so another connect must not repeat the
  // first code.
  await Messenger.connectAnonymous();
  recordInviteLinkOpened('BBBB3333');
  await vi.waitFor(() => expect(codes()).toEqual(['AAAA2222', 'BBBB3333']));
});
