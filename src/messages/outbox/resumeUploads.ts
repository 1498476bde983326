import { warnBg } from '@/lib/warnBg';
import { assetOf, type LocalAsset } from '@/media/uploads/assets';
import { selectMessageUploads } from '@/media/uploads/selectors';
import type { UploadItem } from '@/media/uploads/types';
import { fileInfo } from '@/platform/files/localFiles';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

import { giveUp, lead, outbox, type OutboxEntry } from './outbox';

/** What can't be told counts as there: its upload finds out. */
const isThere = async (asset?: LocalAsset) => {
  if (!asset) return false;
  const { exists } = await fileInfo(asset.uri).catch(() => ({ exists: true }));
  return exists;
};

/** A voice message has no button to try again. */
const isToStart = ({ isRestored }: OutboxEntry, { kind, status }: UploadItem) =>
  isRestored ? status !== 'done' : kind === 'audio' && status === 'failed';

const resume =
  (entry: OutboxEntry, item: UploadItem): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { chatKey, localId } = entry;
    const stillSame = sessionMark(getState);
    const { retryUpload, startUpload } = await import('@/media/uploads/thunks');
    const isLost = item.kind === 'audio' && !(await isThere(assetOf(item.clientKey)));
    if (!stillSame() || outbox.get(localId) !== entry) return;
    // Nobody can choose a recording again.
    if (isLost) dispatch(giveUp(entry));
    else if (item.status === 'failed') dispatch(retryUpload(chatKey, item.clientKey));
    else dispatch(startUpload(chatKey, item));
  };

/** Uploads what waits for a connection, or for another try, without anybody's doing. Never fails. */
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
