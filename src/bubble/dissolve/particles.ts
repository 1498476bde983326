/*
 * Cuts a picture into squares and gives each one a random journey. `cellSizeFor` settles the side,
 * `buildParticles` walks the squares row by row and skips the clear ones, and `journey` picks
 * delay and distance by the preset's direction. Random numbers are drawn in a fixed order, so a
 * given source always leads to the same particles.
 */
import type { DissolvePreset } from './presets';

/** One square of the picture and its journey. */
export interface DissolveParticle {
  /** In the picture's pixels. */
  x: number;
  y: number;
  size: number;
  /** In points. */
  dx: number;
  dy: number;
  /**
   * In milliseconds, like `life`: the particle rests until `delay` has passed and arrives `life`
   * later.
   */
  delay: number;
  life: number;
  scaleTo: number;
  /**
   * The final turn in radians, either way round.
   */
  rot: number;
}

type Random = () => number;
type Journey = Pick<DissolveParticle, 'dx' | 'dy' | 'delay'>;

const MOST_CELLS = 9000;
const SMALLEST_CELL = 3;
/** What is clearer than this leaves no particle. */
const LEAST_ALPHA = 40;

/**
 * Widens the side until the picture's area makes at most `MOST_CELLS` squares. Cut-off squares at
 * the edges are not counted, so there can be slightly more.
 */
export function cellSizeFor(pixelCount: number, particlePx: number) {
  let side = Math.max(SMALLEST_CELL, Math.round(particlePx));
  while (pixelCount / side ** 2 > MOST_CELLS) side++;
  return side;
}

/** `fx` and `fy` tell where in the picture the particle starts, from 0 to 1. */
function journey(
  { direction, durationMs, spreadPct }: DissolvePreset,
  fx: number,
  fy: number,
  random: Random,
): Journey {
  const spread = spreadPct / 70;
  switch (direction) {
    case 'explode': {
      const angle = Math.atan2(fy - 0.5, fx - 0.5) + (random() - 0.5) * 0.7;
      const distance = (30 + random() * 70) * spread;
      // `delay` stands before `dy` because each takes the next random number as it is evaluated;
      // swapping them changes the outcome.
      return {
        delay: random() * durationMs * 0.14,
        dx: Math.cos(angle) * distance,
        dy: Math.sin(angle) * distance - (5 + random() * 15) * spread,
      };
    }
    case 'fall':
      return {
        delay: fx * durationMs * 0.12 + random() * durationMs * 0.18,
        dx: (random() - 0.5) * 34 * spread,
        dy: (45 + random() * 95) * spread,
      };
    // The right edge starts first, as `1 - fx` is smallest there. In 'rtl' the left edge can wait
    // for up to 0.64 of the duration, so its particles may land after `durationMs`.
    default: {
      const [fromRight, fromTop] = direction === 'diag' ? [0.4, 0.22] : [0.44, 0.1];
      return {
        delay: durationMs * ((1 - fx) * fromRight + fy * fromTop + random() * 0.1),
        dx: (20 + random() * 70) * spread,
        dy: -(5 + random() * 30) * spread,
      };
    }
  }
}

/** The pixels are RGBA; the preset's `particlePx` is in pixels here. */
export function buildParticles(
  pixels: Uint8Array,
  width: number,
  height: number,
  preset: DissolvePreset,
  random: Random = Math.random,
): DissolveParticle[] {
  const size = cellSizeFor(width * height, preset.particlePx);
  const half = Math.floor(size / 2);
  const particles: DissolveParticle[] = [];
  for (let y = 0; y < height; y += size) {
    for (let x = 0; x < width; x += size) {
      // The pixel in the middle of the square, held inside the picture: with a width of 30 and
      // squares of 12, the last one would sample column 30 and gets 29.
      const sample = Math.min(height - 1, y + half) * width + Math.min(width - 1, x + half);
      if (pixels[sample * 4 + 3] < LEAST_ALPHA) continue;
      particles.push({
        x,
        y,
        size,
        ...journey(preset, x / width, y / height, random),
        scaleTo: 0.45 + random() * 0.3,
        rot: ((2 * random() - 1) * (20 + random() * 140) * Math.PI) / 180,
        life: preset.durationMs * (0.44 + random() * 0.36),
      });
    }
  }
  return particles;
}
