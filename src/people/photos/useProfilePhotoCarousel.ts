/*
 * Merges the current photo with the history and lays the user's unconfirmed changes over the
 * result. Setting or deleting a photo changes the local state at once, then sends the request, and
 * takes the change back if it fails. That state is tied to one owner, so a late answer can't alter
 * the photos of the next one. A ref keeps a second change from starting while the main photo of
 * the same owner is being replaced.
 */
import { useRef, useState } from 'react';

import type { PhotoTarget, ProfilePhoto } from '@/people/profile/requests';
import { useAppDispatch } from '@/store/hooks';
import { untilLogout } from '@/store/sameSession';
import { useActionSheet } from '@/ui/sheet';
import { confirmButtons } from '@/ui/sheet/buttons';

import { deletePhoto, setMainPhoto, type Deletion } from './changePhotos';
import { mergeProfilePhotoUris, rawProfilePhotoUrl } from './photoAddresses';

export interface CarouselProps extends PhotoTarget {
  canEdit: boolean;
  /** Normalised. Without one nothing is shown, whatever the history holds. */
  currentPhoto: string | null | undefined;
  /** What `currentPhoto` was normalised from. */
  seedRaw: string | null | undefined;
  /** Nothing while the history isn't known. */
  photos: readonly ProfilePhoto[] | null | undefined;
}

/** What the user has changed before the records tell the same. */
interface Changes {
  /**
   * The target type is part of this key, so a user and a room with the same number stay apart:
   * `user:5` and `room:5`.
   */
  owner: string;
  /**
   * Shown addresses, not raw ones; they are compared with the merged list.
   */
  hidden: readonly string[];
  /** Comes first until the record has another photo than `before`. */
  main: { uri: string; before: string | null | undefined } | null;
}

const DELETION_FAILED = ['Не удалось', 'Не получилось удалить фото. Попробуйте ещё раз.'] as const;

/**
 * Null means that no sheet is shown: the photo has already gone from the screen.
 */
const NEWS: Record<Deletion, readonly [title: string, message: string] | null> = {
  deleted: null,
  failed: DELETION_FAILED,
  left: [
    'Фото осталось в истории',
    'Аватар сменён на предыдущее, но убрать это фото из истории не удалось.',
  ],
};

/** The photos of a person or a group for the header, and what their owner can do with them. */
export function useProfilePhotoCarousel(props: CarouselProps) {
  const { targetType, id, canEdit, currentPhoto, seedRaw, photos } = props;
  const dispatch = useAppDispatch();
  const showSheet = useActionSheet();
  const owner = `${targetType}:${id}`;
  const target = { targetType, id };
  const [changes, setChanges] = useState<Changes>({ owner, hidden: [], main: null });
  /** Whose main photo is being changed. */
  const busy = useRef<string>(null);

  // Setting state during render makes React render again before anything is drawn, so the changes
  // of the last owner never show. Each branch makes its own condition false, which ends the
  // repetition.
  if (changes.owner !== owner) setChanges({ owner, hidden: [], main: null });
  else if (changes.main && changes.main.before !== currentPhoto) {
    setChanges({ ...changes, main: null });
  }

  /** Not when the header has gone on to somebody else. */
  const change = (next: (before: Changes) => Partial<Changes>) =>
    setChanges((before) => (before.owner === owner ? { ...before, ...next(before) } : before));

  // With b chosen over a and a history of a, b, c, the list is b, a, c; if a is hidden, b, c.
  const main = changes.main?.uri ?? currentPhoto;
  const photoUris = main
    ? mergeProfilePhotoUris(main, photos).filter((uri) => !changes.hidden.includes(uri))
    : [];

  const onSetMainPhoto = async (uri: string) => {
    const url = rawProfilePhotoUrl(uri, photos, seedRaw);
    // The ref changes at once, unlike state, so a second tap before the next render is stopped
    // too.
    if (!url || busy.current === owner) return;
    busy.current = owner;
    change(() => ({ main: { uri, before: currentPhoto } }));
    const isSameSession = untilLogout();
    const isSet = await dispatch(setMainPhoto(target, url));
    // By now another owner may hold the mark, which must not be cleared for them.
    if (busy.current === owner) busy.current = null;
    if (isSet || !isSameSession()) return;
    change(() => ({ main: null }));
    showSheet('Не удалось', 'Не получилось сделать фото главным. Попробуйте ещё раз.');
  };

  // Deleting a photo that isn't the main one leaves no mark, so several such deletions can run
  // side by side.
  const remove = async (uri: string, isMain: boolean) => {
    if (busy.current === owner) return;
    if (isMain) busy.current = owner;
    const setHidden = (isHidden: boolean) =>
      change(({ hidden, main: chosen }) => ({
        hidden: isHidden ? [...hidden, uri] : hidden.filter((one) => one !== uri),
        main: chosen?.uri === uri ? null : chosen,
      }));
    const isSameSession = untilLogout();
    const shown = { isMain, photos, seedRaw, hidden: changes.hidden };
    const news = NEWS[await dispatch(deletePhoto(target, uri, shown, setHidden))];
    // The mark goes before the sheet is shown, so the user can try again at once.
    if (isMain && busy.current === owner) busy.current = null;
    if (news && isSameSession()) showSheet(...news);
  };

  const onDeletePhoto = (uri: string) => {
    // Decided when the question is asked, so the deletion does what the sheet has said even if the
    // order changes meanwhile.
    const isMain = photoUris[0] === uri;
    showSheet(
      isMain ? 'Удалить текущее фото?' : 'Удалить фото?',
      isMain
        ? 'Аватар сменится на предыдущее фото из истории.'
        : 'Фото будет удалено из истории профиля.',
      confirmButtons('Удалить', () => void remove(uri, isMain)),
    );
  };

  return canEdit ? { photoUris, onSetMainPhoto, onDeletePhoto } : { photoUris };
}
