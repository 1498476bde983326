import type { Size } from '@/lib/geometry';
import { isPositiveFinite } from '@/lib/numbers';
import type { PickedAsset } from '@/media/picked';

/** A photo or video that waits for the user's decision. */
export interface CapturedMedia {
  kind: 'image' | 'video';
  uri: string;
  dims?: Size;
  /** In bytes; only a video's is known. */
  size?: number;
}

export const capturedToPicked = ({ kind, uri, size, dims }: CapturedMedia): PickedAsset => ({
  uri,
  type: kind,
  mimeType: kind === 'video' ? 'video/mp4' : 'image/jpeg',
  fileSize: size ?? null,
  width: dims?.width ?? null,
  height: dims?.height ?? null,
});

/** A limit of 0 is none. */
export const reachedVideoCap = (elapsedMs: number, capMs: number) =>
  capMs > 0 && elapsedMs >= capMs;

/** As the photo is shown. The sensor lies on its side in a phone, and the EXIF orientation turns its picture. */
export const capturedPhotoDims = (
  width: number,
  height: number,
  orientation = 1,
): Size | undefined => {
  if (!isPositiveFinite(width) || !isPositiveFinite(height)) return undefined;
  const isQuarterTurn = orientation >= 5 && orientation <= 8;
  return isQuarterTurn ? { width: height, height: width } : { width, height };
};
