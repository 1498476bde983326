import { warnBg } from '@/lib/warnBg';
import { assetOf, type LocalAsset } from '@/media/uploads/assets';
import { selectMessageUploads } from '@/media/uploads/selectors';
import { fileInfo } from '@/platform/localFiles';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

import { giveUp, outbox } from './outbox';

/** What can't be told counts as there: its upload finds out. */
export const isThere = async (asset?: LocalAsset) => {
  if (!asset) return false;
  const { exists } = await fileInfo(asset.uri).catch(() => ({ exists: true }));
  return exists;
};

/**
 * A voice message has no button to upload it again, so every connection does. Without its recording it can
 * never go. Never fails.
 */
export const resumeVoiceClips = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const stillSame = sessionMark(getState);
  const failed = [...outbox.values()].flatMap((entry) =>
    selectMessageUploads(
      entry.chatKey,
      entry.localId,
    )(getState())
      .filter(({ kind, status }) => kind === 'audio' && status === 'failed')
      .map(({ clientKey }) => ({ entry, clientKey })),
  );
  if (!failed.length) return;
  try {
    const { retryUpload } = await import('@/media/uploads/thunks');
    for (const { entry, clientKey } of failed) {
      const canRetry = await isThere(assetOf(clientKey));
      if (!stillSame()) return;
      if (canRetry) dispatch(retryUpload(entry.chatKey, clientKey));
      else if (outbox.get(entry.localId) === entry) dispatch(giveUp(entry));
    }
  } catch (error) {
    warnBg('outbox.voice', error);
  }
};
