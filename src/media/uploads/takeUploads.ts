import { randomUuid } from '@/platform/randomUuid';
import type { AppThunk } from '@/store/types';

import { removeUpload } from './removeUpload';
import { selectChatUploads } from './selectors';
import { uploadsActions } from './slice';
import type { UploadItem } from './types';

/** Staged media that a request has taken along: until its answer comes, nobody else sends or removes them. */
interface TakenUploads {
  items: UploadItem[];
  /** The server has these. */
  remove: (items: readonly UploadItem[]) => void;
  /** Stages again what hasn't been removed. */
  giveBack: () => void;
}

export const takeUploads =
  (mediaKey: string): AppThunk<TakenUploads> =>
  (dispatch, getState) => {
    const items = selectChatUploads(mediaKey)(getState());
    const clientKeys = items.map(({ clientKey }) => clientKey);
    const commitTo = (localId?: string) => {
      dispatch(uploadsActions.commitToMessage({ chatKey: mediaKey, clientKeys, localId }));
    };
    if (items.length) commitTo(randomUuid());
    return {
      items,
      remove(accepted) {
        for (const { clientKey } of accepted) dispatch(removeUpload(mediaKey, clientKey));
      },
      giveBack: () => commitTo(),
    };
  };
