/** Where each participant stands on the stage, whatever it shows: tiles move and are never made anew. */
import type { Point, Size } from '@/lib/geometry';

import { computeCallLayout, type CallLayoutConfig } from './layout';

export interface Place extends Point, Size {
  /** In a gallery, in the strip, with which it moves, or alone. From one to another it doesn't glide. */
  kind: 'tile' | 'thumbnail' | 'large';
  /** Out of sight, it keeps the last frame of its picture and loads nothing. */
  isHidden?: boolean;
}

/** Participants without a place aren't drawn at all. */
export type Places = ReadonlyMap<string, Place>;

export const THUMBNAIL = { width: 112, height: 63 };
export const STRIP_GAP = 8;
const STRIP_THICKNESS = { width: THUMBNAIL.width + 16, height: THUMBNAIL.height + 16 };
/** Above the strip beside a shared screen. */
export const RAIL_HEAD = { width: STRIP_THICKNESS.width + STRIP_GAP, height: 40 };
/** For the chip at the end of the strip. */
const CHIP_LENGTH = 64;
/** Thumbnails that wait on either side of those in sight. */
export const SPARE_THUMBNAILS = 2;

/** The neighbouring pages wait out of sight, so that they are there when the user turns to them. */
export const galleryPlaces = (
  ids: readonly string[],
  { page, pageSize }: { page: number; pageSize: number },
  size: Size,
  config: CallLayoutConfig,
): Places => {
  const places = new Map<string, Place>();
  for (const each of [page - 1, page, page + 1]) {
    const shown = each < 0 ? [] : ids.slice(each * pageSize, (each + 1) * pageSize);
    const fitting = computeCallLayout({ ...size, count: shown.length }, config).tiles;
    // Fewer people on the last page may want a wider stage than a full one.
    const isEnough = fitting.length >= shown.length;
    const tiles = isEnough
      ? fitting
      : computeCallLayout({ ...size, count: pageSize }, config).tiles;
    shown.forEach((id, i) => {
      places.set(id, { kind: 'tile', ...tiles[i], isHidden: each !== page });
    });
  }
  return places;
};

/** The size of the largest picture in a box, as its height. */
const pictureIn = ({ width, height }: Size) => Math.min((width * 9) / 16, height);

const mainBeside = ({ width, height }: Size): Size => ({
  width: Math.max(0, width - STRIP_THICKNESS.width - STRIP_GAP),
  height,
});
const mainAbove = ({ width, height }: Size): Size => ({
  width,
  height: Math.max(0, height - STRIP_THICKNESS.height - STRIP_GAP),
});

export interface Strip {
  isVertical: boolean;
  /** Its edge towards the main tile. */
  start: number;
  /** Of all that it holds. */
  length: number;
  chip: Size & { x: number; y: number };
}

/** What a strip leaves to the large picture. A phone on its side has no height to spare. */
const besideStrip = (size: Size, expanded: boolean) => {
  const beside = mainBeside(size);
  const above = mainAbove(size);
  const isVertical = expanded || pictureIn(beside) > pictureIn(above);
  return { isVertical, large: isVertical ? beside : above };
};

/** Thumbnails beside or below the large picture. The first ones leave room for something `above` them. */
const lineUp = (
  ids: readonly string[],
  { isVertical, large }: ReturnType<typeof besideStrip>,
  above = 0,
) => {
  const start = (isVertical ? large.width : large.height) + STRIP_GAP;
  const across = start + STRIP_GAP;
  const step = (isVertical ? THUMBNAIL.height : THUMBNAIL.width) + STRIP_GAP;
  const placeAt = (index: number) => {
    const along = above + index * step;
    return isVertical ? { x: across, y: along } : { x: along, y: across };
  };
  const places = new Map<string, Place>();
  ids.forEach((id, i) => places.set(id, { ...placeAt(i), ...THUMBNAIL, kind: 'thumbnail' }));
  const chipBox = isVertical ? { height: 32 } : { width: CHIP_LENGTH };
  const chip = { ...placeAt(ids.length), ...THUMBNAIL, ...chipBox };
  const length = isVertical ? chip.y + chip.height : chip.x + chip.width;
  const strip: Strip = { isVertical, start, length, chip };
  return { places, strip };
};

/** One large tile, and the others in a strip. */
export const speakerPlaces = (
  ids: readonly string[],
  mainId: string,
  size: Size,
  expanded: boolean,
) => {
  const areas = besideStrip(size, expanded);
  const others = ids.filter((id) => id !== mainId);
  const { places, strip } = lineUp(others, areas);
  const main: Place = { kind: 'large', x: 0, y: 0, ...areas.large };
  return { places: new Map([[mainId, main], ...places]), strip };
};

/** Everybody in a strip, and the area for a shared screen. A wide screen has a button above the strip that folds it. */
export const sharePlaces = (
  ids: readonly string[],
  size: Size,
  { expanded, isFolded }: { expanded: boolean; isFolded: boolean },
) => {
  const areas = besideStrip(size, expanded);
  const { places, strip } = lineUp(ids, areas, expanded ? RAIL_HEAD.height : 0);
  if (expanded && isFolded) return { places: hideAll(places), strip: null, screen: size };
  return { places, strip, screen: areas.large };
};

/** They stay where they are. */
export const hideAll = (places: Places) =>
  new Map([...places].map(([id, place]): [string, Place] => [id, { ...place, isHidden: true }]));
