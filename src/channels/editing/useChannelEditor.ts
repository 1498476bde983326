/*
 * Holds the state behind a channel's settings screen and sends its changes. Text fields live in
 * useEntries and the handle in useChannelHandle; both take the stored channel as their base, so a
 * reload reaches whatever the user hasn't changed. save sends the two in parallel and finishes
 * only if both succeed. Photo and deletion go their own way, outside that save.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { pickAndUploadAvatar } from '@/media/avatar/pickAndUploadAvatar';
import { markPlace } from '@/navigation/place';
import { channelHandleErrorText } from '@/people/handles/rules';
import { useHandleAvailability } from '@/people/handles/useHandleAvailability';
import { useAppDispatch } from '@/store/hooks';
import { untilLogout } from '@/store/sameSession';
import { useKeyboardSafeSheet } from '@/ui/sheet';
import { useEntries } from '@/ui/useEntries';
import { useOneAtATime } from '@/ui/useOneAtATime';

import { deleteChannel, editChannel, setChannelHandle } from '../requests';
import type { Channel } from '../types';

/**
 * Stands in for the answer of a part without changes, so that it counts as a success in save.
 */
const NOTHING_TO_DO = { ok: true };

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
  const [isPhotoBusy, setPhotoBusy] = useState(false);
  const handle = useChannelHandle(channelId, channel?.handle ?? '');
  const { title = '', description = '', commentsAllowed = true } = channel ?? {};
  const entries = useEntries({ title, description, commentsAllowed }, () => {
    // A handle that is typed but not yet saved keeps the editor open, even when the text is done.
    if (!handle.isNew) onDone();
  });
  const { form, changes, isDirty, enter } = entries;

  const [save, isSaving] = useOneAtATime(async () => {
    // Neither request waits for or undoes the other. With the title accepted and the handle
    // refused, the title stays saved, but finish is skipped and the editor remains open.
    const results = await Promise.all([
      isDirty ? entries.save(() => dispatch(editChannel(channelId, changes))) : NOTHING_TO_DO,
      handle.isNew ? handle.save() : NOTHING_TO_DO,
    ]);
    if (results.every(({ ok }) => ok)) entries.finish();
  });

  return {
    form,
    handle,
    isSaving,
    isPhotoBusy,
    canSave: !!channel && !!form.title.trim(),
    enter,
    save,

    /** The channel gets it at once, also when the user leaves the editor meanwhile. */
    async changePhoto() {
      setPhotoBusy(true);
      const avatar = await dispatch(pickAndUploadAvatar());
      if (avatar) await dispatch(editChannel(channelId, { avatar }));
      setPhotoBusy(false);
    },

    /** Whoever has gone on meanwhile takes the channel for deleted. */
    async remove() {
      // Taken before the request, so that a failure arriving after a logout isn't shown to whoever
      // uses the app next.
      const isSameSession = untilLogout();
      const { ok } = await dispatch(deleteChannel(channelId));
      if (!ok && isSameSession()) showSheet('Не удалось удалить канал');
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
    // A field that still equals the previous stored handle hasn't been edited. With "cactus"
    // stored and shown, a change to "plusch" moves the field along; had the user typed "ivy", that
    // would stay. earlier must be updated after this comparison, or it would compare with the new
    // handle.
    if (field.value === earlier.current) reset(present);
    earlier.current = present;
  });
  // As an effect event, follow reads the latest field without being a dependency, so it runs when
  // the stored handle changes and not on each keystroke.
  useEffect(() => follow(), [present]);

  const send = async () => {
    // Marked before the request: a refusal that comes after the user has moved on is not shown.
    const isStillHere = markPlace();
    const tell = (error: string) => showSheet('Не удалось сохранить имя', error);
    if (field.localError) {
      tell(field.localError);
      return { ok: false };
    }
    setSaving(true);
    const answer = await dispatch(setChannelHandle(channelId, field.value));
    setSaving(false);
    // The field takes the handle from the answer, not the typed text, as its new base.
    if (answer.ok) reset(answer.handle);
    else if (isStillHere()) tell(channelHandleErrorText(answer.code));
    return answer;
  };
  // The running save, if there is one. A second caller gets the same promise and thus the same
  // answer; it is cleared after success and failure alike, so a retry sends a new request.
  const underWay = useRef<Promise<{ ok: boolean }>>(undefined);

  return {
    ...field,
    isSaving,
    /** A name can be changed, but not taken away. */
    isNew: field.dirty && field.value !== '',
    /** Two buttons lead here, and a failure is told once. */
    save: () => (underWay.current ??= send().finally(() => (underWay.current = undefined))),
  };
};
