/*
 * Paints a cat on a window sill that looks out over roofs in the evening. The picture is built
 * from far to near: sky, clouds, hill and houses, which are then put out of focus as a whole,
 * followed by the sharp window frame, sill, curtains, cat and flower pot. Lengths are mostly in
 * units, while heights follow the picture, so the scene adapts to other proportions. The cat has
 * its own coordinates and uses no random numbers.
 */
import { drawPot } from './indoors';
import { type Frame, type Scene, between, cloud, fillDown, light, ridge } from './scenery';
import { darker, lighter } from '../drawing/colors';
import { blob, box, ellipse, shape, stroke } from '../drawing/shapes';

export const catOnSill: Scene = (frame) => {
  const { canvas, width, height, unit, random } = frame;
  const sill = height * 0.8;
  // Outside: a wet spring evening over the roofs, out of focus.
  fillDown(frame, 0, height, ['#7fb0d6', '#bcd6e2', '#ffe2bd', '#ffc49a']);
  cloud(frame, width * 0.25, height * 0.2, unit * 44, '#e3edf2');
  cloud(frame, width * 0.8, height * 0.32, unit * 50, '#f4e3da');
  canvas.fill(ridge(frame, height * 0.5, unit * 9, 0.5), '#8fae98');
  // Starts left of the picture so that no gap opens at the edge. The steps of 13 to 21 units
  // against widths of 11 to 16 let houses overlap slightly or leave a gap where the hill shows.
  for (let x = -unit * 4; x < width; x += unit * between(random, 13, 21)) {
    const top = height * between(random, 0.52, 0.62);
    const across = unit * between(random, 11, 16);
    const wall = ['#e9a97c', '#d98a72', '#f0c79a', '#c98f86'][Math.floor(random() * 4)];
    // As high as the whole picture, so it surely reaches below the sill, which covers the rest
    // later.
    canvas.fill(box(x, top, across, height), wall);
    canvas.fill(
      [[x - unit, top, x + across / 2, top - unit * 6, x + across + unit, top]],
      '#9a5a50',
    );
    canvas.fill(
      [
        ...box(x + across * 0.2, top + unit * 4, unit * 2.4, unit * 3),
        ...box(x + across * 0.6, top + unit * 4, unit * 2.4, unit * 3),
      ],
      '#fff0b8',
    );
  }
  // Has to stay between the houses and the window frame: what is painted by now is the distant
  // view, and what follows should be sharp.
  canvas.defocus(unit * 0.7);
  light(frame, width * 0.7, height * 0.42, unit * 60, '#ffdca0', 0.4);

  const wood = '#fbf4ea';
  // The bar ends 20 units left of the centre. The cat's body reaches less than 19 units to the
  // left of its own middle, so the bar stays visible beside it.
  const middle = width * 0.5 - unit * 24;
  canvas.fill(box(middle, 0, unit * 4, sill), {
    from: [middle, 0],
    to: [middle + unit * 4, 0],
    colors: ['#ffffff', wood, '#d8c9bd'],
  });
  canvas.fill(box(0, sill - unit * 3.4, width, unit * 4), {
    from: [0, sill - unit * 3.4],
    to: [0, sill],
    colors: ['#ffffff', '#dccfc4'],
  });
  canvas.fill(box(0, sill, width, height - sill), {
    from: [0, sill],
    to: [0, height],
    colors: ['#fffaf2', '#f0e2d4', '#c9b3a6'],
  });
  for (const side of [0, 1]) {
    const edge = side ? width + unit * 2 : -unit * 2;
    const sway = side ? -1 : 1;
    // Each fold is filled all the way from the edge to its own x. The widest, 17.6 units, must
    // therefore come first and the narrowest, 4 units, last, or one fold would hide the others.
    for (let fold = 4; fold >= 0; fold--) {
      const x = edge + sway * unit * (4 + fold * 3.4);
      canvas.fill(
        shape(
          `M ${edge} -5 L ${x} -5 C ${x + sway * unit * 2} ${height * 0.3} ${x - sway * unit * 3} ${height * 0.6} ${x - sway * unit} ${height + 5} L ${edge} ${height + 5} Z`,
        ),
        { from: [x - sway * unit * 5, 0], to: [x, 0], colors: ['#c9808a', '#f0b5b0'] },
      );
    }
  }
  drawCat(frame, width * 0.53, sill + unit * 5);
  // The distance to the cat grows with the width but stops at 44 units. In a picture 100 units
  // wide the pot stands 24 units right of the centre, in one of 200 units it stands at 32 and not
  // at 60.
  drawPot(
    frame,
    width * 0.5 - unit * 12 + Math.min(width * 0.36, unit * 44),
    sill + unit * 6,
    unit * 0.5,
  );
};

