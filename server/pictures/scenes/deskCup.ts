/*
 * Paints a desk seen straight from above, with a notebook, a pen, a cup of coffee, a cookie and a
 * plant in the corner. Each object is drawn around its own origin and then placed, scaled and
 * partly turned by canvas.at. Those on the desk are placed in units from the centre, so the group
 * keeps together at any width. Later objects lie on earlier ones, and each casts its shadow just
 * before it is filled.
 */
import { boards, scrawl } from './indoors';
import { type Scene, between, light } from './scenery';
import { type Path, blob, box, ellipse, shape, stroke, without } from '../drawing/shapes';

export const deskCup: Scene = (frame) => {
  const { canvas, width, height, unit, random } = frame;
  boards(frame, 0, '#d8a673', unit * 17);
  light(frame, 0, 0, unit * 130, '#fff0cf', 0.5);
  // The larger far is, the higher the object seems to lie: offset and blur grow together, from 0.6
  // for the pen to 1.5 for the saucer. It works in the coordinates of the object that calls it, so
  // it belongs inside that canvas.at and before the fill it should lie under.
  const shadow = (path: Path, far = 1) =>
    canvas.at(far * 1.6, far * 2, 1, () => canvas.fill(path, '#3a1f1470', { blur: far * 2 }));

  canvas.at(
    width * 0.5 - unit * 24,
    height * 0.5 + unit * 4,
    unit * 0.94,
    () => {
      const page = box(-28, -36, 56, 72, 2);
      shadow(page);
      canvas.fill(page, '#2f4a6a');
      // Smaller than the blue cover, which stays visible as a border.
      canvas.fill(box(-26, -35, 53, 70, 1.4), '#fffdf6');
      for (let y = -26; y < 32; y += 5.4) canvas.fill(stroke([[-20, y, 23, y]], 0.25), '#a9bfd0');
      // Same spacing as the ruled lines but one higher, so the writing sits just above them. It
      // fills eight of the eleven lines and leaves the rest of the page empty.
      for (let y = -27; y < 12; y += 5.4) {
        canvas.fill(scrawl(random, -20, y, between(random, 26, 43), 0.9), '#35507a');
      }
      const rings: Path = [];
      // Each ring reaches from -30.6 to -24.6 and so grips the page's edge at -28.
      for (let y = -32; y < 34; y += 4.4) rings.push(...box(-30.6, y, 6, 1.3, 0.6));
      canvas.fill(rings, '#c9ced6');
    },
    -0.12,
  );
  canvas.at(
    width * 0.5 - unit * 2,
    height * 0.5 + unit * 16,
    unit * 0.94,
    () => {
      const pen = box(-2, -27, 4, 50, 1.4);
      shadow(pen, 0.6);
      canvas.fill(pen, { from: [-2, 0], to: [2, 0], colors: ['#ffd76a', '#f0a63a', '#c9792a'] });
      canvas.fill(shape('M -2 22 L 2 22 L 0 30 Z'), '#f6e2c0');
      canvas.fill(shape('M -0.7 27.2 L 0.7 27.2 L 0 30 Z'), '#2b2b33');
      canvas.fill(box(-2, -29, 4, 5, 1.4), '#e9718a');
    },
    0.5,
  );

  canvas.at(width * 0.5 + unit * 27, height * 0.5 - unit * 9, unit, () => {
    const saucer = ellipse(0, 0, 23);
    shadow(saucer, 1.5);
    canvas.fill(saucer, { from: [-8, -10], radius: 34, colors: ['#ffffff', '#f2ece4', '#cfc2b8'] });
    // Cutting the smaller disc out of the larger leaves a thin ring, half a unit wide.
    canvas.fill(without(ellipse(0, 0, 20.4), ellipse(0, 0, 19.9)), '#4f8f9a');
    const handle = stroke([[9, 8, 17.4, 15.4]], 4.4);
    // Cup and handle share one shadow, so that neither darkens the other. The handle starts inside
    // the cup's radius of 15 and is filled first, which hides the joint.
    shadow([...ellipse(0, 0, 15), ...handle], 0.8);
    canvas.fill(handle, '#3f8390');
    canvas.fill(ellipse(0, 0, 15), {
      from: [-6, -6],
      radius: 24,
      colors: ['#8fd0d8', '#4f9aa6', '#2f6a78'],
    });
    canvas.fill(ellipse(0, 0, 13), {
      from: [-4, -4],
      radius: 18,
      colors: ['#c98a55', '#8f552e', '#5f341d'],
    });
    // Three hearts, each inside the last, in milk, coffee and milk again, make the pattern in the
    // foam.
    const milk = '#fbeeda';
    canvas.fill(
      shape(
        'M 0 10.6 C -11 4 -11.4 -5 -6 -7.4 C -3 -8.6 -0.8 -6.6 0 -4.4 C 0.8 -6.6 3 -8.6 6 -7.4 C 11.4 -5 11 4 0 10.6 Z',
      ),
      milk,
    );
    canvas.fill(
      shape(
        'M 0 7 C -7 2.6 -7.4 -3 -4.6 -4.4 C -2.6 -5.2 -0.8 -3.4 0 -1.4 C 0.8 -3.4 2.6 -5.2 4.6 -4.4 C 7.4 -3 7 2.6 0 7 Z',
      ),
      '#b9784a',
    );
    canvas.fill(
      shape(
        'M 0 4 C -4 1.4 -4 -1.6 -2.4 -2.2 C -1.2 -2.6 -0.4 -1.4 0 -0.2 C 0.4 -1.4 1.2 -2.6 2.4 -2.2 C 4 -1.6 4 1.4 0 4 Z',
      ),
      milk,
    );
  });
  canvas.at(width * 0.5 + unit * 30, height * 0.5 + unit * 31, unit, () => {
    const cookie = blob([-9, -1, -6, -7, 1, -9, 8, -5, 9, 2, 5, 8, -2, 9, -8, 5]);
    shadow(cookie, 0.7);
    canvas.fill(cookie, { from: [-3, -3], radius: 14, colors: ['#e9b878', '#c98a4a', '#9a5f2e'] });
    for (const [x, y] of [
      [-4, -2],
      [2, -5],
      [4, 1],
      [-1, 4],
      [-5, 3.4],
      [0, -0.6],
    ])
      canvas.fill(ellipse(x, y, 1.3, 1), '#4f2a18');
  });
  // Tied to the upper right corner and not to the centre, with the stem just outside the picture.
  canvas.at(width + unit * 2, -unit * 2, unit, () => {
    // The seven leaves are one shape turned from 1.5 to 3.18 radians, that is from nearly straight
    // down round to the left. Each drops its shadow on those before it.
    for (let i = 0; i < 7; i++) {
      canvas.at(
        0,
        0,
        1,
        () => {
          const leaf = shape('M 0 0 C 8 -8 24 -8 36 0 C 24 8 8 8 0 0 Z');
          shadow(leaf, 1.2);
          canvas.fill(leaf, {
            from: [0, -6],
            to: [0, 6],
            colors: ['#6fb86a', '#3f8f55', '#2a6a45'],
          });
          canvas.fill(stroke([[1, 0, 33, 0]], 0.6, 0.2), '#a9dc9a');
        },
        1.5 + i * 0.28,
      );
    }
  });
};
