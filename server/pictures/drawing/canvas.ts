import { type Color, colorTable } from './colors';
import { boxBlur, type Mask, readRow, regionOf, sharpMask, softMask } from './mask';
import { encodePng } from './png';
import type { Path } from './shapes';

interface Gradient {
  from: [number, number];
  /** Where a linear gradient ends; a radial one has its radius instead. */
  to?: [number, number];
  radius?: number;
  /** Evenly spaced. */
  colors: Color[];
}

interface FillOptions {
  /** Only what lies inside this path is painted. */
  clip?: Path;
  /** How far the edge fades, in the units of the path. */
  blur?: number;
  opacity?: number;
  /** Adds light instead of covering, as lamps and sparks do. */
  glow?: boolean;
}

type Matrix = [number, number, number, number, number, number];

/** A gradient in pixels, with all that a row of them needs. */
interface Brush {
  table: Float32Array;
  fromX: number;
  fromY: number;
  /** How far along a linear gradient one pixel leads; both 0 in a radial one. */
  alongX: number;
  alongY: number;
  /** How far along a radial gradient one pixel leads; 0 in a linear one. */
  outwards: number;
  opacity: number;
  glow: boolean;
}

/** Smooth-edged shapes on a buffer of pixels. */
export class Canvas {
  private readonly pixels: Float32Array;
  private matrix: Matrix = [1, 0, 0, 1, 0, 0];

  constructor(
    readonly width: number,
    readonly height: number,
  ) {
    this.pixels = new Float32Array(width * height * 3);
  }

  /** Draws in coordinates of its own: their origin lands on (x, y), one unit is `scale` long. */
  at(x: number, y: number, scale: number | [number, number], draw: () => void, angle = 0) {
    const [scaleX, scaleY] = typeof scale === 'number' ? [scale, scale] : scale;
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
    const outer = this.matrix;
    const [a, b, c, d, e, f] = outer;
    this.matrix = [
      (a * cos + c * sin) * scaleX,
      (b * cos + d * sin) * scaleX,
      (c * cos - a * sin) * scaleY,
      (d * cos - b * sin) * scaleY,
      a * x + c * y + e,
      b * x + d * y + f,
    ];
    draw();
    this.matrix = outer;
  }

  fill(path: Path, paint: Color | Gradient, options: FillOptions = {}) {
    const { clip, blur = 0, opacity = 1, glow = false } = options;
    const reach = blur * this.unit();
    const outlines = path.map((outline) => this.toPixels(outline));
    const region = regionOf(outlines, reach, this.width, this.height);
    if (!region) return;
    const mask = reach > 0.5 ? softMask(outlines, region, reach) : sharpMask(outlines, region);
    const clipOutlines = clip?.map((outline) => this.toPixels(outline));
    const clipMask = clipOutlines && sharpMask(clipOutlines, region);
    const gradient = typeof paint === 'string' ? { from: [0, 0] as const, colors: [paint] } : paint;
    this.apply(mask, clipMask, { ...this.brush(gradient as Gradient), opacity, glow });
  }

  /** Blurs everything drawn so far, as a lens does with what is out of focus. */
  defocus(radius: number) {
    const { width, height, pixels } = this;
    const plane = new Float32Array(width * height);
    for (let channel = 0; channel < 3; channel++) {
      for (let i = 0; i < plane.length; i++) plane[i] = pixels[i * 3 + channel];
      boxBlur(plane, width, height, Math.round(radius * this.unit()), true);
      for (let i = 0; i < plane.length; i++) pixels[i * 3 + channel] = plane[i];
    }
  }

  toPng(grain = 0): Buffer {
    return encodePng(this.pixels, this.width, this.height, grain);
  }

  private unit() {
    const [a, b, c, d] = this.matrix;
    return Math.sqrt(Math.abs(a * d - b * c));
  }

  private toPixels(outline: readonly number[]) {
    const [a, b, c, d, e, f] = this.matrix;
    const result = new Array<number>(outline.length);
    for (let i = 0; i < outline.length; i += 2) {
      result[i] = a * outline[i] + c * outline[i + 1] + e;
      result[i + 1] = b * outline[i] + d * outline[i + 1] + f;
    }
    return result;
  }

  private brush({ from, to, radius = 1, colors }: Gradient) {
    const [fromX, fromY] = this.toPixels(from);
    const [toX, toY] = this.toPixels(to ?? from);
    const square = (toX - fromX) ** 2 + (toY - fromY) ** 2 || 1;
    return {
      table: colorTable(colors),
      fromX,
      fromY,
      alongX: (toX - fromX) / square,
      alongY: (toY - fromY) / square,
      outwards: to ? 0 : 1 / (radius * this.unit()),
    };
  }

  private apply(mask: Mask, clip: Mask | undefined, brush: Brush) {
    const left = Math.max(0, mask.x);
    const right = Math.min(this.width, mask.x + mask.width);
    const bottom = Math.min(this.height, mask.y + mask.height);
    const softRow = new Float32Array(mask.step > 1 ? right - left : 0);
    for (let y = Math.max(0, mask.y); y < bottom; y++) {
      const start = (y - mask.y) * mask.width + left - mask.x;
      if (mask.step > 1) readRow(mask, y, left, right, softRow);
      const [cover, from] = mask.step > 1 ? [softRow, 0] : [mask.cells, start];
      if (clip) clipRow(cover, from, clip.cells, start, right - left);
      paintRow(this.pixels, this.width, cover, from, brush, left, right, y);
    }
  }
}

function clipRow(
  cover: Float32Array,
  from: number,
  clip: Float32Array,
  start: number,
  count: number,
) {
  for (let i = 0; i < count; i++) cover[from + i] *= clip[start + i];
}

/** One row at a time, so that the engine soon has fast code for it. */
function paintRow(
  pixels: Float32Array,
  width: number,
  covers: Float32Array,
  from: number,
  { table, fromX, fromY, alongX, alongY, outwards, opacity, glow }: Brush,
  left: number,
  right: number,
  y: number,
) {
  const last = table.length / 4 - 1;
  const dy = y + 0.5 - fromY;
  for (let x = left; x < right; x++) {
    const cover = covers[from + x - left];
    if (cover < 0.002) continue;
    const dx = x + 0.5 - fromX;
    const place =
      outwards > 0 ? Math.sqrt(dx * dx + dy * dy) * outwards : dx * alongX + dy * alongY;
    const color = place <= 0 ? 0 : place >= 1 ? last * 4 : ((place * last + 0.5) | 0) * 4;
    const alpha = cover * opacity * table[color + 3];
    const i = (y * width + x) * 3;
    // Light only fills up what is missing to white, so that it never burns out.
    const burnt = glow ? 1 / 255 : 0;
    const keep = glow ? 1 : 1 - alpha;
    const red = table[color] * alpha;
    const green = table[color + 1] * alpha;
    const blue = table[color + 2] * alpha;
    pixels[i] = pixels[i] * (keep - red * burnt) + red;
    pixels[i + 1] = pixels[i + 1] * (keep - green * burnt) + green;
    pixels[i + 2] = pixels[i + 2] * (keep - blue * burnt) + blue;
  }
}
