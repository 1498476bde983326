import type { GalleryAlbum, GalleryAsset } from './gallery.types';

const TRIPS = 'trips';
const HOME = 'home';
const WORK = 'work';

/** What the local server draws, and the album where it lies. */
const SCENES = [
  ['lake-sunset', TRIPS],
  ['cat-on-sill', HOME],
  ['night-city', TRIPS],
  ['tomatoes', HOME],
  ['misty-mountains', TRIPS],
  ['cake', HOME],
  ['sunflowers', TRIPS],
  ['desk-cup', WORK],
  ['sea-sail', TRIPS],
  ['plants', HOME],
  ['fireworks', TRIPS],
  ['whiteboard', WORK],
  ['forest-road', TRIPS],
  ['snow', HOME],
  ['tent', TRIPS],
];
/** Of each scene; after these the gallery begins anew. */
const VARIATIONS = 4;

const sceneOf = (index: number) => SCENES[index % SCENES.length];

const photo = (name: string, width: number, height: number) =>
  `/media/photo/${encodeURIComponent(name)}-${width}x${height}.png`;

const madeUpAsset = (index: number, items: number): GalleryAsset => {
  const [scene] = sceneOf(index);
  const variation = Math.floor(index / SCENES.length) % VARIATIONS;
  const name = variation ? `${scene}:${variation}` : scene;
  const [width, height] = index % 4 === 1 ? [960, 1280] : [1280, 960];
  return {
    id: `made-up-${index}`,
    uri: photo(name, width, height),
    thumbnailUri: photo(name, width / 4, height / 4),
    kind: 'image',
    durationMs: 0,
    fileName: `IMG_${String(items - index).padStart(4, '0')}.png`,
    width,
    height,
  };
};

const range = (items: number) => Array.from({ length: items }, (_, index) => index);

const indicesIn = (album: string | null, items: number) =>
  range(items).filter((index) => album === null || sceneOf(index)[1] === album);

/** The newest first. */
export const madeUpAssets = (album: string | null, items: number) =>
  indicesIn(album, items).map((index) => madeUpAsset(index, items));

export const madeUpAlbums = (items: number): GalleryAlbum[] =>
  [
    { id: HOME, title: 'Дом' },
    { id: TRIPS, title: 'Поездки' },
    { id: WORK, title: 'Работа' },
  ]
    .map((album) => ({ ...album, count: indicesIn(album.id, items).length }))
    .filter(({ count }) => count > 0);
