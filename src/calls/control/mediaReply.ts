import type { AppThunk } from '@/store/types';

import { armCallHeartbeat } from './heartbeat';
import { toGrant } from './reply';
import { armTokenRefresh, scheduleMediaRetry } from './stateSync';

/** What follows from the reply that lets this device into a call. */
export const takeMediaFrom =
  (callId: string, reply: Readonly<Record<string, unknown>>): AppThunk =>
  (dispatch) => {
    dispatch(armTokenRefresh(callId, toGrant(reply)));
    dispatch(armCallHeartbeat(callId));
    if (reply.mediaError === true) dispatch(scheduleMediaRetry(callId, 0));
  };
