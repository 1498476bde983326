import type { AppThunk } from '@/store/types';

import { dropAsset } from './assets';
import { uploadsActions } from './slice';

/** The user took the item out, or its message is gone. `mediaKey` is where it is staged. */
export const removeUpload =
  (mediaKey: string, clientKey: string): AppThunk =>
  (dispatch) => {
    dropAsset(clientKey);
    dispatch(uploadsActions.removeItem({ chatKey: mediaKey, clientKey }));
  };

/** Everything staged or waiting there, when the chat is deleted. */
export const removeUploadsOf =
  (mediaKey: string): AppThunk =>
  (dispatch, getState) => {
    for (const { clientKey } of getState().uploads.byChat[mediaKey] ?? []) dropAsset(clientKey);
    dispatch(uploadsActions.clearChat(mediaKey));
  };
