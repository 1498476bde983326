/*
 * Cuts a part out of a clip in the browser: the blob behind the address goes through the library,
 * and the result gets an address of its own.
 */
import type { Trimmed, TrimKind } from './trimMedia';
import { blobAt, keepBlob } from '../files/blobFiles';

const loadLibrary = () => import('./cutMp4');

export const prepareTrimming = () => void loadLibrary().catch(() => {});

export const trimMedia = async (
  uri: string,
  startMs: number,
  endMs: number,
  kind: TrimKind,
): Promise<Trimmed> => {
  const { cutMp4, BlobSource } = await loadLibrary();
  const bytes = await cutMp4(new BlobSource(await blobAt(uri)), startMs, endMs);
  const type = kind === 'audio' ? 'audio/mp4' : 'video/mp4';
  const trimmed = keepBlob(new Blob([bytes], { type }));
  // The length is what was asked for, not measured: 1500 to 4000 gives 2500.
  return { uri: trimmed, durationMs: endMs - startMs, size: bytes.length };
};
