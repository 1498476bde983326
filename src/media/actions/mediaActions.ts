/** What can be done with a photo or video outside of the app. None of these ever fails by an exception. */
import { warnBg } from '@/lib/warnBg';
import { downloadOnce } from '@/platform/files/downloads';
import { toJpeg } from '@/platform/files/jpeg';
import { fileInfo } from '@/platform/files/localFiles';
import { canShareFiles, shareFile } from '@/platform/files/shareFile';
import { mayAddToGallery, saveToGallery } from '@/platform/gallery/saveToGallery';
import { copyPicture } from '@/platform/pictureClipboard';
import { untilLogout } from '@/store/sameSession';
import { normalizeImageUri } from '@/ui/format/imageUri';

import type { MediaItem } from '../mediaItem';
import { cacheFileName, mimeTypeOf } from './names';
import { discardOwnCopy, newFile } from '../uploads/assets';

/** `unsupported`: there is nothing to act on, or nothing to do it with. */
export type ActionResult = 'ok' | 'denied' | 'unsupported' | 'error';

type Item = Pick<MediaItem, 'type' | 'url' | 'localUri'>;

interface Source {
  type: Item['type'];
  /** The sender's own file. */
  local?: string;
  /** The server's copy. */
  address: string | null;
  /** Whoever began the action is still signed in. */
  isWanted: () => boolean;
}

const JPEG_QUALITY = 0.9;

const IS_REMOTE = /^(https?:\/)?\//i;

/** Only `localUri` names a file of this device. A `url` that does so may have been written to get hold of it. */
const sourceOf = ({ type, url, localUri }: Item): Source | null => {
  const normalized = normalizeImageUri(url);
  const address = normalized && IS_REMOTE.test(normalized) ? normalized : null;
  return localUri || address ? { type, local: localUri, address, isWanted: untilLogout() } : null;
};

const toLocalUri = async ({ type, local, address, isWanted }: Source) => {
  if (!isWanted()) throw new Error('The user has logged out');
  if (local && (await fileInfo(local)).exists) return local;
  if (!address) throw new Error('The file is gone');
  return newFile(downloadOnce(address, cacheFileName(type, address)));
};

/** The copy is there only for `act`. */
const withJpeg = async (source: Source, act: (jpeg: Promise<string>) => Promise<unknown>) => {
  const jpeg = toLocalUri(source).then((uri) => toJpeg(uri, JPEG_QUALITY));
  try {
    await act(jpeg);
  } finally {
    void jpeg.then(discardOwnCopy, () => {});
  }
};

const saveOne = async (source: Source) => {
  if (source.type === 'video') return saveToGallery(await toLocalUri(source), 'video.mp4');
  return withJpeg(source, async (jpeg) => saveToGallery(await jpeg, 'photo.jpg'));
};

const failed = (action: string, error: unknown): ActionResult => {
  warnBg(`mediaActions:${action}`, error);
  return 'error';
};

export const saveMedia = async (item: Item): Promise<ActionResult> => {
  const source = sourceOf(item);
  if (!source) return 'unsupported';
  try {
    if (!(await mayAddToGallery())) return 'denied';
    await saveOne(source);
    return 'ok';
  } catch (error) {
    return failed('save', error);
  }
};

/** One after the other. Those that fail keep none of the others. */
export const saveAll = async (items: readonly Item[]): Promise<ActionResult> => {
  const sources = items.map(sourceOf).filter((source) => source !== null);
  if (!sources.length) return 'unsupported';
  try {
    if (!(await mayAddToGallery())) return 'denied';
  } catch (error) {
    return failed('saveAll', error);
  }
  let result: ActionResult = 'error';
  for (const source of sources) {
    try {
      await saveOne(source);
      result = 'ok';
    } catch (error) {
      failed('saveAll:item', error);
    }
  }
  return result;
};

/** Unless the user has gone elsewhere while the file was being loaded. */
export const shareMedia = async (
  item: Item,
  isWanted: () => boolean = () => true,
): Promise<ActionResult> => {
  const source = sourceOf(item);
  if (!source) return 'unsupported';
  try {
    if (!(await canShareFiles())) return 'unsupported';
    const uri = await toLocalUri(source);
    const mimeType = mimeTypeOf(source.type, uri);
    if (isWanted()) await shareFile(uri, { title: 'Поделиться', mimeType });
    return 'ok';
  } catch (error) {
    return failed('share', error);
  }
};

export const copyImage = async (item: Item): Promise<ActionResult> => {
  const source = item.type === 'image' && sourceOf(item);
  if (!source) return 'unsupported';
  try {
    await withJpeg(source, copyPicture);
    return 'ok';
  } catch (error) {
    return failed('copyImage', error);
  }
};
