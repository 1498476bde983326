// @vitest-environment jsdom
import { authActions } from '@/session/slice';

import { deleteProfilePhoto, getProfileForEdit, getProfilePhotos, setProfile } from './requests';
import { signedIn } from '../../../test/signedIn';

/**
 * Replaced before each test, so the freshness flag and the queued answers of one test don't carry
 * over into the next.
 */
let client: Awaited<ReturnType<typeof signedIn>>;
beforeEach(async () => {
  client = await signedIn(1);
});
afterEach(() => client.close());

const ME = { targetType: 'user', id: 1 } as const;

test('a new profile is presented once it has a name, and the name is known by then', async () => {
  const { dispatch, state, server, sent } = client;
  dispatch(authActions.setFreshProfile(true));
  // A blank name is trimmed away and a birthday alone doesn't say who somebody is, so no look-up
  // follows and the profile stays fresh.
  expect(await dispatch(setProfile({ birthday: '1990-02-28', name: ' ' }))).toMatchObject({
    ok: true,
  });
  expect([state().auth.freshProfile, sent('getUsers')]).toEqual([true, []]);

  // An answer without a status confirms nothing. The follow-up that ends the freshness must not
  // run after it.
  server.faults.answerNext('setProfile', {});
  expect(await dispatch(setProfile({ name: 'Аня' }))).toMatchObject({ ok: false });
  expect(state().auth.freshProfile).toBe(true);

  expect(await dispatch(setProfile({ name: 'Аня' }))).toMatchObject({ ok: true });
  expect(state().auth.freshProfile).toBe(false);
  expect(state().users.entities.get(1)?.name).toContain('Аня');
  // The second change sent the name alone, so the birthday saved by the first one has to be there
  // still.
  expect((await getProfileForEdit()).profile).toMatchObject({ birthday: '1990-02-28' });
});

test('refusals and broken answers are told apart from answers', async () => {
  const { dispatch, server } = client;
  const refusal = { status: false, error: 'BAD_LOGO', message: 'Не то' };
  server.faults.answerNext('setProfile', refusal);
  expect(await dispatch(setProfile({ logo: 'x' }))).toMatchObject({
    ok: false,
    code: 'BAD_LOGO',
  });
  server.faults.answerNext('getProfilePhotos', { status: true, photos: {} });
  expect(await dispatch(getProfilePhotos(ME))).toBeNull();
  // Unusable entries are dropped one by one, which leaves an empty list. Null is kept for an
  // answer whose `photos` is no list at all, as above.
  server.faults.answerNext('getProfilePhotos', { status: true, photos: [null, { original: '' }] });
  expect(await dispatch(getProfilePhotos(ME))).toEqual([]);
  server.faults.answerNext('getProfileForEdit', { status: true });
  expect((await getProfileForEdit()).profile).toBeNull();
  // With no answer at all the change fails under a code of its own, distinct from the refusal's
  // 'BAD_LOGO'.
  client.loseAnswer('deleteProfilePhoto');
  expect(await dispatch(deleteProfilePhoto(ME, '/x'))).toMatchObject({
    ok: false,
    code: 'NETWORK',
  });
});
