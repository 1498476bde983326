// @vitest-environment jsdom
import { act } from 'react';

import { getUsers } from '@/people/requests';

import { useProfileEditor } from './useProfileEditor';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';

vi.mock('expo-router', () => ({}));
// The real function also returns something to dispatch, hence the function within a function;
// choosing a photo here succeeds at once.
vi.mock('@/media/avatar/pickAndUploadAvatar', () => ({
  pickAndUploadAvatar: () => async () => '/chosen.png',
}));

const onDone = vi.fn();
const onError = vi.fn();

test('a photo that was saved here gives way to one from another device', async () => {
  const app = await signedIn(1);
  const person = app.server.world.people.get(1)!;
  // Puts the person into the store, where the hook looks for the saved photo.
  await app.dispatch(getUsers([1]));
  const view = await renderHook(app.store, useProfileEditor, { onDone, onError });
  // Read anew for each step, because save and the other functions belong to the render that made
  // them.
  const editor = () => view.result.current;

  await act(() => editor().changePhoto());
  // The first save fails, and the chosen photo must survive it, so that the second can send it.
  app.server.faults.refuseNext('setProfile', ['BAD_LOGO']);
  await act(async () => editor().save());
  expect(onError).toHaveBeenCalledWith('Не удалось сохранить', 'Не удалось прикрепить фото');
  expect(editor()).toMatchObject({ isDirty: true, photo: '/chosen.png' });
  await act(async () => editor().save());
  expect(person.avatar).toBe('/chosen.png');
  expect(onDone).toHaveBeenCalledOnce();

  // From here on the saved choice must no longer cover the server's photo, nor be sent again with
  // the career.
  person.avatar = '/newer.png';
  await act(() => app.dispatch(getUsers([1])));
  expect(editor().photo).toContain('/newer.png');
  await act(async () => editor().enter({ career: 'Пекарь' }));
  await act(async () => editor().save());
  expect(app.sent('setProfile').at(-1)).toEqual({ career: 'Пекарь' });
  await view.unmount();
  await app.close();
});
