import { captureError } from '@/lib/clientLog';
import { Messenger } from '@/lib/messenger';
import { connectionActions } from '@/store/connectionSlice';
import type { AppDispatch } from '@/store/types';

/** Opens a connection for the requests that come before a session. Never fails. */
export const ensureAnonymous = async (dispatch: AppDispatch) => {
  dispatch(connectionActions.setStatus('connecting'));
  try {
    await Messenger.connectAnonymous();
  } catch (error) {
    dispatch(connectionActions.setStatus('error'));
    captureError(error, 'socket');
  }
};
