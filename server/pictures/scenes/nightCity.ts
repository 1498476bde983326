/*
 * Paints a city at night across the water. Three rows of houses go in from back to front, each
 * with its walls, masts and windows finished before the next row covers part of it. The water
 * comes after the houses, and then the lamps along the quay with their reflections. The shore line
 * is the common foot of the houses and the top of the water.
 */
import { litWindows, skyline } from './houses';
import { type Scene, between, fillDown, light, stars } from './scenery';
import { darker, faded, lighter, mix } from '../drawing/colors';
import { type Path, box, ellipse, speck, stroke } from '../drawing/shapes';

export const nightCity: Scene = (frame) => {
  const { canvas, width, height, unit, random } = frame;
  const shore = height * 0.72;
  fillDown(frame, 0, shore, ['#0d1236', '#232560', '#4d3a86', '#a5548f', '#f08a7c']);
  stars(frame, shore * 0.5, 90);
  const moon = { x: width * 0.78, y: height * 0.17 };
  light(frame, moon.x, moon.y, unit * 26, '#b9c4ff', 0.5);
  canvas.fill(ellipse(moon.x, moon.y, unit * 5), '#fff6df');
  canvas.fill(
    [
      ...ellipse(moon.x - unit * 1.6, moon.y - unit, unit * 1.1),
      ...ellipse(moon.x + unit * 1.5, moon.y + unit * 1.6, unit * 0.8),
    ],
    '#e9dcc4',
  );
  for (let layer = 0; layer < 3; layer++) {
    const scale = 0.75 + layer * 0.3;
    // Nearer rows are wider but lower, at 0.72, 0.6 and 0.48 of the sky, so the rows behind still
    // show above them. The share of lit windows rises from 0.2 to 0.54.
    const houses = skyline(frame, shore, shore * (0.72 - layer * 0.12), scale);
    const color = ['#6a4a8c', '#37306b', '#191a42'][layer];
    for (const house of houses) {
      const tone = mix(color, lighter(color, 0.2), random() * 0.6);
      canvas.fill(box(house.x, house.top, house.width, shore - house.top), {
        from: [0, house.top],
        to: [0, shore],
        colors: [tone, darker(tone, 0.25)],
      });
      if (random() < 0.3) {
        const x = house.x + house.width / 2;
        canvas.fill(stroke([[x, house.top, x, house.top - unit * 6 * scale]], unit * 0.3), tone);
        // The farthest row gets masts without red lamps.
        if (layer > 0) light(frame, x, house.top - unit * 6 * scale, unit * 1.6, '#ff5a5a');
      }
    }
    litWindows(frame, houses, shore, scale, 0.2 + layer * 0.17);
  }
  fillDown(frame, shore, height, ['#5a3c78', '#2b2759', '#12143a']);
  canvas.fill(box(0, shore - unit * 0.5, width, unit * 1.3), '#0e0f2c');
  // Every lamp on the quay draws a trembling line on the water.
  for (let x = unit * 3; x < width; x += unit * between(random, 5, 9)) {
    const color = ['#ffc87a', '#ffdf9f', '#ff9d6c', '#9fc4ff'][Math.floor(random() * 4)];
    light(frame, x, shore - unit * 1.2, unit * 3.6, color, 0.9);
    const line: Path = [];
    const length = (height - shore) * between(random, 0.5, 0.95);
    for (let y = shore + unit * 1.4; y < shore + length; y += unit * 0.9) {
      // Flecks shrink as the reflection runs out. With a length of 14 units the first fleck, 1.4
      // below the shore, has a fade of 0.9 and a base size of 1.84 units, and towards the end this
      // nears 0.4.
      const fade = 1 - (y - shore) / length;
      line.push(
        ...speck(
          x + between(random, -0.8, 0.8) * unit,
          y,
          unit * (0.4 + 1.6 * fade) * between(random, 0.5, 1),
          unit * 0.24,
        ),
      );
    }
    canvas.fill(line, faded(color, 0.7));
  }
};
