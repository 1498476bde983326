/** Where each participant stands on the stage, whatever it shows: tiles move and are never made anew. */
import { computeCallLayout, type CallLayoutConfig } from './layout';

export interface Place {
  x: number;
  y: number;
  width: number;
  height: number;
  /** In a gallery, in the strip, with which it moves, or alone. From one to another it doesn't glide. */
  kind: 'tile' | 'thumbnail' | 'large';
  /** Out of sight, it keeps the last frame of its picture and loads nothing. */
  isHidden?: boolean;
}

/** Participants without a place aren't drawn at all. */
export type Places = ReadonlyMap<string, Place>;

interface Size {
  width: number;
  height: number;
}

export const THUMBNAIL = { width: 112, height: 63 };
export const STRIP_GAP = 8;
const STRIP_THICKNESS = { width: THUMBNAIL.width + 16, height: THUMBNAIL.height + 16 };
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
      const { x, y, width, height } = tiles[i];
      places.set(id, { kind: 'tile', x, y, width, height, isHidden: each !== page });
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

/** One large tile, and the others in a strip beside or below it. A phone on its side has no height to spare. */
export const speakerPlaces = (
  ids: readonly string[],
  mainId: string,
  size: Size,
  expanded: boolean,
): { places: Places; strip: Strip } => {
  const beside = mainBeside(size);
  const above = mainAbove(size);
  const isVertical = expanded || pictureIn(beside) > pictureIn(above);
  const main = isVertical ? beside : above;
  const start = (isVertical ? main.width : main.height) + STRIP_GAP;
  const across = start + STRIP_GAP;
  const step = (isVertical ? THUMBNAIL.height : THUMBNAIL.width) + STRIP_GAP;
  const placeAt = (along: number) =>
    isVertical ? { x: across, y: along } : { x: along, y: across };

  const places = new Map<string, Place>([[mainId, { kind: 'large', x: 0, y: 0, ...main }]]);
  const others = ids.filter((id) => id !== mainId);
  others.forEach((id, i) =>
    places.set(id, { ...placeAt(i * step), ...THUMBNAIL, kind: 'thumbnail' }),
  );
  const end = others.length * step;
  const chipBox = isVertical ? { height: 32 } : { width: CHIP_LENGTH };
  const chip = { ...placeAt(end), ...THUMBNAIL, ...chipBox };
  const length = end + (isVertical ? chip.height : chip.width);
  return { places, strip: { isVertical, start, length, chip } };
};
