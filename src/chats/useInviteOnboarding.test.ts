// @vitest-environment jsdom
import { act } from 'react';

import { cacheStorage } from '@/lib/storage';
import { authActions } from '@/session/slice';
import { connectionActions } from '@/store/connectionSlice';

import { useInviteOnboarding } from './useInviteOnboarding';
import { aMoment } from '../../test/aMoment';
import { renderHook } from '../../test/renderHook';
import { signedIn } from '../../test/signedIn';

/**
 * Filled by `start` in each test and closed in `afterEach`, so a test has to call `start` before
 * it touches `app`.
 */
let app: Awaited<ReturnType<typeof signedIn>>;
let unmount = async () => {};

const start = async (invitations: 'registration' | 'off', ...statuses: [number, string][]) => {
  app = await signedIn(1, { invitations });
  // Person 1 is the one who signs in here; without an inviter on the server the hook would show
  // the card but find no name.
  app.server.world.people.get(1)!.invitedBy = 4;
  // The statuses go in before the hook is mounted, since it reads them as soon as it is connected.
  for (const [userId, status] of statuses) {
    await cacheStorage.set(`invite:onboarding:${userId}`, status);
  }
  const hook = await renderHook(app.store, useInviteOnboarding);
  unmount = hook.unmount;
  // Connecting comes last: until then the hook's effect returns at once and asks for nothing.
  await act(async () => void app.dispatch(connectionActions.setStatus('connected')));
  return hook.result;
};
const settle = () => act(() => aMoment());
const until = async (isDone: () => unknown) => {
  while (!isDone()) await settle();
};
const storedFor = (userId: number) => cacheStorage.get(`invite:onboarding:${userId}`);

afterEach(async () => {
  await unmount();
  await app.close();
  localStorage.clear();
});

test('a new user sees it once, with the name of who invited them', async () => {
  const card = await start('registration', [1, 'pending']);
  await until(() => card.current.inviterName);
  expect(card.current).toMatchObject({ visible: true, inviterName: 'Николай Вересков' });
  await act(async () => card.current.finish('done'));
  expect([card.current.visible, await storedFor(1)]).toEqual([false, 'done']);
});

// The last column counts the requests for the config. A status other than pending ends the load
// before it asks, hence 0; "off" with "pending" has to ask once to learn that invitations are off.
test.each([
  ['off', 'pending', 1],
  ['registration', 'dismissed', 0],
  ['registration', 'done', 0],
  ['registration', 'x', 0],
] as const)('with invitations "%s" and "%s" it stays away', async (invitations, status, asked) => {
  const card = await start(invitations, [1, status]);
  await settle();
  expect(card.current.visible).toBe(false);
  expect(app.sent('getInviteConfig')).toHaveLength(asked);
});

test('what loads for one user never shows to the next', async () => {
  const card = await start('registration', [1, 'pending'], [2, 'dismissed']);
  const signIn = (userId: number) =>
    act(async () => void app.dispatch(authActions.tokenReceived({ jwt: '', userId })));
  // Holding the answer keeps the first user's load unfinished while the second signs in.
  app.server.faults.holdAnswers('getInviteConfig');
  await until(() => app.sent('getInviteConfig').length);
  await signIn(2);
  app.server.faults.releaseAnswers('getInviteConfig');
  await settle();
  expect(card.current.visible).toBe(false);

  // Here the card is already up for user 1, so hiding it depends on comparing user ids, not on
  // dropping a late answer.
  await signIn(1);
  await until(() => card.current.visible);
  await signIn(2);
  expect(card.current.visible).toBe(false);
});
