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
] as const;
/** Of each scene; after these the gallery begins anew. */
const VARIATIONS = 4;

/** The server's clips; the first scene of each name is one. */
const CLIPS: Record<string, { durationMs: number; width: number; height: number }> = {
  snow: { durationMs: 6000, width: 640, height: 480 },
  tent: { durationMs: 6000, width: 640, height: 480 },
  fireworks: { durationMs: 5000, width: 360, height: 640 },
};

const sceneOf = (index: number) => SCENES[index % SCENES.length];
const variationOf = (index: number) => Math.floor(index / SCENES.length) % VARIATIONS;
const isClip = (index: number) => variationOf(index) === 0 && sceneOf(index)[0] in CLIPS;

const drawn = (name: string, width: number, height: number) =>
  `/media/photo/${encodeURIComponent(name)}-${width}x${height}.png`;

const facts = (index: number) => {
  const [scene] = sceneOf(index);
  if (isClip(index)) {
    const { durationMs, width, height } = CLIPS[scene];
    const uri = `/media/clip/${scene}.mp4`;
    const thumbnailUri = drawn(scene, width / 2, height / 2);
    return { kind: 'video', uri, thumbnailUri, durationMs, width, height } as const;
  }
  const variation = variationOf(index);
  const name = variation ? `${scene}:${variation}` : scene;
  const [width, height] = index % 4 === 1 ? [960, 1280] : [1280, 960];
  const uri = drawn(name, width, height);
  const thumbnailUri = drawn(name, width / 4, height / 4);
  return { kind: 'image', uri, thumbnailUri, durationMs: 0, width, height } as const;
};

export const madeUpAsset = (index: number): GalleryAsset => {
  const asset = facts(index);
  const fileName = asset.kind === 'video' ? `VID_${index}.mp4` : `IMG_${index}.png`;
  return { id: `made-up-${index}`, fileName, ...asset };
};

/** Which of so many lie in the album, or in any; the newest first. */
export const madeUpIndices = (album: string | null, items: number, allowVideo = true) =>
  Array.from({ length: items }, (_, index) => index).filter(
    (index) => (album === null || sceneOf(index)[1] === album) && (allowVideo || !isClip(index)),
  );

const countIn = (album: string, items: number) => {
  const places = SCENES.flatMap(([, home], place) => (home === album ? place : []));
  const rounds = places.map((place) => Math.ceil((items - place) / SCENES.length));
  return rounds.reduce((sum, count) => sum + Math.max(0, count), 0);
};

export const madeUpAlbums = (items: number): GalleryAlbum[] =>
  [
    { id: HOME, title: 'Дом' },
    { id: TRIPS, title: 'Поездки' },
    { id: WORK, title: 'Работа' },
  ]
    .map((album) => ({ ...album, count: countIn(album.id, items) }))
    .filter(({ count }) => count > 0);
