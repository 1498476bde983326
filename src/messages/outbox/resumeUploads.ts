import { warnBg } from '@/lib/warnBg';
import { selectMessageUploads } from '@/media/uploads/selectors';
import type { UploadItem } from '@/media/uploads/types';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

import { lead, outbox, type OutboxEntry } from './outbox';

/** The tries of a voice message, which has no button for them, end with the connection. */
const isToStart = ({ isRestored }: OutboxEntry, { kind, status }: UploadItem) =>
  isRestored ? status !== 'done' : kind === 'audio' && status === 'failed';

const resume =
  (entry: OutboxEntry, item: UploadItem): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { chatKey, localId } = entry;
    const stillSame = sessionMark(getState);
    const { retryUpload, startUpload } = await import('@/media/uploads/thunks');
    if (!stillSame() || outbox.get(localId) !== entry) return;
    if (item.status === 'failed') dispatch(retryUpload(chatKey, item.clientKey));
    else dispatch(startUpload(chatKey, item));
  };

/** Uploads what waits for a connection, without anybody's doing. Never fails. */
export const resumeUploads = (): AppThunk => (dispatch, getState) => {
  for (const entry of outbox.values()) {
    const items = selectMessageUploads(entry.chatKey, entry.localId)(getState());
    for (const item of items.filter((one) => isToStart(entry, one))) {
      dispatch(resume(entry, item))?.catch((error) => warnBg('outbox.resume', error));
    }
    // Until now nothing could be uploaded.
    if (entry.isRestored && items.length) dispatch(lead(entry));
    entry.isRestored = false;
  }
};
