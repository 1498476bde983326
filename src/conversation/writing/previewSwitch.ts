import { decodeEntities } from '@/messages/decodeEntities';
import { firstLink, toExternalUrl } from '@/messages/text/links';
import type { Message } from '@/messages/types';

/** The link card of the message being written. A switch holds only for the address it was made for. */
export interface PreviewSwitch {
  /** The first link in the text. */
  url: string | null;
  turnedOffFor: string | null;
  turnedOnFor: string | null;
  /** The message being edited was sent without its card. */
  savedOff?: boolean;
}

export const previewSwitch = (
  text: string,
  editing: Message | null,
  { turnedOffFor, turnedOnFor }: Pick<PreviewSwitch, 'turnedOffFor' | 'turnedOnFor'>,
): PreviewSwitch => {
  const link = firstLink(decodeEntities(text));
  const url = link && toExternalUrl(link);
  return { url, turnedOffFor, turnedOnFor, savedOff: editing?.noPreview === true };
};

export const previewEnabled = ({ url, turnedOffFor, turnedOnFor, savedOff }: PreviewSwitch) => {
  if (url === null) return true;
  if (turnedOffFor === url) return false;
  return turnedOnFor === url || !savedOff;
};

/** Null: the composer has no bar to show. */
export const previewBarState = (state: PreviewSwitch, hasPreview: boolean) =>
  state.url !== null && hasPreview ? { off: !previewEnabled(state) } : null;
