// @vitest-environment jsdom
import { connectionActions } from '@/store/connectionSlice';

import { deleteAccount } from './requests';
import { signedIn } from '../../../test/signedIn';

/**
 * Shared by all tests here, so their order matters: the last one really gets `deleted` and has to
 * stay last.
 */
let client: Awaited<ReturnType<typeof signedIn>>;
beforeAll(async () => {
  client = await signedIn(2);
});
afterAll(() => client.close());

// `UNAUTHORIZED` counts wherever it stands among the errors, and `deleted: true` without `status:
// true` is still a failure.
test.each([
  ['unauthorized', { status: false, errors: ['BUSY', 'UNAUTHORIZED'] }],
  ['failed', { status: false, errors: ['BUSY'] }],
  ['failed', { deleted: true }],
  ['pending', { status: true, inProgress: true }],
  ['already-deleted', { status: true }],
])('%s', async (outcome, reply) => {
  const { dispatch, server } = client;
  dispatch(connectionActions.setStatus('connected'));
  server.faults.answerNext('deleteAccount', reply);
  expect(await dispatch(deleteAccount())).toBe(outcome);
});

test('without a connection nothing is sent; a lost answer says nothing about the account', async () => {
  const { dispatch, sent, loseAnswer, server } = client;
  const before = sent('deleteAccount').length;
  dispatch(connectionActions.setStatus('disconnected'));
  expect(await dispatch(deleteAccount())).toBe('offline');
  expect(sent('deleteAccount')).toHaveLength(before);

  dispatch(connectionActions.setStatus('connected'));
  // This prepared reply is spent on the request whose answer gets lost, so the account is still
  // there for the final call to delete.
  server.faults.answerNext('deleteAccount', { status: true, inProgress: true });
  loseAnswer('deleteAccount');
  expect(await dispatch(deleteAccount())).toBe('no-answer');
  expect(await dispatch(deleteAccount())).toBe('deleted');
});
