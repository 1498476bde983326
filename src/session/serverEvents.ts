/*
 * Maps session events from the server to thunks and actions of the auth state. Events with a
 * payload pass through readers first, so handlers get checked fields, while the two gate events
 * ignore theirs.
 */
import { getDeviceUuid } from '@/lib/device';
import { Messenger } from '@/lib/messenger';
import { asFilledText, asId, asText, orNull } from '@/lib/readers';
import { warnBg } from '@/lib/warnBg';
import { type EventHandlers, on, onlyWith } from '@/store/onEvent';
import type { AppThunk } from '@/store/types';

import { applyExtendedToken } from './connect';
import { enterDenied, logout } from './logout';
import { phoneDenied } from './phoneGate';
import { authActions } from './slice';

/** The user's other devices hear of it too. */
const revokeDevice =
  (uuid: string): AppThunk<Promise<void>> =>
  async (dispatch) => {
    try {
      // The event names a device by its uuid, and only the device it names logs out; the others
      // let it pass.
      if ((await getDeviceUuid()) === uuid) await dispatch(logout());
    } catch (error) {
      // The handler below doesn't await this thunk, so a failure that wasn't caught here would
      // become an unhandled rejection.
      warnBg('socketBridge:sessionRevoked', error);
    }
  };

export const sessionEvents: EventHandlers = {
  start: onlyWith({ userId: asId, role: orNull(asText) }, (session, { dispatch }) => {
    // A late one of a connection that has been given up would sign the user in again.
    if (Messenger.getToken()) dispatch(authActions.sessionStarted(session));
  }),
  extendToken: onlyWith({ token: asFilledText }, ({ token }, { dispatch }) =>
    dispatch(applyExtendedToken(token)),
  ),
  sessionRevoked: on(
    { uuid: asText },
    ({ uuid }, { dispatch }) => void dispatch(revokeDevice(uuid)),
  ),
  entryDenied: (_event, { dispatch }) => dispatch(enterDenied()),
  phoneRequired: (_event, { dispatch }) => dispatch(phoneDenied()),
};