/**
 * The point given is the middle of the cat's base; the ears rise to -75 and the tail hangs below
 * 0, over the front of the sill. No eyes or nose are drawn, so the cat is seen from behind. Tail
 * and ears come before body and head, which cover the places where they join.
 */
function drawCat({ canvas, unit }: Frame, x: number, foot: number) {
  const fur = '#e98f45';
  const dark = '#b9602a';
  canvas.at(x, foot, unit * 0.86, () => {
    canvas.fill(ellipse(4, 0, 26, 4), '#7a4a4a60', { blur: 4 });
    const body = shape(
      'M -1 -46 C 12 -46 15 -36 17 -25 C 20 -14 22 -5 17 0 C 12 2.6 -12 2.6 -17 0 C -22 -5 -20 -14 -17 -25 C -15 -36 -12 -46 -1 -46 Z',
    );
    const head = blob([
      -14, -55, -12, -64, 0, -67, 12, -64, 14, -55, 10, -46.5, 0, -44, -10, -46.5,
    ]);
    // Kept as a path because it is used twice, as the fill and as the clip for its stripes. It
    // begins inside the body at (8, -3).
    const tail = stroke(shape('M 8 -3 C 24 -4 31 2 29 11 C 28 17 33 20 36 17'), 6.6, 4.6);
    canvas.fill(tail, { from: [14, 0], to: [34, 18], colors: [darker(fur, 0.12), fur] });
    canvas.fill(stroke(shape('M 23 -6 L 20 4 M 30 -1 L 23 6 M 34 8 L 24 9'), 1.8), dark, {
      clip: tail,
    });
    canvas.fill(shape('M -13.6 -57 L -13 -75 L -2 -66 Z M 13.6 -57 L 13 -75 L 2 -66 Z'), fur);
    canvas.fill(
      shape('M -11.6 -62 L -11.2 -70.6 L -5.4 -65.6 Z M 11.6 -62 L 11.2 -70.6 L 5.4 -65.6 Z'),
      dark,
    );
    canvas.fill(body, {
      from: [-18, -30],
      to: [20, -10],
      colors: [lighter(fur, 0.28), fur, darker(fur, 0.14)],
    });
    canvas.fill(
      stroke(
        shape(
          'M -6 -35 Q 0 -32.4 6 -35 M -7.4 -28 Q 0 -25 7.4 -28 M -7.8 -21 Q 0 -17.8 7.8 -21 M -7 -14 Q 0 -11 7 -14',
        ),
        2.4,
      ),
      dark,
      { clip: body },
    );
    // These stripes start outside the body, at x = 20 where it is only 17 wide, and the clip cuts
    // them off exactly at its outline.
    canvas.fill(
      stroke(
        shape(
          'M -20 -25 Q -15 -24.6 -13 -22 M -22 -17 Q -16.6 -16.6 -14.4 -13.6 M 20 -25 Q 15 -24.6 13 -22 M 22 -17 Q 16.6 -16.6 14.4 -13.6',
        ),
        2.2,
      ),
      dark,
      { clip: body },
    );
    canvas.fill(head, {
      from: [-14, -60],
      to: [14, -50],
      colors: [lighter(fur, 0.32), fur, darker(fur, 0.08)],
    });
    canvas.fill(
      stroke(shape('M 0 -67 L 0 -58.6 M -4.6 -66.4 L -4 -60 M 4.6 -66.4 L 4 -60'), 1.8),
      dark,
    );
    canvas.fill(
      stroke(
        shape(
          'M -14 -53 L -21 -54.6 M -13.4 -50.6 L -20.6 -49.6 M 14 -53 L 21 -54.6 M 13.4 -50.6 L 20.6 -49.6',
        ),
        0.4,
      ),
      '#fff6ea',
    );
    // The collar lies where head and body overlap, and its ends at 16 stick out on both sides.
    // Clipping to the two together trims the ends without cutting the band at either outline.
    canvas.fill(stroke(shape('M -16 -46 Q 0 -38.6 16 -46'), 2.2), '#3f8f96', {
      clip: [...body, ...head],
    });
  });
}
