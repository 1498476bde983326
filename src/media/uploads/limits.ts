/** How much may be picked and sent. */
import { config } from '@/lib/config';

import type { LocalAsset } from './assets';

/** The photo server takes these as they are. */
export const ACCEPTED_IMAGE_MIME: ReadonlySet<string> = new Set([
  'image/jpeg',
  'image/jpg',
  'image/png',
]);

/** Its message is for the user. */
export class MediaUserError extends Error {
  override name = 'MediaUserError';
}

const MEGABYTE = 1024 * 1024;

const maxBytesOf = (kind: LocalAsset['kind']) => {
  if (kind === 'video') return config.maxVideoBytes;
  return kind === 'image' ? config.maxImageBytes : config.maxAudioBytes;
};

/** What to tell the user about a file that is too large. One of unknown size passes. */
export const checkAssetSize = ({ kind, size = 0 }: Pick<LocalAsset, 'kind' | 'size'>) => {
  const limit = maxBytesOf(kind);
  if (size <= limit) return null;
  return `Файл слишком большой (максимум ${Math.round(limit / MEGABYTE)} МБ)`;
};

/** How many more can be staged beside those that are. */
export const stagingRoom = (staged: number, cap = config.maxStagedMedia) =>
  Math.max(0, cap - staged);

/** The cap for media of an edited message, which can't become several messages. */
export const editCapacity = () => config.maxMediaPerMessage;
