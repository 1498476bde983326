import { removeUpload } from '@/media/uploads/removeUpload';
import { committedBoxIndex } from '@/media/uploads/rules';
import { selectMessageUploads } from '@/media/uploads/selectors';
import type { ChatKey } from '@/store/chatKey';
import type { AppThunk } from '@/store/types';

import { messagesActions } from '../slice';
import { dropEntry, flushOutbox, keepUploads, outbox } from './outbox';

/** Takes one photo or video out of a message that waits for it; a message left with nothing goes too. */
export const cancelPendingMedia =
  (chatKey: ChatKey, clientId: string, clientKey: string): AppThunk =>
  (dispatch, getState) => {
    const uploads = selectMessageUploads(chatKey, clientId)(getState());
    const entry = outbox.get(clientId);
    // After the first attempt the server may have the message as it was.
    if (entry?.attempts || !uploads.some((item) => item.clientKey === clientKey)) return;
    const mediaIndex = committedBoxIndex(uploads, clientKey);
    dispatch(removeUpload(chatKey, clientKey));
    if (entry) {
      entry.mediaKeys = entry.mediaKeys.filter((key) => key !== clientKey);
      dispatch(keepUploads(entry));
    }
    if (uploads.length > 1 || entry?.text || entry?.forward?.length) {
      if (mediaIndex >= 0) {
        dispatch(messagesActions.optimisticMediaDropped({ chatKey, clientId, mediaIndex }));
      }
    } else {
      if (entry) dropEntry(entry);
      dispatch(messagesActions.optimisticDropped({ chatKey, clientId }));
    }
    dispatch(flushOutbox());
  };
