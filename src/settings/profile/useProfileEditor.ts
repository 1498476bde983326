/*
 * Holds the state behind the profile editor: what the server has, what the user changed, and the
 * photo upload. The saved form is built from the loaded profile and the user's avatar in the
 * store; useEntries keeps the changes against it, and buildProfileChanges reduces them to what has
 * to be sent. A save merges what was sent into the local profile and fetches the user again, so
 * that both sources agree with the server. Loads and uploads may overlap with saves, so a counter
 * and a symbol tell outdated answers from current ones.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { loadMyChannels } from '@/channels/requests';
import { keepTrying } from '@/lib/keepTrying';
import { pickAndUploadAvatar } from '@/media/avatar/pickAndUploadAvatar';
import { markPlace } from '@/navigation/place';
import { loadMyUsername } from '@/people/handles/requests';
import {
  getProfileForEdit,
  ownProfileChanges,
  setProfile,
  type ProfileEdit,
} from '@/people/profile/requests';
import { getUsers } from '@/people/requests';
import { selectAuth } from '@/session/selectors';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { useEntries } from '@/ui/useEntries';

import { birthdayToInput } from './birthday';
import { profileErrorText } from './profileErrors';
import { buildProfileChanges, savedForm } from './profileForm';

interface Options {
  /** Nothing is left to be saved. */
  onDone: () => void;
  onError: (title: string, text: string) => void;
}

export const useProfileEditor = ({ onDone, onError }: Options) => {
  const dispatch = useAppDispatch();
  const { userId, phase, freshProfile } = useAppSelector(selectAuth);
  const isOnline = useAppSelector(selectIsConnected) && phase === 'authenticated';
  const user = useAppSelector(({ users }) =>
    userId === null ? undefined : users.entities.get(userId),
  );
  const [profile, keepProfile] = useState<ProfileEdit>({});
  /** The photo that is being chosen or uploaded. */
  const upload = useRef<symbol>(undefined);
  const [isUploading, setUploading] = useState(false);

  // An account that nobody has filled in yet shows none of what it came with.
  const saved = savedForm(freshProfile ? {} : profile, user?.avatar);
  const { form, changes, enter, isSaving, ...entries } = useEntries(saved, () => {
    if (!isUploading) onDone();
  });
  const edit = buildProfileChanges(changes, saved);
  // A birthday that is no date makes edit null. That counts as dirty, so the user can still press
  // save and be told what is wrong.
  const isDirty = !edit || Object.keys(edit).length > 0;

  // Numbers the loads. If load takes turn 1 and a save then raises the counter to 2, the answer to
  // turn 1 is dropped instead of overwriting what was just saved.
  const asked = useRef(0);
  const load = async () => {
    const turn = ++asked.current;
    const answer = await getProfileForEdit();
    // What has been saved or asked for since knows more.
    if (turn !== asked.current) return false;
    if (answer.profile) keepProfile(answer.profile);
    return answer.decided;
  };
  const loadNow = useEffectEvent(load);
  useEffect(() => {
    if (!isOnline) return undefined;
    void dispatch(loadMyUsername());
    void dispatch(loadMyChannels());
    let stopTrying = keepTrying(() => loadNow());
    // A change to the own profile makes the running load outdated, so it is stopped and a new one
    // begins.
    const stopListening = ownProfileChanges.subscribe(() => {
      stopTrying();
      stopTrying = keepTrying(() => loadNow());
    });
    // stopTrying is reassigned above, so this stops the latest attempt, not the first.
    return () => {
      stopTrying();
      stopListening();
    };
  }, [dispatch, isOnline, freshProfile]);

  return {
    form,
    user,
    /** Until the user has chosen one, a new account's own photo isn't shown. */
    photo: changes.avatar ?? (freshProfile ? '' : form.avatar),
    isDirty,
    isSaving,
    isUploading,
    enter,
    revert() {
      // An upload still under way no longer finds its symbol and so can't put its photo into the
      // reverted form.
      upload.current = undefined;
      setUploading(false);
      entries.revert();
    },

    async changePhoto() {
      const own = Symbol();
      upload.current = own;
      setUploading(true);
      const avatar = await dispatch(pickAndUploadAvatar());
      // A later choice or a revert has taken over; the flag for uploading is theirs now and must
      // be left alone.
      if (upload.current !== own) return;
      if (avatar) enter({ avatar });
      setUploading(false);
    },

    async save() {
      if (!edit) return onError('Неверная дата рождения', 'Введите дату в формате ДД.ММ.ГГГГ.');
      if (!isDirty) return onDone();
      const isStillHere = markPlace();
      // Brings '7.3.1990' into the form '07.03.1990', which is also what savedForm makes of the
      // stored day.
      enter({ birthday: birthdayToInput(form.birthday) });
      const outcome = await entries.save(async () => {
        const answer = await dispatch(setProfile(edit));
        if (!answer.ok) return answer;
        asked.current += 1;
        // The edit bears the server's field names, as the profile does, so it can be merged
        // directly; fields that weren't sent keep their values.
        keepProfile((now) => ({ ...now, ...edit }));
        // The photo comes from there.
        if (userId !== null) await dispatch(getUsers([userId]));
        return answer;
      });
      if (outcome.ok) entries.finish();
      else if (isStillHere()) onError('Не удалось сохранить', profileErrorText(outcome));
    },
  };
};
