/*
 * Decides whether a text can be sent or saved, and words the notice for one that is too long. Both
 * rest on excessOf, so a limited edit is blocked by the same count that its notice shows.
 */
import { lruMemoize } from '@reduxjs/toolkit';

import { draftSendState, editMediaReady } from '@/media/uploads/rules';
import type { UploadItem } from '@/media/uploads/types';
import { MESSAGE_TEXT_MAX, partCount } from '@/messages/splitMessage';

import { parseMarkdown } from '../markup/parseMarkdown';

export interface SendFacts {
  staged: readonly UploadItem[];
  isEditing: boolean;
  editAllowsEmpty: boolean;
  forwarding: boolean;
  /** Comments may be of any length. */
  isLimited: boolean;
}

/**
 * Spaces and line breaks alone are no text.
 */
const hasText = (text: string) => /\S/.test(text);

/** As it will be sent. Markers count only where there may be too much without them. */
const measured = lruMemoize((text: string) => {
  const trimmed = text.trim();
  return trimmed.length > MESSAGE_TEXT_MAX ? parseMarkdown(trimmed).text : trimmed;
});

/**
 * The raw length is looked at first, which spares a text that fits the trimming and parsing on
 * each key.
 */
const excessOf = (text: string) =>
  text.length > MESSAGE_TEXT_MAX ? Math.max(0, measured(text).length - MESSAGE_TEXT_MAX) : 0;

/** A long message goes out in parts; an edit can't. */
export const lengthNotice = (text: string, isEditing: boolean) => {
  const excess = excessOf(text);
  if (!excess) return null;
  return isEditing
    ? `Слишком длинно: −${excess}`
    : `Будет отправлено сообщениями: ${partCount(measured(text))}`;
};

/**
 * Length blocks only a limited edit, as a message can go out in parts. An edit is shown even when
 * it is empty.
 */
export const sendState = (text: string, facts: SendFacts) => {
  const { staged, isEditing, editAllowsEmpty, forwarding, isLimited } = facts;
  const isWritten = hasText(text);
  if (isEditing) {
    const isFilled = isWritten || staged.length > 0 || editAllowsEmpty;
    const isTooLong = isLimited && excessOf(text) > 0;
    return { isShown: true, isAllowed: isFilled && editMediaReady(staged) && !isTooLong };
  }
  // blocking outweighs the rest: a written text waits too while the staged media hold it back.
  const { canSendMedia, blocking } = draftSendState(staged);
  return {
    isShown: isWritten || staged.length > 0 || forwarding,
    isAllowed: (isWritten || canSendMedia || forwarding) && !blocking,
  };
};
