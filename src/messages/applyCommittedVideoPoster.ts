/*
 * Finds the message an upload was committed to and the upload's place among that message's media,
 * then dispatches the poster for that place. An upload that is unknown or not committed yet leaves
 * the messages as they are.
 */
import { committedBoxIndex } from '@/media/uploads/rules';
import type { ChatKey } from '@/store/chatKey';
import type { AppThunk } from '@/store/types';

import { messagesActions } from './slice';

/** A video's poster may be ready only after the video's message was made. */
export const applyCommittedVideoPoster =
  (chatKey: ChatKey, clientKey: string, imageUrl: string): AppThunk =>
  (dispatch, getState) => {
    const uploads = getState().uploads.byChat[chatKey] ?? [];
    const localId = uploads.find((item) => item.clientKey === clientKey)?.committedTo;
    if (!localId) return;
    const mediaIndex = committedBoxIndex(uploads, clientKey);
    if (mediaIndex < 0) return;
    dispatch(messagesActions.videoPosterResolved({ chatKey, localId, mediaIndex, imageUrl }));
  };
