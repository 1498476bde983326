import { changeRoomAvatar, deleteRoomAvatar } from '@/people/groups/requests';
import {
  deleteProfilePhoto,
  getProfilePhotos,
  setProfile,
  type PhotoTarget,
  type ProfilePhoto,
} from '@/people/profile/requests';
import { getUsers } from '@/people/requests';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

import { mergeProfilePhotoUris, rawProfilePhotoUrl } from './photoAddresses';

/** An empty address leaves no photo. */
export const setMainPhoto =
  ({ targetType, id }: PhotoTarget, url: string): AppThunk<Promise<boolean>> =>
  async (dispatch) => {
    if (targetType === 'room') {
      const changed = await dispatch(url ? changeRoomAvatar(id, url) : deleteRoomAvatar(id));
      return !!changed?.ok;
    }
    const change = await dispatch(setProfile({ logo: url }));
    if (change?.ok) void dispatch(getUsers([id]));
    return !!change?.ok;
  };

/** What was on the screen when the user was asked. */
interface ShownPhotos {
  photoUris: readonly string[];
  photos: readonly ProfilePhoto[] | null | undefined;
  seedRaw: string | null | undefined;
}

/** `left`: the photo is no longer the main one, but still in the history. */
export type Deletion = 'deleted' | 'left' | 'failed';

/** `setHidden` is told as soon as the photo may disappear, and when it has to come back. */
export const deletePhoto =
  (
    target: PhotoTarget,
    uri: string,
    { photoUris, photos, seedRaw }: ShownPhotos,
    setHidden: (isHidden: boolean) => void,
  ): AppThunk<Promise<Deletion>> =>
  async (dispatch, getState) => {
    const isSameSession = sessionMark(getState);
    const isMain = uri === photoUris[0];
    // Without the history nobody knows which photo comes next, and the owner would be left without any.
    const history = photos ?? (isMain ? await dispatch(getProfilePhotos(target)) : null);
    const url = history && rawProfilePhotoUrl(uri, history, seedRaw);
    if (!url) return 'failed';

    setHidden(true);
    if (isMain) {
      const [, next] = photos ? photoUris : mergeProfilePhotoUris(uri, history);
      const nextUrl = next ? rawProfilePhotoUrl(next, history, seedRaw) : null;
      if (!(await dispatch(setMainPhoto(target, nextUrl ?? '')))) {
        setHidden(false);
        return 'failed';
      }
    }
    const removal = await dispatch(deleteProfilePhoto(target, url));
    if (removal?.ok || !isSameSession()) return 'deleted';
    if (isMain) return 'left';
    setHidden(false);
    return 'failed';
  };
