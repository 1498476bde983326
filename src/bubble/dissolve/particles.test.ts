/*
 * Checks how a picture is cut into particles and where the presets send them. The pictures are
 * plain arrays of opaque pixels, and the random source is passed in where exact values or
 * directions matter. That makes the order in which `buildParticles` draws its random numbers part
 * of what is tested.
 */
import { buildParticles, cellSizeFor } from './particles';
import { ACTIVE_DISSOLVE, DISSOLVE_PRESETS, type DissolvePreset } from './presets';

const opaque = (width: number, height: number) => new Uint8Array(width * height * 4).fill(255);

/**
 * 30 by 20 pixels in squares of 10 give six particles, in two rows of three.
 */
const particlesOf = (preset: DissolvePreset, random?: () => number) =>
  buildParticles(opaque(30, 20), 30, 20, { ...preset, particlePx: 10 }, random);

// In turn: 625 squares fit, so the wish stands; 1 is raised to the smallest side; twelve million
// pixels need 37, as 36 would still give 9259 squares; 50 is coarse enough already.
it.each([
  [300 * 300, 12, 12],
  [100, 1, 3],
  [4000 * 3000, 12, 37],
  [4000 * 3000, 50, 50],
])('a picture of %d pixels in squares of %d is cut into squares of %d', (pixels, wanted, side) => {
  expect(cellSizeFor(pixels, wanted)).toBe(side);
});

it('cuts the whole picture into squares, and leaves out what is clear', () => {
  const preset = { ...ACTIVE_DISSOLVE, particlePx: 12 };
  expect(buildParticles(opaque(300, 300), 300, 300, preset)).toHaveLength(625);
  expect(buildParticles(new Uint8Array(300 * 300 * 4), 300, 300, preset)).toEqual([]);

  const pixels = opaque(8, 4);
  // The alpha of column 6, row 2: the pixel sampled for the second square, which starts at 4 and
  // has a half side of 2. Its 39 is just too clear.
  pixels[(2 * 8 + 6) * 4 + 3] = 39;
  const left = buildParticles(pixels, 8, 4, { ...preset, particlePx: 4 });
  expect(left.map(({ x, y, size }) => [x, y, size])).toEqual([[0, 0, 4]]);
});

it('draws its random numbers in a fixed order', () => {
  let drawn = 0;
  // Gives 0, 0.1, 0.2 and so on. The angle takes the first, then come distance, delay, lift, final
  // scale, two for the turn, and life with 0.7. The distance is thus 30 + 0.1 * 70 = 37, and the
  // turn is 0 because 2 * 0.5 - 1 is.
  const counting = () => (drawn++ % 10) / 10;
  const [first] = particlesOf(DISSOLVE_PRESETS.blast, counting);
  const spread = 130 / 70;
  const angle = Math.atan2(-0.5, -0.5) - 0.5 * 0.7;
  expect(first.dx).toBeCloseTo(Math.cos(angle) * 37 * spread);
  expect(first.dy).toBeCloseTo(Math.sin(angle) * 37 * spread - (5 + 0.3 * 15) * spread);
  expect(first.delay).toBeCloseTo(0.2 * 640 * 0.14);
  expect(first.scaleTo).toBeCloseTo(0.45 + 0.4 * 0.3);
  expect(first.rot).toBeCloseTo(0);
  expect(first.life).toBeCloseTo(640 * (0.44 + 0.7 * 0.36));
});

/** The corners of a picture of three by two squares: top left, top right, bottom left, bottom right. */
const corners = (preset: DissolvePreset) => {
  // A constant 0.5 takes the jitter out of angles and sideways drift, so differences come from the
  // place in the picture alone.
  const all = particlesOf(preset, () => 0.5);
  return [all[0], all[2], all[3], all[5]];
};

it('an explosion flies apart', () => {
  // The bottom right square starts at 2/3 and 1/2 of the picture, level with the middle. It flies
  // straight to the right apart from the lift, so only `dx` is checked.
  const [topLeft, , , bottomRight] = corners(DISSOLVE_PRESETS.zlBurst);
  expect(topLeft.dx).toBeLessThan(0);
  expect(topLeft.dy).toBeLessThan(0);
  expect(bottomRight.dx).toBeGreaterThan(0);
});

it.each([
  ['ashFall', 'left', 'down'],
  ['classic', 'right', 'up'],
  ['gentle', 'right', 'up'],
] as const)('%s begins at the %s and goes %s', (name, side, way) => {
  const [topLeft, topRight] = corners(DISSOLVE_PRESETS[name]);
  expect(topLeft.delay < topRight.delay ? 'left' : 'right').toBe(side);
  expect(topLeft.dy > 0 ? 'down' : 'up').toBe(way);
});
