/** What several scenes are made of. */
import type { Canvas } from '../drawing/canvas';
import { type Color, faded } from '../drawing/colors';
import { roughLine } from '../drawing/random';
import { box, ellipse, type Path, shape, speck, stroke } from '../drawing/shapes';

/**
 * What a scene needs to draw itself. The random function has to return values from 0 up to but not
 * including 1, because scenes turn them into list indexes.
 */
export interface Frame {
  canvas: Canvas;
  width: number;
  height: number;
  /** A hundredth of the shorter side, so that things keep their size in every format. */
  unit: number;
  random: () => number;
}

/**
 * A scene paints straight onto the canvas of the frame and returns nothing.
 */
export type Scene = (frame: Frame) => void;

export const between = (random: () => number, from: number, to: number) =>
  from + random() * (to - from);

export function fillDown(
  { canvas, width }: Frame,
  top: number,
  bottom: number,
  colors: Color[],
  opacity = 1,
) {
  canvas.fill(
    box(0, top, width, bottom - top),
    { from: [0, top], to: [0, bottom], colors },
    { opacity },
  );
}

/** Ground whose upper edge is a rough line between `top` and `top + relief`. */
export function ridge(
  { width, height, random }: Frame,
  top: number,
  relief: number,
  roughness = 0.5,
  peaks = false,
): Path {
  // The 160 points are a fixed agreement: the 159 here and in ridgeAt is the index of the last
  // one.
  const line = roughLine(random, 160, roughness, peaks);
  const outline = line.flatMap((value, i) => [(i / 159) * width, top + value * relief]);
  // The outline is closed through the two bottom corners, so the ground fills everything below its
  // edge. Whatever should lie in front of it must be painted later.
  return [[...outline, width, height, 0, height]];
}

/** The height of such ground at a place. */
export function ridgeAt([outline]: Path, width: number, x: number) {
  // Takes the nearest point without interpolating, and needs the width the ridge was made with.
  // Clamping matters because trees are also placed beyond the edges: with a width of 1590, x = 100
  // gives point 10 and x = -50 gives point 0.
  const i = Math.min(159, Math.max(0, Math.round((x / width) * 159)));
  return outline[i * 2 + 1];
}

/**
 * Traces one closed outline: from the tip down the right side, around the trunk and up the left
 * side. Each tier adds an outer branch tip and a notch at 0.45 of its reach, and the two sides
 * vary separately.
 */
export function pine(x: number, foot: number, size: number, random: () => number): Path {
  const tiers = 9;
  const left: number[] = [];
  const right: number[] = [];
  for (let i = 1; i <= tiers; i++) {
    const y = foot - size + (i / tiers) * size * 0.94;
    const reach = (i / tiers) ** 0.85 * size * 0.2;
    const [a, b] = [reach * between(random, 0.8, 1.15), reach * between(random, 0.8, 1.15)];
    right.push(x + a, y + size * 0.015, x + a * 0.45, y - size * 0.008);
    // Putting the points in front reverses the tiers, so the left side runs from the bottom up.
    // Within a tier the notch comes before the branch tip for the same reason.
    left.unshift(x - b * 0.45, y - size * 0.008, x - b, y + size * 0.015);
  }
  const trunk = size * 0.014;
  return [[x, foot - size, ...right, x + trunk, foot, x - trunk, foot, ...left]];
}

/** A heap of soft balls, lit from above; `size` is its width. */
export function cloud({ canvas, random }: Frame, x: number, y: number, size: number, shade: Color) {
  const balls = Array.from({ length: 12 }, (_, i) => {
    const place = (i / 11) * 2 - 1;
    // Balls at the ends have a radius of 0.035 of the size, those in the middle about 0.085 to
    // 0.165.
    const radius = size * (0.035 + 0.1 * (1 - place * place) * between(random, 0.5, 1.3));
    return { x: x + place * size * 0.44, radius };
  });
  const heap = (lift: number, share: number) =>
    balls.flatMap((ball) =>
      ellipse(ball.x, y - ball.radius * lift, ball.radius * 1.2 * share, ball.radius * share),
    );
  canvas.fill([...heap(0.8, 1), ...ellipse(x, y, size * 0.46, size * 0.028)], shade, {
    blur: size * 0.018,
  });
  // The white balls are smaller and lifted more. For a radius of 1 the shaded ball ends 0.2 below
  // the base line and the white one 0.16 above it, so the shade shows along the underside.
  canvas.fill(heap(1.02, 0.86), '#ffffff', { blur: size * 0.04, opacity: 0.95 });
}

export function stars(
  { canvas, width, unit, random }: Frame,
  bottom: number,
  count: number,
  color: Color = '#ffffff',
) {
  for (const opacity of [0.35, 0.6, 0.95]) {
    const dots: Path = [];
    // Each of the three passes rounds its share up, so a count of 110 gives 37 stars per pass and
    // 111 in all. Brighter passes also allow larger stars.
    for (let i = 0; i < count / 3; i++) {
      const size = unit * between(random, 0.08, 0.1 + opacity * 0.16);
      dots.push(...speck(random() * width, random() ** 1.3 * bottom, size));
    }
    canvas.fill(dots, color, { opacity });
  }
}

/** A ball of light without an edge. */
export function light(
  { canvas }: Frame,
  x: number,
  y: number,
  radius: number,
  color: Color,
  strength = 1,
) {
  canvas.fill(
    ellipse(x, y, radius),
    {
      from: [x, y],
      radius,
      colors: [1, 0.5, 0.22, 0.08, 0].map((share) => faded(color, share * strength)),
    },
    { glow: true },
  );
}

/** Flat bright flecks on water, narrow far away and wide near the viewer. */
export function shimmer(
  { canvas, unit, random }: Frame,
  x: number,
  top: number,
  bottom: number,
  spread: number,
  color: string,
  count: number,
) {
  const flecks: Path = [];
  for (let i = 0; i < count; i++) {
    const depth = random() ** 1.5;
    // Three random numbers added together gather the flecks around the middle. The band widens
    // from 0.375 of the spread to either side at the top to 1.875 at the bottom.
    const aside = (random() + random() + random() - 1.5) * spread * (0.25 + depth);
    flecks.push(
      ...speck(
        x + aside,
        top + depth * (bottom - top),
        unit * between(random, 0.6, 3.2) * (0.3 + depth),
        unit * (0.06 + depth * 0.26),
      ),
    );
  }
  canvas.fill(flecks, color);
}

/** Two wings, seen from afar. */
export function bird({ canvas, unit }: Frame, x: number, y: number, size: number, color: Color) {
  const wings = shape('M -1.5 -0.6 Q -0.5 -0.85 0 0 Q 0.5 -0.85 1.5 -0.6');
  // The line width is divided by the size because the drawing is scaled by it, so wings stay 0.3
  // units thick at any size. The size must not be 0.
  canvas.at(x, y, size, () => canvas.fill(stroke(wings, (unit * 0.3) / size), color));
}
