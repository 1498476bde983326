/** What stands in the profile editor, and what of it is to be saved. */
import type { ProfileEdit } from '@/people/profile/requests';

import { birthdayInputToIso, birthdayToInput } from './birthday';

interface Fields {
  name: string;
  lastname: string;
  bio: string;
  /** As it is typed: "07.03.1990". */
  birthday: string;
  career: string;
  isMale?: 't' | 'f';
}

export interface ProfileForm extends Fields {
  /** The address of a photo uploaded here. */
  logo?: string;
  removePhoto: boolean;
}

/** What the form is compared with. */
interface ProfileBaseline extends Fields {
  /** The photo's address as the server knows it. */
  avatar: string;
}

const NOTHING: Fields = { name: '', lastname: '', bio: '', birthday: '', career: '' };

export interface Entries {
  form: ProfileForm;
  baseline: ProfileBaseline;
  /** What has been saved here since the server was last asked, and holds over its answer. */
  saved: ProfileEdit;
}

export const NO_ENTRIES: Entries = {
  form: { ...NOTHING, removePhoto: false },
  baseline: { ...NOTHING, avatar: '' },
  saved: {},
};

const baselineOf = (profile: ProfileEdit, ownAvatar?: string | null): ProfileBaseline => ({
  name: profile.name ?? '',
  lastname: profile.lastname ?? '',
  bio: profile.description ?? '',
  birthday: birthdayToInput(profile.birthday ?? ''),
  career: profile.career ?? '',
  isMale: profile.isMale,
  avatar: profile.logo ?? ownAvatar ?? '',
});

/** Whatever the user hasn't touched follows the baseline. */
const followBaseline = (
  form: ProfileForm,
  before: ProfileBaseline,
  now: ProfileBaseline,
): ProfileForm => {
  const take = <Name extends keyof Fields>(name: Name): Fields[Name] =>
    form[name] === before[name] ? now[name] : form[name];
  return {
    ...form,
    name: take('name'),
    lastname: take('lastname'),
    bio: take('bio'),
    birthday: take('birthday'),
    career: take('career'),
    isMale: take('isMale'),
  };
};

/** The profile has come from the server, which was asked when `savedBefore` was all that was saved here. */
export const withProfile = (
  { form, baseline, saved: savedNow }: Entries,
  profile: ProfileEdit,
  ownAvatar?: string | null,
  savedBefore?: ProfileEdit,
): Entries => {
  const saved = savedNow === savedBefore ? {} : savedNow;
  const now = baselineOf({ ...profile, ...saved }, ownAvatar);
  return { form: followBaseline(form, baseline, now), baseline: now, saved };
};

/** The server has taken these changes; what was entered meanwhile stays. */
export const withSaved = ({ form, baseline, saved }: Entries, changes: ProfileEdit): Entries => {
  const { avatar, bio, ...others } = baseline;
  const before: ProfileEdit = { ...others, description: bio, logo: avatar };
  return {
    form: { ...form, removePhoto: form.removePhoto && changes.logo !== '' },
    baseline: baselineOf({ ...before, ...changes }),
    saved: { ...saved, ...changes },
  };
};

export const withoutChanges = ({ baseline, saved }: Entries): Entries => {
  const { avatar: _, ...fields } = baseline;
  return { form: { ...fields, removePhoto: false }, baseline, saved };
};

const photoChange = (
  { logo, removePhoto }: ProfileForm,
  { avatar }: ProfileBaseline,
  ownAvatar?: string | null,
) => {
  if (removePhoto) return avatar || ownAvatar || logo ? '' : undefined;
  return logo === avatar ? undefined : logo;
};

/** Only what changes; null when the birthday is no date. */
export const buildProfileChanges = (
  form: ProfileForm,
  baseline: ProfileBaseline,
  ownAvatar?: string | null,
): ProfileEdit | null => {
  const birthday = birthdayInputToIso(form.birthday);
  if (birthday === null) return null;
  const changes: ProfileEdit = {};
  const compare = (
    name: 'name' | 'lastname' | 'career' | 'description',
    now: string,
    was: string,
  ) => {
    if (now.trim() !== was.trim()) changes[name] = now.trim();
  };
  compare('name', form.name, baseline.name);
  compare('lastname', form.lastname, baseline.lastname);
  compare('career', form.career, baseline.career);
  compare('description', form.bio, baseline.bio);
  if (birthday !== birthdayInputToIso(baseline.birthday)) changes.birthday = birthday;
  // The server can't be told to forget it.
  if (form.isMale && form.isMale !== baseline.isMale) changes.isMale = form.isMale;
  const logo = photoChange(form, baseline, ownAvatar);
  if (logo !== undefined) changes.logo = logo;
  return changes;
};

export const isProfileDirty = (...entered: Parameters<typeof buildProfileChanges>) => {
  const changes = buildProfileChanges(...entered);
  return !changes || Object.keys(changes).length > 0;
};
