import { Messenger } from '@/lib/messenger';
import { isRecord } from '@/lib/readers';
import type { AppThunk } from '@/store/types';

import { resetSessionPriming } from './priming';
import { authActions } from './slice';

const PHONE_NOT_VERIFIED = 'PHONE_NUMBER_NOT_VERIFIED';

/** The server serves nobody whose phone number isn't confirmed. */
const isPhoneGateDenial = (reply: unknown) =>
  isRecord(reply) &&
  reply.status === false &&
  Array.isArray(reply.errors) &&
  reply.errors.some(
    (error: unknown) => (isRecord(error) ? error.key : error) === PHONE_NOT_VERIFIED,
  );

const isServedAck = (reply: unknown) => isRecord(reply) && reply.status !== false;

/** Closes the gate. The token stays, so that the user can have it checked again. */
export const phoneDenied = (): AppThunk => (dispatch, getState) => {
  Messenger.logout();
  resetSessionPriming();
  if (getState().auth.phase !== 'phoneRequired') dispatch(authActions.setPhase('phoneRequired'));
};

/** Reads from a reply whether the gate is closed or has opened again. */
export const notePhoneGateVerdict =
  (reply: unknown): AppThunk =>
  (dispatch, getState) => {
    if (isPhoneGateDenial(reply)) {
      dispatch(phoneDenied());
    } else if (isServedAck(reply) && getState().auth.phase === 'phoneRequired') {
      dispatch(authActions.setPhase('authenticated'));
    }
  };
