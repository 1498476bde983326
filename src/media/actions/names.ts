/*
 * Derives a file name for the cache and a MIME type for sharing from an address, both by its
 * ending without the query.
 */
import type { MediaItem } from '../mediaItem';

type Kind = MediaItem['type'];

const lastSegment = (address: string) => address.split('?')[0].split('.').at(-1)!.toLowerCase();

const extensionOf = (type: Kind, address: string) => {
  const segment = lastSegment(address);
  if (/^[a-z0-9]{2,4}$/.test(segment)) return segment;
  return type === 'video' ? 'mp4' : 'jpg';
};

/** The same short name for the same address, with its query: another one may name another file. */
export const cacheFileName = (type: Kind, address: string) => {
  let hash = 5381;
  // Math.imul keeps the product within 32 bits. The result may be negative, so the shift below
  // makes it unsigned before it is written out.
  for (let i = 0; i < address.length; i++) hash = Math.imul(hash, 33) ^ address.charCodeAt(i);
  return `zl-${(hash >>> 0).toString(36)}.${extensionOf(type, address)}`;
};

const MIME_TYPES: Record<Kind, Partial<Record<string, string>>> = {
  video: { mov: 'video/quicktime' },
  image: { png: 'image/png', gif: 'image/gif', webp: 'image/webp' },
};

/**
 * Endings not listed get the kind's default: /1.webm gives video/mp4.
 */
export const mimeTypeOf = (type: Kind, address: string) =>
  MIME_TYPES[type][lastSegment(address)] ?? (type === 'video' ? 'video/mp4' : 'image/jpeg');
