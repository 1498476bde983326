import { chooseFiles, chosenAssets } from './computerFiles';
import type { AssetPage, GalleryAlbum, GalleryAsset } from './gallery.types';
import { madeUpAlbums, madeUpAsset, madeUpIndices } from './madeUpAssets';
import { phone } from './madeUpPhone';
import { blobAt, keepBlob } from '../files/blobFiles';

/** Opening it asks for files of the computer; they then lie in it, and among the recent ones. */
const COMPUTER: GalleryAlbum = { id: 'computer', title: 'С компьютера…', count: 0 };

export const fetchRecentAssets = async (
  first: number,
  allowVideo: boolean,
  album: string | null = null,
  after?: string,
): Promise<AssetPage> => {
  await phone().beforeRead?.('assets', album);
  if (album === COMPUTER.id && !after) await chooseFiles(allowVideo);
  const isChosenHere = album === null || album === COMPUTER.id;
  const chosen = chosenAssets().filter(
    ({ kind }) => isChosenHere && (allowVideo || kind === 'image'),
  );
  const all = [...chosen, ...madeUpIndices(album, phone().items, allowVideo)];
  const start = Number(after ?? 0);
  const end = start + first;
  return {
    assets: all
      .slice(start, end)
      .map((asset) => (typeof asset === 'number' ? madeUpAsset(asset) : asset)),
    endCursor: end < all.length ? String(end) : null,
  };
};

export const readAlbums = async (): Promise<GalleryAlbum[]> => {
  await phone().beforeRead?.('albums');
  return [...madeUpAlbums(phone().items), COMPUTER];
};

/** A file of its own each time: whoever uploads it lets go of its address afterwards. */
export const fileOfAsset = async ({ id, uri }: GalleryAsset) => {
  await phone().beforeRead?.('file', id);
  return keepBlob(await blobAt(uri));
};
