/*
 * Checks that only real differences from the saved profile are sent, under the server's field
 * names.
 */
import { buildProfileChanges, savedForm, type ProfileForm } from './profileForm';

/**
 * The form holds this birthday as '07.03.1990'; days are compared in ISO form, so typing
 * '7.3.1990' changes nothing.
 */
const saved = savedForm({ name: 'Аня', birthday: '1990-3-7' }, '/a.png');

test.each<[string, Partial<ProfileForm>, object | null]>([
  ['nothing', {}, {}],
  ['texts', { name: 'Анна', bio: 'Пеку' }, { name: 'Анна', description: 'Пеку' }],
  ['the same day in another form', { birthday: '7.3.1990' }, {}],
  ['no birthday any more', { birthday: '' }, { birthday: '' }],
  ['a day that never was', { birthday: '31.04.2000' }, null],
  ['another photo', { avatar: '/b.png' }, { logo: '/b.png' }],
  ['no photo any more', { avatar: '' }, { logo: '' }],
])('%s', (_, changes, sent) => {
  expect(buildProfileChanges(changes, saved)).toEqual(sent);
});
