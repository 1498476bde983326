import type { ProfilePhoto } from '@/people/profile/requests';
import { normalizeImageUri } from '@/ui/format/imageUri';

/** What a header shows of a photo history, the current photo first. */
export const mergeProfilePhotoUris = (
  current: string | null | undefined,
  photos?: readonly ProfilePhoto[] | null,
): string[] => {
  const uris = [current, ...(photos ?? []).map(({ original }) => original)].map(normalizeImageUri);
  return [...new Set(uris.filter((uri) => uri !== null))];
};

/** How the server calls a photo that is shown; `seed` is the address in the record of its owner. */
export const rawProfilePhotoUrl = (
  uri: string,
  photos: readonly ProfilePhoto[] | null | undefined,
  seed: string | null | undefined,
): string | null => {
  const isShown = (address?: string | null) => normalizeImageUri(address) === uri;
  const known = photos?.find(({ original }) => isShown(original))?.original;
  return known ?? (seed && isShown(seed) ? seed : null);
};
