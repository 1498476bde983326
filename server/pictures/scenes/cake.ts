/*
 * Paints a birthday cake of two tiers on a table before blurred lamps. The scene works from back
 * to front: wall, lamps, table and sprinkles in picture coordinates, then the cake in its own
 * coordinates, and last the glow of the candles in picture coordinates again. All parts draw from
 * the one random of the frame, so another number of lamps also moves the sprinkles and changes the
 * drips.
 */
import { type Frame, type Scene, between, fillDown, light } from './scenery';
import { type Color, darker, faded, lighter } from '../drawing/colors';
import { type Path, box, ellipse, shape, speck, stroke } from '../drawing/shapes';

/** Lamps far behind the subject, as round spots. */
function blurredLights(
  { canvas, width, unit, random }: Frame,
  bottom: number,
  colors: Color[],
  count: number,
) {
  for (let i = 0; i < count; i++) {
    const size = unit * between(random, 1.6, 5);
    const [x, y] = [random() * width, random() * bottom];
    const color = colors[Math.floor(random() * colors.length)];
    // Size, place, colour and strength are drawn in this order for each lamp. The blur is the same
    // for all, so small lamps look softer than large ones.
    canvas.fill(ellipse(x, y, size), faded(color, between(random, 0.12, 0.4)), {
      blur: unit * 0.5,
    });
  }
}

export const cake: Scene = (frame) => {
  const { canvas, width, height, unit, random } = frame;
  const table = height * 0.74;
  fillDown(frame, 0, table, ['#5b3357', '#8c4a63', '#c9735f']);
  blurredLights(frame, table, ['#ffd48a', '#ffb0a0', '#fff0c4', '#ff8fb0'], 34);
  fillDown(frame, table, height, ['#f4dfd0', '#d8b3a4', '#a97a7a']);
  const sprinkles: Path = [];
  for (let i = 0; i < 40; i++) {
    // The sprinkles keep 7 units away from the table's far edge.
    const [x, y] = [random() * width, between(random, table + unit * 7, height)];
    sprinkles.push(...speck(x, y, unit * 0.9, unit * 0.3, random() * 3));
  }
  canvas.fill(sprinkles, '#e9577c90');
  // From here the origin is the middle of the plate, y grows downwards and the cake stands at
  // negative y.
  canvas.at(width / 2, height * 0.79, unit * 0.98, () => {
    canvas.fill(ellipse(0, 12, 42, 7), '#5b2f4460', { blur: 6 });
    canvas.fill(shape('M -6 0 C -5 8 -12 10 -14 13 L 14 13 C 12 10 5 8 6 0 Z'), {
      from: [-14, 0],
      to: [14, 0],
      colors: ['#ffffff', '#d9c9d4'],
    });
    canvas.fill(ellipse(0, 0, 41, 6.4), '#cdbccb');
    canvas.fill(ellipse(0, -1.6, 41, 6.2), '#fffafc');
    // The lower edge bulges by up to 4.5, as the rim of a round cake seen slightly from above.
    const side = (half: number, top: number, bottom: number) =>
      shape(
        `M ${-half} ${top} L ${half} ${top} L ${half} ${bottom} C ${half} ${bottom + 6} ${-half} ${bottom + 6} ${-half} ${bottom} Z`,
      );
    const tier = (half: number, top: number, bottom: number, sponge: Color, glaze: Color) => {
      canvas.fill(side(half, top, bottom), {
        from: [-half, 0],
        to: [half, 0],
        colors: [lighter(sponge, 0.2), sponge, darker(sponge, 0.22)],
      });
      // The cream runs a little below the middle of the tier: at -12.5 for the lower one. It sags
      // in the same way as the bottom edge and is clipped to the side, since the stroke has a
      // width of its own.
      const middle = (top + bottom) / 2 + 2;
      canvas.fill(
        stroke(
          shape(
            `M ${-half} ${middle} C ${-half * 0.6} ${middle + 4.6} ${half * 0.6} ${middle + 4.6} ${half} ${middle}`,
          ),
          2.6,
        ),
        lighter(sponge, 0.6),
        { clip: side(half, top, bottom) },
      );
      const drips: Path = [...ellipse(0, top + 0.6, half + 0.6, 5.2)];
      // The step is fitted so that the first and last drip end flush with the sides. For half = 31
      // that is 58.2 / 12 = 4.85, which gives 13 drips from -29.1 to 29.1.
      for (let x = -half + 1.9; x < half; x += (half * 2 - 3.8) / Math.round(half / 2.6)) {
        // Follows the front of the oval top: 4 below it in the middle, about 1.7 at the outermost
        // drips. The added 1 keeps the root positive up to the edge.
        const edge = top + Math.sqrt(1 - (x / (half + 1)) ** 2) * 4;
        drips.push(...box(x - 1.9, edge - 4, 3.8, 5 + between(random, 1, 8), 1.9));
      }
      canvas.fill(drips, {
        from: [-half, 0],
        to: [half, 0],
        colors: [lighter(glaze, 0.2), glaze, darker(glaze, 0.12)],
      });
      canvas.fill(ellipse(0, top - 0.5, half - 0.6, 3.7), lighter(glaze, 0.22));
    };
    // The lower tier has to come first, because the rounded foot of the upper one lies over its
    // glaze.
    tier(31, -26, -3, '#d99a62', '#f58ba5');
    tier(20, -47, -28, '#d99a62', '#fff1e4');
    for (let i = 0; i < 9; i++) {
      const x = -27 + i * 6.75;
      // The upper tier stands here. Of the nine places only -27, -20.25, 20.25 and 27 keep a
      // berry.
      if (Math.abs(x) < 20) continue;
      canvas.fill(ellipse(x, -27.6, 2.4), {
        from: [x - 0.8, -28.6],
        radius: 3.4,
        colors: ['#ff8d8d', '#d3273f'],
      });
    }
    for (let i = 0; i < 8; i++) {
      // The offset is half of the step between berries, so none sits exactly at the far left or
      // right.
      const angle = (i / 8) * Math.PI * 2 + 0.39;
      const [x, y] = [Math.cos(angle) * 16, -48.6 + Math.sin(angle) * 2.6];
      canvas.fill(ellipse(x, y, 2.1), {
        from: [x - 0.8, y - 1],
        radius: 3,
        colors: i % 3 ? ['#ff8d8d', '#c9203a'] : ['#8a93e0', '#3a3f8f'],
      });
    }
    [-10, -5, 0, 5, 10].forEach((x, i) => {
      const foot = -48 + (i % 2);
      canvas.fill(
        box(x - 0.8, foot - 13, 1.6, 13, 0.5),
        ['#7fd0e8', '#ffd166', '#f58ba5', '#9ad6a0', '#b79bf0'][i],
      );
      canvas.fill(
        shape(
          `M ${x} ${foot - 20} C ${x + 2.6} ${foot - 16} ${x + 1.6} ${foot - 13.6} ${x} ${foot - 13.6} C ${x - 1.6} ${foot - 13.6} ${x - 2.6} ${foot - 16} ${x} ${foot - 20} Z`,
        ),
        { from: [x, foot - 14], to: [x, foot - 20], colors: ['#fff6d0', '#ffc24a', '#ff8a2e'] },
      );
    });
  });
  // Outside the cake's coordinates, so its scale is worked in by hand: candles 5 apart become 4.9
  // units, and 63 units up is about 64 on the cake, the middle of the flames.
  for (let i = -2; i <= 2; i++)
    light(frame, width / 2 + i * unit * 4.9, height * 0.79 - unit * 63, unit * 12, '#ffc46a', 0.42);
};
