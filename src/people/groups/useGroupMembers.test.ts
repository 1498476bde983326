// @vitest-environment jsdom
import { pauses } from '@/lib/keepTrying';
import { connectionActions } from '@/store/connectionSlice';

import { useGroupMembers } from './useGroupMembers';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';

test('members whose answer got lost are asked for again, those that are refused are not', async () => {
  pauses.firstMs = 5;
  const client = await signedIn(1);
  const { store, sent, server } = client;
  store.dispatch(connectionActions.setStatus('connected'));
  client.loseAnswer('groupUsers');
  server.faults.answerNext('groupUsers', {});
  server.faults.refuseNext('groupUsers', ['FORBIDDEN']);
  const { unmount } = await renderHook(store, useGroupMembers, 101);
  await vi.waitFor(() => expect(sent('groupUsers')).toHaveLength(2));
  await new Promise((passed) => setTimeout(passed, 100));
  expect(sent('groupUsers')).toHaveLength(2);
  await unmount();
  await client.close();
});
