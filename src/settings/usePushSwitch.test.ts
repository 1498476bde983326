// @vitest-environment jsdom
import { act } from 'react';

import { config } from '@/lib/config';

import { usePushSwitch } from './usePushSwitch';
import { renderHook } from '../../test/renderHook';
import { signedIn } from '../../test/signedIn';

const ANNA = 1;

let session: Awaited<ReturnType<typeof signedIn>>;

// The config is one object shared by the tests, so its addresses are set anew each time; a changed
// one can't leak into the next test.
beforeEach(async () => {
  session = await signedIn(ANNA);
  Object.assign(config, {
    pushRegisterUrl: `${session.server.url}/api/push/register`,
    pushUnregisterUrl: `${session.server.url}/api/push/unregister`,
  });
});

afterEach(() => session.close());

test('the switch springs back where pushes cannot be turned on, and works again afterwards', async () => {
  const { result } = await renderHook(session.store, usePushSwitch);
  const working = config.pushRegisterUrl;

  // Nothing registers pushes at this address, so enabling fails. The hook catches the error, and
  // the switch must end up off and not busy.
  Object.assign(config, { pushRegisterUrl: `${session.server.url}/nowhere` });
  await act(() => result.current.togglePush(true));
  expect(result.current).toMatchObject({ pushEnabled: false, pushBusy: false });

  Object.assign(config, { pushRegisterUrl: working });
  await act(() => result.current.togglePush(true));
  expect(result.current).toMatchObject({ pushEnabled: true, pushBusy: false });
});

test('of two quick presses the second one is ignored', async () => {
  const { result } = await renderHook(session.store, usePushSwitch);
  // Taken once, so both presses use the function of the same render, as with two taps before the
  // screen is drawn again.
  const { togglePush } = result.current;
  await act(() => Promise.all([togglePush(true), togglePush(false)]));
  expect(result.current.pushEnabled).toBe(true);
  // The result alone could also come from off followed by on; this shows that no request to turn
  // pushes off was sent.
  expect(session.sent('removePushReceiver')).toEqual([]);
});
