/** What stands in the profile editor, and how it is sent. */
import type { ProfileEdit } from '@/people/profile/requests';

import { birthdayInputToIso, birthdayToInput } from './birthday';

export interface ProfileForm {
  name: string;
  lastname: string;
  bio: string;
  /** As it is typed: "07.03.1990". */
  birthday: string;
  career: string;
  isMale?: 't' | 'f';
  /** The photo's address, empty for none. */
  avatar: string;
}

export const savedForm = (profile: ProfileEdit, avatar?: string | null): ProfileForm => ({
  name: profile.name ?? '',
  lastname: profile.lastname ?? '',
  bio: profile.description ?? '',
  birthday: birthdayToInput(profile.birthday ?? ''),
  career: profile.career ?? '',
  isMale: profile.isMale,
  avatar: avatar ?? '',
});

/** Null when the birthday is no date. */
export const buildProfileChanges = (
  { bio, birthday, avatar, ...others }: Partial<ProfileForm>,
  saved: ProfileForm,
): ProfileEdit | null => {
  const day = birthdayInputToIso(birthday ?? saved.birthday);
  if (day === null) return null;
  return {
    ...others,
    ...(bio !== undefined && { description: bio }),
    ...(day !== birthdayInputToIso(saved.birthday) && { birthday: day }),
    ...(avatar !== undefined && { logo: avatar }),
  };
};
