/*
 * Paints fireworks over a town at night, watched by a crowd. The sky with its stars comes first,
 * then for each burst a glow, a trail and the sparks, and then houses, ground and people, which
 * cover whatever reaches too low. The houses are laid out once and that list serves both their
 * walls and their windows, so the two match.
 */
import { litWindows, skyline } from './houses';
import { type Frame, type Scene, between, fillDown, light, ridge, stars } from './scenery';
import { faded, lighter } from '../drawing/colors';
import { type Path, box, ellipse, speck, stroke } from '../drawing/shapes';

function firework(
  { canvas, unit, random }: Frame,
  x: number,
  y: number,
  reach: number,
  color: string,
) {
  const rays: Path = [];
  const tips: Path = [];
  // Three shells of sparks, given as their number and their share of the reach; the inner ones
  // have fewer, so the middle doesn't clog.
  for (const [count, share] of [
    [26, 1],
    [18, 0.66],
    [12, 0.36],
  ]) {
    for (let i = 0; i < count; i++) {
      // The shift is at most half a gap, so neighbouring rays keep their order and never meet.
      const angle = ((i + random() * 0.5) / count) * Math.PI * 2;
      const long = reach * share * between(random, 0.86, 1.08);
      const [dx, dy] = [Math.cos(angle) * long, Math.sin(angle) * long];
      // The sparks slow down and begin to fall.
      const line: number[] = [];
      // Samples t at 0.4, 0.55, 0.7, 0.85 and 1. The limit lies a little above 1 so that rounding
      // can't drop the last point, where the bright tip is set. The fall grows with the square of
      // t, from about 0.02 of the reach to 0.14, which bends the rays.
      for (let t = 0.4; t <= 1.001; t += 0.15)
        line.push(x + dx * t, y + dy * t + reach * 0.14 * t * t);
      rays.push(...stroke([line], unit * 0.12, unit * 0.5));
      tips.push(...speck(x + dx, y + dy + reach * 0.14, unit * 0.42));
    }
  }
  // Slightly larger than the longest ray, 1.08 of the reach, and moved down a little as the sparks
  // have fallen.
  canvas.fill(rays, {
    from: [x, y + reach * 0.1],
    radius: reach * 1.1,
    colors: [faded(color, 0.1), color, lighter(color, 0.4)],
  });
  canvas.fill(tips, '#fffdf0');
}

export const fireworks: Scene = (frame) => {
  const { canvas, width, height, unit, random } = frame;
  const ground = height * 0.84;
  fillDown(frame, 0, height, ['#0a0d2b', '#151a47', '#2c2a62', '#54407a']);
  stars(frame, height * 0.5, 60);
  // Across and down as shares of the picture, then the reach in units and the colour. Later bursts
  // lie over earlier ones.
  const bursts = [
    [0.3, 0.3, 25, '#ffb13d'],
    [0.7, 0.24, 21, '#ff5c8a'],
    [0.52, 0.5, 15, '#6fd8ff'],
    [0.88, 0.5, 12, '#b78bff'],
    [0.11, 0.55, 11, '#7df0a8'],
  ] as const;
  for (const [x, y, reach, color] of bursts) {
    light(frame, x * width, y * height, unit * reach * 1.9, color, 0.4);
    canvas.fill(
      stroke(
        [[x * width, y * height + unit * 3, x * width - unit * 1.5, ground]],
        unit * 0.1,
        unit * 0.35,
      ),
      faded(color, 0.22),
    );
    firework(frame, x * width, y * height, unit * reach, color);
  }
  const houses = skyline(frame, ground, unit * 16, 0.8);
  // Must follow the bursts, because the trails run down to the ground and should vanish behind the
  // roofs.
  canvas.fill(
    houses.flatMap((house) => box(house.x, house.top, house.width, height)),
    '#171740',
  );
  litWindows(frame, houses, ground, 0.7, 0.3);
  canvas.fill(ridge(frame, ground - unit, unit * 3, 0.3), '#0c0d28');
  // People who look up, seen from behind.
  for (let row = 0; row < 2; row++) {
    const people: Path = [];
    const size = unit * (2.5 + row * 1.5);
    // Shoulders are two sizes wide and the step is at least 2.3, so people within a row don't
    // overlap.
    for (let x = row * size; x < width + size; x += size * between(random, 2.3, 3.4)) {
      const y = height - size * between(random, 2, 2.9) + row * size * 0.6;
      people.push(
        ...ellipse(x, y, size * 0.62, size * 0.74),
        ...box(x - size, y + size * 0.8, size * 2, size * 5, size * 0.85),
      );
      // Roughly one in four lifts an arm that holds up a small upright box, above the height of
      // the heads.
      if (random() < 0.28) {
        people.push(
          ...stroke(
            [[x + size * 0.8, y + size * 1.4, x + size * 1.25, y - size * 0.7]],
            size * 0.42,
          ),
        );
        people.push(...box(x + size * 0.9, y - size * 1.9, size * 0.8, size * 1.3, size * 0.1));
      }
    }
    canvas.fill(people, row ? '#0a0b20' : '#1c1d4a');
  }
};
