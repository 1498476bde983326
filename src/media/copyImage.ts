/*
 * Copies a photo's picture to the clipboard and reports the outcome as a word instead of throwing.
 */
import { warnBg } from '@/lib/warnBg';
import type { BoxMedia } from '@/messages/types';
import { copyPicture } from '@/platform/pictureClipboard';
import { normalizeImageUri } from '@/ui/format/imageUri';

/** Puts a photo on the clipboard as a picture. */
export const copyImage = async ({
  type,
  url,
}: Pick<BoxMedia, 'type' | 'url'>): Promise<'ok' | 'unsupported' | 'error'> => {
  // False for anything but an image; an address that normalizes to nothing ends as `unsupported`
  // too.
  const address = type === 'image' && normalizeImageUri(url);
  if (!address) return 'unsupported';
  try {
    // Awaited here so that a rejection reaches the `catch`.
    await copyPicture(address);
    return 'ok';
  } catch (error) {
    warnBg('mediaActions:copyImage', error);
    return 'error';
  }
};
