/*
 * Paints a road through an autumn forest that runs towards a bright opening. Everything hangs on
 * the horizon and the point where the road ends: the nearer something is, the lower, larger and
 * less hazy it gets. Trees are planted in layers from far to near, then light is laid over them,
 * and fallen leaves come last so that they keep their colour. All of this takes its numbers from
 * one random in turn.
 */
import { type Scene, between, fillDown, light } from './scenery';
import { darker, faded, lighter, mix } from '../drawing/colors';
import { type Path, shape, speck } from '../drawing/shapes';

/** Pointed leaves strewn over an ellipse, denser in its middle. */
function strewLeaves(
  random: () => number,
  x: number,
  y: number,
  radiusX: number,
  radiusY: number,
  size: number,
  count: number,
) {
  const leaves: Path = [];
  for (let i = 0; i < count; i++) {
    // An exponent of 0.5 would spread the leaves evenly over the area; 0.6 draws them inwards. A
    // draw of 0.25 lands at 0.44 of the radius instead of 0.5.
    const [turn, reach] = [random() * Math.PI * 2, random() ** 0.6];
    const [leafX, leafY] = [
      x + Math.cos(turn) * reach * radiusX,
      y + Math.sin(turn) * reach * radiusY,
    ];
    // Half a turn is enough, as a leaf looks the same from both ends.
    const [angle, long] = [random() * Math.PI, size * between(random, 0.6, 1.3)];
    const [dx, dy] = [Math.cos(angle) * long, Math.sin(angle) * long];
    // Four corners of a diamond: two at the full length, and two at right angles to it at 0.45 of
    // that.
    leaves.push([
      leafX + dx,
      leafY + dy,
      leafX - dy * 0.45,
      leafY + dx * 0.45,
      leafX - dx,
      leafY - dy,
      leafX + dy * 0.45,
      leafY - dx * 0.45,
    ]);
  }
  return leaves;
}

export const forestRoad: Scene = (frame) => {
  const { canvas, width, height, unit, random } = frame;
  const horizon = height * 0.55;
  const end = width * 0.52;
  // 0 at the horizon and 1 at the bottom edge. Multiplied by half it gives about the road's half
  // width at that height.
  const depthOf = (y: number) => (y - horizon) / (height - horizon);
  fillDown(frame, 0, horizon + unit * 2, ['#e9b04a', '#f6d68a', '#fff3cf', '#fbe3a6']);
  fillDown(frame, horizon, height, ['#e2ad58', '#b06d31', '#5f3a22']);
  const half = unit * 58;
  canvas.fill(
    [[end - unit, horizon, end + unit, horizon, end + half, height + 5, end - half, height + 5]],
    {
      from: [0, horizon],
      to: [0, height],
      colors: ['#fbe6b4', '#c9a67c', '#83685a'],
    },
  );
  const colors = ['#b5482a', '#d9722b', '#e9a236', '#f4c64a', '#a98a34'];
  // The far layers come first so that near trees cover them. Depth goes from 0 to 1 in six steps,
  // while haze falls from 0.75 to 0 and so leaves the front row in its full colours.
  for (let layer = 0; layer < 6; layer++) {
    const depth = layer / 5;
    const haze = (1 - depth) ** 1.3 * 0.75;
    // Squared, so the far rows crowd together below the horizon: 0.6 units at depth 0, 5.4 at 0.4
    // and 30.6 at 1.
    const foot = horizon + unit * (0.6 + depth ** 2 * 30);
    // The first tree stands clear of the road at this depth. If the picture is 100 units high, the
    // front row starts at 0.68 * 58 + 10, about 49 units from the road's end point.
    const gap = unit * (3 + depth * 7) + half * depthOf(foot);
    const step = unit * (5 + depth * 20);
    for (const side of [-1, 1]) {
      // Walks outwards from the road on one side at a time. Going one step past the edge lets
      // crowns from outside still hang into the picture.
      for (
        let x = gap;
        end + side * x > -step && end + side * x < width + step;
        x += step * between(random, 0.7, 1.3)
      ) {
        const place = end + side * x;
        const thick = unit * (0.5 + depth ** 1.4 * 4) * between(random, 0.8, 1.2);
        const bark = mix(mix('#3b2a25', '#5a4030', random()), '#f8dc9c', haze);
        const y = foot + between(random, -0.5, 1) * unit * (0.4 + depth * 2);
        canvas.fill(speck(place - side * thick, y, thick * 3, thick * 0.35), '#3a201860', {
          blur: thick * 0.3,
        });
        canvas.fill(
          shape(
            `M ${place - thick * 0.4} -5 L ${place + thick * 0.4} -5 L ${place + thick * 0.5} ${y - thick * 2} ` +
              `Q ${place + thick * 0.55} ${y - thick * 0.3} ${place + thick} ${y} L ${place - thick} ${y} ` +
              `Q ${place - thick * 0.55} ${y - thick * 0.3} ${place - thick * 0.5} ${y - thick * 2} Z`,
          ),
          {
            from: [place - thick * side, 0],
            to: [place + thick * side, 0],
            colors: [lighter(bark, 0.28), bark, darker(bark, 0.3)],
          },
        );
        const crown = unit * (7 + depth * 17);
        const crownY = horizon - unit * (13 + depth * 30) - random() * unit * 16;
        // The 5 must match the number of colours above.
        const tone = mix(colors[Math.floor(random() * 5)], '#ffe9ae', haze);
        const leaf = unit * (0.5 + depth * 1.1);
        // A crown is three heaps of leaves: a dark one set lower, the main tone, and a smaller
        // light one moved up and towards the road, where the light comes from.
        canvas.fill(
          strewLeaves(random, place, crownY + crown * 0.2, crown, crown * 0.75, leaf * 1.6, 110),
          darker(tone, 0.2),
        );
        canvas.fill(
          strewLeaves(random, place, crownY, crown * 0.95, crown * 0.7, leaf * 1.3, 110),
          tone,
        );
        canvas.fill(
          strewLeaves(
            random,
            place - side * crown * 0.2,
            crownY - crown * 0.15,
            crown * 0.8,
            crown * 0.55,
            leaf,
            60,
          ),
          lighter(tone, 0.3),
        );
      }
    }
  }
  // Laid over the trees, so the opening also brightens trunks and leaves close to it.
  light(frame, end, horizon - unit * 6, unit * 62, '#ffdf94', 0.85);
  for (const color of colors) {
    const fallen: Path = [];
    for (let i = 0; i < 90; i++) {
      // The exponent below 1 favours the foreground: a draw of 0.5 becomes 0.62. The same depth
      // sets place and size, so leaves grow from 0.15 units at the horizon to 1 at the bottom.
      const depth = random() ** 0.7;
      const size = unit * (0.15 + depth * 0.85);
      fallen.push(
        ...speck(
          random() * width,
          horizon + depth * (height - horizon) + unit,
          size * 1.4,
          size * 0.5,
          between(random, -0.5, 0.5),
        ),
      );
    }
    canvas.fill(fallen, faded(color, 0.85));
  }
};
