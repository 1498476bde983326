import { isPositiveFinite } from '@/lib/numbers';

import type { LocalAsset } from './uploads/assets';

/** What the gallery and the camera deliver. */
export interface PickedAsset {
  uri: string;
  type: 'image' | 'video';
  mimeType?: string;
  fileName?: string;
  /** In bytes. */
  fileSize?: number | null;
  width?: number | null;
  height?: number | null;
  /** The app made this file itself. */
  ownedCopy?: boolean;
}

const nameOf = ({ uri, type, fileName }: PickedAsset) => {
  if (fileName) return fileName;
  const last = uri.split(/[/\\?#]+/).findLast(Boolean);
  if (last?.includes('.')) return last;
  return type === 'video' ? 'video.mp4' : 'photo.jpg';
};

const mimeOf = ({ type, mimeType }: PickedAsset, name: string) => {
  if (mimeType) return mimeType;
  if (type === 'video') return 'video/mp4';
  const extension = /\.([a-z0-9]+)$/i.exec(name)?.[1].toLowerCase();
  // Named as what it may be, a picture that the server wouldn't take is converted before it is sent.
  const isTaken = !extension || ['jpg', 'jpeg', 'png'].includes(extension);
  return isTaken ? 'image/jpeg' : `image/${extension}`;
};

const sizeOf = ({ width, height }: PickedAsset) => {
  return isPositiveFinite(width) && isPositiveFinite(height) ? { width, height } : {};
};

const toAsset = (picked: PickedAsset): LocalAsset => {
  const name = nameOf(picked);
  return {
    uri: picked.uri,
    kind: picked.type === 'video' ? 'video' : 'image',
    name,
    mime: mimeOf(picked, name),
    ...(typeof picked.fileSize === 'number' && { size: picked.fileSize }),
    ...sizeOf(picked),
    ...(picked.ownedCopy && { ownedCopy: true }),
  };
};

/** What was picked, ready to be staged. */
export const pickedToAssets = (picked: readonly PickedAsset[]) => picked.map(toAsset);
