import { isRecord } from '@/lib/readers';
import { request } from '@/lib/request';
import { selectIsConnected } from '@/store/connectionSlice';
import type { AppThunk } from '@/store/types';

export type DeleteAccountOutcome =
  | 'deleted'
  /** By an earlier request. */
  | 'already-deleted'
  /** The server is at it. */
  | 'pending'
  /** The sign-in isn't valid. */
  | 'unauthorized'
  | 'failed'
  /** Nothing was sent. */
  | 'offline'
  /** It may have happened all the same. */
  | 'no-answer';

export const deleteAccount =
  (): AppThunk<Promise<DeleteAccountOutcome>> => async (_dispatch, getState) => {
    if (!selectIsConnected(getState())) return 'offline';
    const { raw, errors, error } = await request('deleteAccount');
    if (error) return 'no-answer';
    if (!isRecord(raw) || raw.status !== true) {
      return errors.includes('UNAUTHORIZED') ? 'unauthorized' : 'failed';
    }
    if (raw.inProgress === true) return 'pending';
    return raw.deleted === true ? 'deleted' : 'already-deleted';
  };
