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

const tooLarge = (kind: LocalAsset['kind']) =>
  `Файл слишком большой (максимум ${Math.round(maxBytesOf(kind) / MEGABYTE)} МБ)`;

/** What to tell the user about a file that is too large. One of unknown size passes: the server will say. */
export const checkAssetSize = ({ kind, size = 0 }: Pick<LocalAsset, 'kind' | 'size'>) =>
  size <= maxBytesOf(kind) ? null : tooLarge(kind);

const PAYLOAD_TOO_LARGE = 413;

/** What a file fails with when the server answers so. `diagnosis` is for the log. */
export const refusedWith = (status: number, kind: LocalAsset['kind'], diagnosis: string) =>
  status === PAYLOAD_TOO_LARGE ? new MediaUserError(tooLarge(kind)) : new Error(diagnosis);

/** How many more can be staged beside those that are. */
export const stagingRoom = (staged: number, cap = config.maxStagedMedia) =>
  Math.max(0, cap - staged);

/** The cap for media of an edited message, which can't become several messages. */
export const editCapacity = () => config.maxMediaPerMessage;
