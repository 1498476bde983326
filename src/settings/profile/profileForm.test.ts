import {
  buildProfileChanges,
  isProfileDirty,
  NO_ENTRIES,
  type ProfileForm,
  withoutChanges,
  withProfile,
  withSaved,
  type Entries,
} from './profileForm';

const PROFILE = { name: 'Аня', lastname: 'Верескова', birthday: '1990-3-7', logo: '/a.png' };
const loaded = withProfile(NO_ENTRIES, PROFILE);

const typed = (entries: Entries, fields: Partial<ProfileForm>): Entries => ({
  ...entries,
  form: { ...entries.form, ...fields },
});
const changesIn = ({ form, baseline }: Entries, ownAvatar?: string) =>
  buildProfileChanges(form, baseline, ownAvatar);

test.each<[string, Partial<ProfileForm>, object | null]>([
  ['nothing', {}, {}],
  ['spaces at the ends', { name: ' Аня ' }, {}],
  ['texts', { name: 'Анна ', bio: ' Пеку ' }, { name: 'Анна', description: 'Пеку' }],
  ['the same day in another form', { birthday: '7.3.1990' }, {}],
  ['no birthday any more', { birthday: '' }, { birthday: '' }],
  ['a day that never was', { birthday: '31.04.2000' }, null],
  ['a sex', { isMale: 'f' }, { isMale: 'f' }],
  ['another photo', { logo: '/b.png' }, { logo: '/b.png' }],
  ['no photo any more', { removePhoto: true }, { logo: '' }],
])('%s', (_, fields, changes) => {
  expect(changesIn(typed(loaded, fields))).toEqual(changes);
});

test('a sex that is taken back is no change', () => {
  const woman = withProfile(NO_ENTRIES, { ...PROFILE, isMale: 'f' });
  expect(changesIn(typed(woman, { isMale: undefined }))).toEqual({});
});

test('deleting a photo is a change only where there was one', () => {
  const without = typed(withProfile(NO_ENTRIES, {}), { removePhoto: true });
  expect(changesIn(without)).toEqual({});
  // The account came with one that a fresh profile doesn't show.
  expect(changesIn(without, '/came.png')).toEqual({ logo: '' });
});

test('a late profile, or one that turns out to be empty, leaves what was typed', () => {
  const late = withProfile(typed(NO_ENTRIES, { name: 'Анна' }), PROFILE);
  expect(late.form).toMatchObject({ name: 'Анна', lastname: 'Верескова', birthday: '07.03.1990' });
  expect(changesIn(late)).toEqual({ name: 'Анна' });
  const fresh = withProfile(late, {});
  expect(fresh.form).toMatchObject({ name: 'Анна', lastname: '', birthday: '' });
});

test('after a save only what was typed since is left to save', () => {
  const pressed = typed(loaded, { name: 'Анна', removePhoto: true });
  const since = withSaved(typed(pressed, { bio: 'Пеку' }), changesIn(pressed)!);
  expect(changesIn(since)).toEqual({ description: 'Пеку' });
  const { form, baseline } = withSaved(pressed, changesIn(pressed)!);
  expect(isProfileDirty(form, baseline)).toBe(false);
  // Asked for before the save, answered after it.
  expect(changesIn(withProfile(since, PROFILE))).toEqual({ description: 'Пеку' });
  // Asked for after it: somebody has taken it back on another device.
  const { form: back } = withProfile(since, PROFILE, null, since.saved);
  expect(back).toMatchObject({ name: 'Аня', bio: 'Пеку' });
  expect(withoutChanges(since).form).toMatchObject({ name: 'Анна', bio: '' });
});
