import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { pickAndUploadAvatar } from '@/media/avatar/pickAndUploadAvatar';
import { markPlace } from '@/navigation/place';
import { channelHandleErrorText } from '@/people/handles/rules';
import { useHandleAvailability } from '@/people/handles/useHandleAvailability';
import { useAppDispatch } from '@/store/hooks';
import { useKeyboardSafeSheet } from '@/ui/sheet';

import { deleteChannel, editChannel, setChannelHandle } from '../requests';
import type { Channel } from '../types';
import { changesIn, savedForm, withoutSaved, type Entries } from './channelForm';

const NOTHING: Entries = {};

interface Options {
  channelId: number;
  /** Missing until it is known. */
  channel?: Channel;
  /** Nothing is left to be saved. */
  onDone: () => void;
}

/** What a channel's settings hold and do. Text, photo and handle are saved each by itself. */
export const useChannelEditor = ({ channelId, channel, onDone }: Options) => {
  const dispatch = useAppDispatch();
  const showSheet = useKeyboardSafeSheet();
  const [entries, setEntries] = useState(NOTHING);
  const [isSaving, setSaving] = useState(false);
  const [isPhotoBusy, setPhotoBusy] = useState(false);
  const handle = useChannelHandle(channelId, channel?.handle ?? '');

  const saved = savedForm(channel);
  const form = { ...saved, ...entries };
  const changes = changesIn(entries, saved);
  const isDirty = Object.keys(changes).length > 0;

  // Asked only once the saved values are drawn: what was entered meanwhile keeps the editor open.
  const [saves, setSaves] = useState(0);
  const finish = useEffectEvent(() => {
    if (!isDirty) onDone();
  });
  useEffect(() => {
    if (saves) finish();
  }, [saves]);

  return {
    form,
    handle,
    isSaving,
    isPhotoBusy,
    canSave: !!channel && !!form.title.trim(),

    enter(fields: Entries) {
      setEntries((now) => {
        const next = { ...now, ...fields };
        // What is changed back counts as untouched, but not before it is known what is saved.
        return isSaving ? next : withoutSaved(next, saved);
      });
    },

    async save() {
      if (!isDirty) return onDone();
      setSaving(true);
      const { ok } = await dispatch(editChannel(channelId, changes));
      setSaving(false);
      if (!ok) return;
      setEntries((now) => withoutSaved(now, entries));
      setSaves((count) => count + 1);
    },

    /** The channel gets it at once, also when the user leaves the editor meanwhile. */
    async changePhoto() {
      setPhotoBusy(true);
      const avatar = await dispatch(pickAndUploadAvatar());
      if (avatar) await dispatch(editChannel(channelId, { avatar }));
      setPhotoBusy(false);
    },

    async remove() {
      const isStillHere = markPlace();
      const { ok } = await dispatch(deleteChannel(channelId));
      if (!ok && isStillHere()) showSheet('Не удалось удалить канал');
    },
  };
};

const useChannelHandle = (channelId: number, present: string) => {
  const dispatch = useAppDispatch();
  const showSheet = useKeyboardSafeSheet();
  const { reset, ...field } = useHandleAvailability('channel', present);
  const [isSaving, setSaving] = useState(false);

  const earlier = useRef(present);
  const follow = useEffectEvent(() => {
    if (field.value === earlier.current) reset(present);
    earlier.current = present;
  });
  useEffect(() => follow(), [present]);

  return {
    ...field,
    isSaving,
    async save() {
      const isStillHere = markPlace();
      setSaving(true);
      const answer = await dispatch(setChannelHandle(channelId, field.value));
      setSaving(false);
      if (answer.ok) reset(answer.handle);
      else if (isStillHere()) {
        showSheet('Не удалось сохранить имя', channelHandleErrorText(answer.code));
      }
    },
  };
};
