// @vitest-environment jsdom
import { useEffect } from 'react';

import { connectionActions } from '@/store/connectionSlice';

import { useContacts } from './useContacts';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';

// Stands in for the router, as no screen gets the focus here: the effect runs on mounting and
// whenever it changes.
vi.mock('expo-router', () => ({
  useFocusEffect: (effect: () => void) => useEffect(effect, [effect]),
}));

test('whoever a new contact has moved to the next page is listed once', async () => {
  const { close, server, store } = await signedIn(1);
  // The pages overlap by one: id 1199 ends the first and starts the second. 200 and 2 entries make
  // 201 people. The full first page is what makes the hook ask for another.
  const people = Array.from({ length: 201 }, (_, i) => ({ id: 1000 + i, name: `Имя ${1000 + i}` }));
  server.faults.answerNext('getContacts', people.slice(0, 200));
  server.faults.answerNext('getContacts', people.slice(199));
  store.dispatch(connectionActions.setStatus('connected'));
  const { result, unmount } = await renderHook(store, useContacts);
  await vi.waitFor(() => expect(result.current.contacts).toHaveLength(201));
  await unmount();
  await close();
});
