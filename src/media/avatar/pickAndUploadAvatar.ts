import { warnBg } from '@/lib/warnBg';
import { pickSquarePhoto } from '@/platform/photoPicker';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

import { pickedToAssets } from '../picked';
import { discardOwnCopy } from '../uploads/assets';
import { toUploadable } from '../uploads/frames';
import { uploadPhoto } from '../uploads/transports';

/**
 * Lets the user choose a square photo and uploads it. Gives its address, or null when they chose none or
 * anything failed: then nothing has changed, and nobody needs to be told.
 */
export const pickAndUploadAvatar =
  (): AppThunk<Promise<string | null>> => async (_dispatch, getState) => {
    const isWanted = sessionMark(getState);
    const files = new Set<string>();
    try {
      const picked = await pickSquarePhoto();
      if (!picked) return null;
      files.add(picked.uri);
      const [photo] = pickedToAssets([{ ...picked, type: 'image' }]);
      const uploadable = await toUploadable(photo);
      files.add(uploadable.uri);
      const address = await uploadPhoto(uploadable, { isWanted });
      // It belongs to whoever chose it, and they may have signed out meanwhile.
      return isWanted() ? address : null;
    } catch (error) {
      warnBg('pickAndUploadAvatar', error);
      return null;
    } finally {
      files.forEach(discardOwnCopy);
    }
  };
