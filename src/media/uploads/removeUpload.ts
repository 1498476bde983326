import type { AppThunk } from '@/store/types';

import { uploadsActions } from './slice';

/** The user took the item out, or its message has been accepted. `mediaKey` is where it is staged. */
export const removeUpload =
  (mediaKey: string, clientKey: string): AppThunk =>
  (dispatch) => {
    dispatch(uploadsActions.removeItem({ chatKey: mediaKey, clientKey }));
  };
