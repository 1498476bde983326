import { useEffect, useEffectEvent, useState } from 'react';

import { loadMyChannels } from '@/channels/requests';
import { pickAndUploadAvatar } from '@/media/avatar/pickAndUploadAvatar';
import { markPlace } from '@/navigation/place';
import { useKept } from '@/navigation/useKept';
import { loadMyUsername } from '@/people/handles/requests';
import { getProfileForEdit, setProfile } from '@/people/profileRequests';
import { getUsers } from '@/people/requests';
import { selectAuth } from '@/session/selectors';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector, useAppStore } from '@/store/hooks';

import { profileErrorText } from './profileErrors';
import {
  buildProfileChanges,
  isProfileDirty,
  NO_ENTRIES,
  type ProfileForm,
  withoutChanges,
  withProfile,
  withSaved,
} from './profileForm';

export const PROFILE_EDITOR = 'profile';

interface Options {
  /** Nothing is left to be saved. */
  onDone: () => void;
  onError: (title: string, text: string) => void;
}

export const useProfileEditor = ({ onDone, onError }: Options) => {
  const dispatch = useAppDispatch();
  const store = useAppStore();
  const { userId, phase, freshProfile } = useAppSelector(selectAuth);
  const isOnline = useAppSelector(selectIsConnected) && phase === 'authenticated';
  const user = useAppSelector(({ users }) =>
    userId === null ? undefined : users.entities.get(userId),
  );
  const [entries, setEntries] = useKept(PROFILE_EDITOR, 'entries', NO_ENTRIES);
  const [isLoaded, setLoaded] = useKept(PROFILE_EDITOR, 'isLoaded', false);
  const [isSaving, setSaving] = useKept(PROFILE_EDITOR, 'isSaving', false);
  const [isUploading, setUploading] = useKept(PROFILE_EDITOR, 'isUploading', false);

  const { form, baseline, saved } = entries;
  // The record follows a save only after a while.
  const ownAvatar = saved.logo ?? user?.avatar;
  const isDirty = isProfileDirty(form, baseline, ownAvatar);

  const load = useEffectEvent(async () => {
    void dispatch(loadMyUsername());
    void dispatch(loadMyChannels());
    const profile = await dispatch(getProfileForEdit());
    if (!profile) return;
    setLoaded(true);
    // An account that nobody has filled in yet shows none of what it came with.
    if (store.getState().auth.freshProfile) return;
    setEntries((now) => withProfile(now, profile, ownAvatar));
  });
  const isMissing = isOnline && !isLoaded;
  useEffect(() => {
    if (isMissing) void load();
  }, [isMissing]);

  const empty = useEffectEvent(() => setEntries((now) => withProfile(now, {})));
  useEffect(() => {
    if (freshProfile) empty();
  }, [freshProfile]);

  // Asked only once the saved values are drawn: what was entered meanwhile keeps the editor open.
  // Asked only once the saved values are drawn: what was entered meanwhile keeps the editor open.
  const [saves, setSaves] = useState(0);
  const finish = useEffectEvent(() => {
    if (!isDirty && !isUploading) onDone();
  });
  useEffect(() => {
    if (saves) finish();
  }, [saves]);

  const edit = (fields: Partial<ProfileForm>) =>
    setEntries((now) => ({ ...now, form: { ...now.form, ...fields } }));

  return {
    form,
    user,
    ownAvatar,
    isDirty,
    isSaving,
    isUploading,
    edit,
    revert: () => setEntries(withoutChanges),

    async changePhoto() {
      setUploading(true);
      const logo = await dispatch(pickAndUploadAvatar());
      setUploading(false);
      if (logo) edit({ logo, removePhoto: false });
    },

    async save() {
      const changes = buildProfileChanges(form, baseline, ownAvatar);
      if (!changes) {
        return onError('Неверная дата рождения', 'Введите дату в формате ДД.ММ.ГГГГ.');
      }
      if (!Object.keys(changes).length) return onDone();
      const isStillHere = markPlace();
      setSaving(true);
      const result = await dispatch(setProfile(changes));
      setSaving(false);
      if (!result.ok) {
        if (isStillHere()) onError('Не удалось сохранить', profileErrorText(result));
        return;
      }
      setEntries((now) => withSaved(now, changes));
      if (userId !== null) void dispatch(getUsers([userId]));
      setSaves((count) => count + 1);
    },
  };
};
