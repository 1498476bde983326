import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { loadMyChannels } from '@/channels/requests';
import { keepTrying } from '@/lib/keepTrying';
import type { Outcome } from '@/lib/request';
import { pickAndUploadAvatar } from '@/media/avatar/pickAndUploadAvatar';
import { markPlace } from '@/navigation/place';
import { loadMyUsername } from '@/people/handles/requests';
import { getProfileForEdit, ownProfileChanges, setProfile } from '@/people/profile/requests';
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
  const [entries, setEntries] = useState(NO_ENTRIES);
  const [isSaving, setSaving] = useState(false);
  /** The photo that is being chosen or uploaded. */
  const upload = useRef<symbol>(undefined);
  const [isUploading, setUploading] = useState(false);

  const { form, baseline, saved } = entries;
  // The record follows a save only after a while.
  const ownAvatar = saved.logo ?? user?.avatar;
  const isDirty = isProfileDirty(form, baseline, ownAvatar);

  const load = async () => {
    const savedBefore = entries.saved;
    const profile = await dispatch(getProfileForEdit());
    // An account that nobody has filled in yet shows none of what it came with.
    if (!profile) return false;
    if (!store.getState().auth.freshProfile) {
      setEntries((now) => withProfile(now, profile, ownAvatar, savedBefore));
    }
    return true;
  };
  const loadNow = useEffectEvent(load);
  useEffect(() => {
    if (!isOnline) return undefined;
    void dispatch(loadMyUsername());
    void dispatch(loadMyChannels());
    let stopTrying = keepTrying(() => loadNow());
    const stopListening = ownProfileChanges.subscribe(() => {
      stopTrying();
      stopTrying = keepTrying(() => loadNow());
    });
    return () => {
      stopTrying();
      stopListening();
    };
  }, [dispatch, isOnline, freshProfile]);

  const [wasFresh, setWasFresh] = useState(false);
  if (wasFresh !== freshProfile) {
    setWasFresh(freshProfile);
    if (freshProfile) setEntries(withProfile(entries, {}));
  }

  // Judged only once the saved values are drawn: what was entered meanwhile keeps the editor open.
  const [outcome, setOutcome] = useState<Outcome>();
  const conclude = useEffectEvent((result: Outcome) => {
    if (result.ok && !isDirty && !isUploading) onDone();
    else if (!result.ok) onError('Не удалось сохранить', profileErrorText(result));
  });
  useEffect(() => {
    if (outcome) conclude(outcome);
  }, [outcome]);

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
    revert() {
      upload.current = undefined;
      setUploading(false);
      setEntries(withoutChanges);
    },

    async changePhoto() {
      const own = Symbol();
      upload.current = own;
      setUploading(true);
      const logo = await dispatch(pickAndUploadAvatar());
      if (upload.current !== own) return;
      if (logo) edit({ logo, removePhoto: false });
      setUploading(false);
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
      if (result.ok) {
        setEntries((now) => withSaved(now, changes));
        if (userId !== null) void dispatch(getUsers([userId]));
      }
      setSaving(false);
      if (result.ok || isStillHere()) setOutcome(result);
    },
  };
};
