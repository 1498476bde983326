// @vitest-environment jsdom
import { checkHandle, loadMyUsername, resolveHandle, searchHandles, setUsername } from './requests';
import { signedIn } from '../../../test/signedIn';

/**
 * The client is shared, so the username set in one test is still there in the next.
 */
let client: Awaited<ReturnType<typeof signedIn>>;
beforeAll(async () => {
  client = await signedIn(1);
});
afterAll(() => client.close());

const ownHandle = () => client.state().auth.handle;

test('a free handle can be taken, and then leads to its owner', async () => {
  const { dispatch } = client;
  expect(await dispatch(checkHandle('anna_new'))).toEqual({ available: true });
  expect(await dispatch(setUsername('anna_new'))).toMatchObject({ ok: true });
  expect(ownHandle()).toBe('anna_new');
  expect(await dispatch(searchHandles('anna_n'))).toEqual([
    { kind: 'user', id: 1, handle: 'anna_new' },
  ]);
  expect(await dispatch(resolveHandle('anna_new'))).toEqual({ kind: 'user', id: 1 });
  expect(await dispatch(resolveHandle('nobody_here'))).toBeNull();

  // Somebody else's handle is refused by the check and by the change alike, and the own one stays
  // 'anna_new'.
  expect(await dispatch(checkHandle('gleb_yasen'))).toEqual({ available: false, reason: 'TAKEN' });
  expect(await dispatch(setUsername('gleb_yasen'))).toMatchObject({ ok: false, code: 'TAKEN' });
  expect(ownHandle()).toBe('anna_new');
});

test('a refusal changes nothing; a refused check is a reason, a lost one is none', async () => {
  const { dispatch, loseAnswer, server } = client;
  const before = ownHandle();
  // This answer has a handle but no `status`, so it isn't confirmed and 'no_status' must not reach
  // the store.
  server.faults.answerNext('getMyUsername', { handle: 'no_status' });
  await dispatch(loadMyUsername());
  server.faults.refuseNext('checkHandle', ['RATE_LIMITED']);
  expect(await dispatch(checkHandle('annaa'))).toEqual({
    available: false,
    reason: 'RATE_LIMITED',
  });
  // A refusal without any error still gives the caller a code, UNKNOWN.
  server.faults.refuseNext('setUsername', []);
  expect(await dispatch(setUsername('annaa'))).toMatchObject({ code: 'UNKNOWN' });
  // The answer is a success but lacks the id, so it can't be read as a target and counts as none.
  server.faults.answerNext('resolveHandle', { status: true, kind: 'user' });
  expect(await dispatch(resolveHandle('annaa'))).toBeNull();

  loseAnswer('setUsername');
  expect(await dispatch(setUsername('anna_lost'))).toMatchObject({ code: 'NETWORK' });
  // Unlike the refused check above, a lost one says nothing about the handle, hence null instead
  // of a reason.
  loseAnswer('checkHandle');
  expect(await dispatch(checkHandle('annaa'))).toBeNull();
  expect(ownHandle()).toBe(before);
});

test('a late answer brings no earlier username back', async () => {
  const { dispatch, server } = client;
  // The load starts first, but its answer is held until the change is through. What it then brings
  // is older than 'anna_later' and must not overwrite it.
  server.faults.holdAnswers('getMyUsername');
  const loading = dispatch(loadMyUsername());
  await dispatch(setUsername('anna_later'));
  server.faults.releaseAnswers('getMyUsername');
  await loading;
  expect(ownHandle()).toBe('anna_later');
});
