/*
 * Checks that calls made in one turn are gathered into one dispatch or one request, for presence
 * and for user look-ups.
 */
import { Messenger } from '@/lib/messenger';
import { presenceActions } from '@/store/presenceSlice';

import { bufferOnline, bufferUserHydration } from './batching';
import { filledStore, ILYA } from '../../test/sampleEvents';

test('the presence of one turn makes one change, in which the latest word counts', async () => {
  const store = filledStore();
  const dispatch = vi.spyOn(store, 'dispatch');
  bufferOnline(store, { userId: 7, online: true });
  bufferOnline(store, { userId: 9, online: true });
  bufferOnline(store, { userId: 7, online: false });
  await Promise.resolve();
  // User 7 comes first although its last update came after that of 9: a Map keeps a key's first
  // position when its value is overwritten.
  const updates = [
    { userId: 7, online: false },
    { userId: 9, online: true },
  ];
  expect(dispatch.mock.calls).toEqual([[presenceActions.setManyOnline(updates)]]);
});

test('nobody is asked for twice while the answer is on its way, and everybody hears of it', async () => {
  const store = filledStore();
  const answers: (() => void)[] = [];
  const emit = vi
    .spyOn(Messenger, 'emit')
    .mockImplementation(() => new Promise((_, reject) => answers.push(() => reject(new Error()))));
  const asked = () =>
    emit.mock.calls.map(([, request]) => (request as { userIds: number[] }).userIds);

  // This user already has a name in the store, so there is no promise and no request.
  expect(bufferUserHydration(store, ILYA)).toBeUndefined();
  const first = [20, 21, 22].map((id) => bufferUserHydration(store, id));
  await vi.waitFor(() => expect(asked()).toEqual([[20, 21, 22]]));
  const again = bufferUserHydration(store, 21);
  void bufferUserHydration(store, 23);
  await vi.waitFor(() => expect(asked()).toEqual([[20, 21, 22], [23]]));

  // The request fails, yet the look-ups must resolve, and 21 must be free to be asked for again,
  // which makes the third request.
  answers[0]();
  await Promise.all([...first, again]);
  void bufferUserHydration(store, 21);
  await vi.waitFor(() => expect(asked()).toHaveLength(3));
});
