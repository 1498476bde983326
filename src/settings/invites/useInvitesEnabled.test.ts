// @vitest-environment jsdom
import { act } from 'react';

import { connectionActions, type ConnectionStatus } from '@/store/connectionSlice';

import { useInvitesEnabled } from './useInvitesEnabled';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';

test('asks with every new connection until the server has said that there are invitations', async () => {
  const session = await signedIn(1, { invitations: 'open' });
  const line = (status: ConnectionStatus) =>
    act(async () => void session.dispatch(connectionActions.setStatus(status)));
  const asked = () => session.sent('getInviteConfig').length;
  const { result } = await renderHook(session.store, useInvitesEnabled);
  // The hook is mounted, but with no connection yet it must not ask.
  expect(asked()).toBe(0);

  // An empty reply settles nothing, so the hook has to stay `false` and ask again with the next
  // connection.
  session.server.faults.answerNext('getInviteConfig', {});
  await line('connected');
  await vi.waitFor(() => expect(asked()).toBe(1));
  await line('disconnected');
  expect(result.current).toBe(false);

  await line('connected');
  // The answer arrives some time after the connection; the empty `act` lets React apply it before
  // each look at the result.
  await vi.waitFor(async () => {
    await act(async () => {});
    expect(result.current).toBe(true);
  });
  await line('disconnected');
  await line('connected');
  expect(result.current).toBe(true);
  // One request for the empty reply and one that succeeded. The third connection adds none, since
  // the answer is already `true`.
  expect(asked()).toBe(2);
  await session.close();
});
