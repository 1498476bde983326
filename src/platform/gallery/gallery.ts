import { getAlbumsAsync, getAssetsAsync, type Asset } from 'expo-media-library/legacy';

import type { AssetPage, GalleryAlbum, GalleryAsset } from './gallery.types';

/** The library gives bare paths, whose "#", "?" and "%" would mean something else in an address. */
const addressOf = (uri: string) =>
  uri.startsWith('file://') ? uri.split('/').map(encodePart).join('/') : uri;

const encodePart = (part: string, place: number) => (place ? encodeURIComponent(part) : part);

const toGalleryAsset = ({
  id,
  uri,
  mediaType,
  duration,
  filename,
  width,
  height,
}: Asset): GalleryAsset => ({
  id,
  uri: addressOf(uri),
  kind: mediaType === 'video' ? 'video' : 'image',
  durationMs: Math.round((duration || 0) * 1000),
  ...(filename && { fileName: filename }),
  ...(width && { width }),
  ...(height && { height }),
  // Told by its name alone, a video without a usual extension would be taken for a broken photo.
  ...(mediaType === 'video' && { thumbnailUri: `content://media/external/video/media/${id}` }),
});

/** The newest first, by their last change: what other apps have saved has no date of taking. */
export const fetchRecentAssets = async (
  first: number,
  allowVideo: boolean,
  album: string | null = null,
  after?: string,
): Promise<AssetPage> => {
  const page = await getAssetsAsync({
    first,
    mediaType: allowVideo ? ['photo', 'video'] : ['photo'],
    sortBy: [
      ['modificationTime', false],
      // Their numbers, for those of the same second.
      ['default', false],
    ],
    ...(album !== null && { album }),
    ...(after && { after }),
  });
  return {
    assets: page.assets.map(toGalleryAsset),
    endCursor: (page.hasNextPage && page.endCursor) || null,
  };
};

export const readAlbums = async (): Promise<GalleryAlbum[]> => {
  const albums = await getAlbumsAsync({ includeSmartAlbums: true });
  return albums
    .filter(({ assetCount }) => assetCount > 0)
    .map(({ id, title, assetCount }) => ({ id, title, count: assetCount }));
};

/** The address under which the asset can be uploaded. */
export const fileOfAsset = async ({ uri }: GalleryAsset) => uri;
