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
  isMain: boolean;
  photos: readonly ProfilePhoto[] | null | undefined;
  seedRaw: string | null | undefined;
  /** Deleted before, though the server may have kept them in the history. */
  hidden: readonly string[];
}

/** `left`: the photo is no longer the main one, but still in the history. */
export type Deletion = 'deleted' | 'left' | 'failed';

/** `setHidden` is told as soon as the photo may disappear, and when it has to come back. */
export const deletePhoto =
  (
    target: PhotoTarget,
    uri: string,
    { isMain, photos, seedRaw, hidden }: ShownPhotos,
    setHidden: (isHidden: boolean) => void,
  ): AppThunk<Promise<Deletion>> =>
  async (dispatch, getState) => {
    const isSameSession = sessionMark(getState);
    const fail = () => {
      setHidden(false);
      return 'failed' as const;
    };
    setHidden(true);
    // Which photo comes next only the server knows: another device may have changed the history since it was shown.
    const history = isMain ? await dispatch(getProfilePhotos(target)) : photos;
    const url = history && rawProfilePhotoUrl(uri, history, seedRaw);
    if (!url) return fail();

    if (isMain) {
      const next = mergeProfilePhotoUris(uri, history).find(
        (other) => other !== uri && !hidden.includes(other),
      );
      const nextUrl = next ? rawProfilePhotoUrl(next, history, seedRaw) : null;
      if (!(await dispatch(setMainPhoto(target, nextUrl ?? '')))) return fail();
    }
    const removal = await dispatch(deleteProfilePhoto(target, url));
    if (removal?.ok || !isSameSession()) return 'deleted';
    return isMain ? 'left' : fail();
  };
