import { useEffect, useEffectEvent, useState } from 'react';

import { loadMyChannels } from '@/channels/requests';
import { keepTrying } from '@/lib/keepTrying';
import { recheck } from '@/lib/recheck';
import { pickAndUploadAvatar } from '@/media/avatar/pickAndUploadAvatar';
import { holdPane } from '@/navigation/editors/keptEditors';
import { useKept } from '@/navigation/editors/useKept';
import { markPlace } from '@/navigation/place';
import { loadMyUsername } from '@/people/handles/requests';
import {
  getProfileForEdit,
  ownProfileChanges,
  type ProfileChange,
  setProfile,
} from '@/people/profile/requests';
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
  const [isSaving, setSaving] = useKept(PROFILE_EDITOR, 'isSaving', false);
  /** The photo that is being chosen or uploaded. */
  const [upload, setUpload] = useKept<symbol | null>(PROFILE_EDITOR, 'upload', null);
  const isUploading = upload !== null;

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

  const empty = useEffectEvent(() => setEntries((now) => withProfile(now, {})));
  useEffect(() => {
    if (freshProfile) empty();
  }, [freshProfile]);

  // Judged only once the saved values are drawn: what was entered meanwhile keeps the editor open.
  const [outcome, setOutcome] = useState<ProfileChange>();
  const conclude = useEffectEvent((result: ProfileChange) => {
    const mayBeSaved = result.ok || result.error === 'NETWORK';
    if (mayBeSaved && !isDirty && !isUploading) onDone();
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
      setUpload(null);
      setEntries(withoutChanges);
    },

    async changePhoto() {
      const own = Symbol();
      setUpload(own);
      const logo = await dispatch(pickAndUploadAvatar());
      setUpload((now) => {
        if (now !== own) return now;
        if (logo) edit({ logo, removePhoto: false });
        return null;
      });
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
        setEntries((now) => {
          const next = withSaved(now, changes);
          // With another editor in front, the guard isn't there to let go of the pane.
          if (!isProfileDirty(next.form, next.baseline)) holdPane(PROFILE_EDITOR, null);
          return next;
        });
        if (userId !== null) void dispatch(getUsers([userId]));
      } else if (result.error === 'NETWORK') {
        await recheck(load());
      }
      setSaving(false);
      if (result.ok || isStillHere()) setOutcome(result);
    },
  };
};
