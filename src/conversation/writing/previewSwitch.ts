import { decodeEntities } from '@/messages/decodeEntities';
import { firstLink, toExternalUrl } from '@/messages/text/links';
import type { ChatKey } from '@/store/chatKey';
import { createAppSelector } from '@/store/createAppSelector';
import type { RootState } from '@/store/types';

import { type LinkChoice, NOTHING_WRITTEN } from './slice';

/** The link card of the message being written. A switch holds only for the address it was made for. */
interface PreviewSwitch extends LinkChoice {
  /** The first link in the text. */
  url: string | null;
  /** The message being edited was sent without its card. */
  savedOff?: boolean;
}

/** The composer keeps the chat's draft equal to what it shows. */
const writtenText = ({ drafts, writing }: RootState, key: ChatKey) =>
  (writing.byChat[key]?.edit ?? drafts.byChat[key])?.text ?? '';

export const selectPreviewSwitch = (key: ChatKey) =>
  createAppSelector(
    [(state) => writtenText(state, key), ({ writing }) => writing.byChat[key] ?? NOTHING_WRITTEN],
    (text, { edit, link }): PreviewSwitch => {
      const address = firstLink(decodeEntities(text));
      const url = address && toExternalUrl(address);
      return { url, ...(edit ?? { link }).link, savedOff: edit?.message.noPreview === true };
    },
  );

export const previewEnabled = ({ url, turnedOffFor, turnedOnFor, savedOff }: PreviewSwitch) => {
  if (url === null) return true;
  if (turnedOffFor === url) return false;
  return turnedOnFor === url || !savedOff;
};

/** Null: the composer has no bar to show. */
export const previewBarState = (state: PreviewSwitch, hasPreview: boolean) =>
  state.url !== null && hasPreview ? { off: !previewEnabled(state) } : null;
