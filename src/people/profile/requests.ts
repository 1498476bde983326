import { createListeners } from '@/lib/listeners';
import {
  asFilledText,
  asListOf,
  asOneOf,
  asOpenRecord,
  asRecord,
  asText,
  type Fields,
  type Shape,
} from '@/lib/readers';
import { confirmed, request } from '@/lib/request';
import { authActions } from '@/session/slice';
import { confirmedChange } from '@/store/change';
import type { AppThunk } from '@/store/types';

import { getUsers } from '../requests';

const PROFILE = {
  name: asText,
  lastname: asText,
  description: asText,
  /** Sent as YYYY-MM-DD, or empty to clear it; the server may give it without zeros, or as D.M.YYYY. */
  birthday: asText,
  career: asText,
  isMale: asOneOf('t', 'f'),
  logo: asText,
} satisfies Shape;

/** The own profile as the server keeps it, or those fields of it that change. */
export type ProfileEdit = Partial<Fields<typeof PROFILE>>;

const asProfile = asOpenRecord(PROFILE);

export interface ProfilePhoto {
  /** The address as the server stores it: what it is told about the photo has to name exactly this. */
  original: string;
}

const asPhotos = asListOf(asRecord({ original: asFilledText }));

/** A person, or a group. */
export interface PhotoTarget {
  targetType: 'user' | 'room';
  id: number;
}

/** Whether somebody has said who they are: from then on the account's name and photo are shown. */
const claimsIdentity = ({ name, lastname, logo }: ProfileEdit) =>
  [name, lastname, logo].some((text) => text?.trim());

const endFreshness = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const { userId } = getState().auth;
  // First the new name: until it is known, the old one mustn't show.
  if (userId !== null) await dispatch(getUsers([userId]));
  dispatch(authActions.setFreshProfile(false));
};

export const setProfile = (changes: ProfileEdit) =>
  confirmedChange('setProfile', changes, ...(claimsIdentity(changes) ? [endFreshness()] : []));

/** The user has changed their profile, on whichever device. */
export const ownProfileChanges = createListeners();

/** `decided` as an `Outcome` has it. */
export const getProfileForEdit = async () => {
  const { ok, fields, decided } = await request('getProfileForEdit', {}, confirmed);
  return { profile: (ok && asProfile(fields.profile)) || null, decided };
};

/** The newest first, as the server lists them; `decided` as an `Outcome` has it. */
export const askForPhotos = async ({ targetType, id }: PhotoTarget) => {
  const outcome = await request('getProfilePhotos', { targetType, id }, confirmed);
  const photos = (outcome.ok && asPhotos(outcome.fields.photos)) || null;
  return { photos, decided: outcome.decided };
};

export const getProfilePhotos =
  (target: PhotoTarget): AppThunk<Promise<ProfilePhoto[] | null>> =>
  async () =>
    (await askForPhotos(target)).photos;

export const deleteProfilePhoto = ({ targetType, id }: PhotoTarget, url: string) =>
  confirmedChange('deleteProfilePhoto', { targetType, id, url });
