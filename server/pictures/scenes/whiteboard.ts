/*
 * Paints a whiteboard with an app sketch, a chart, a checklist and sticky notes. The board, its
 * glare and the pens are placed in frame coordinates, while the drawing has its own system in
 * units around the middle of the board. Its lines all go through marker, on which frameOf, arrow
 * and phone build, and its writing goes through scribble. Since marker draws random numbers for
 * each point, adding a line changes the wobble of those after it.
 */
import { scrawl } from './indoors';
import { type Scene, between, fillDown } from './scenery';
import { type Color, faded } from '../drawing/colors';
import { box, ellipse, stroke, without } from '../drawing/shapes';

export const whiteboard: Scene = (frame) => {
  const { canvas, width, height, unit, random } = frame;
  fillDown(frame, 0, height, ['#cfd6dc', '#bcc5cd']);
  const edge = unit * 5;
  // One edge stays free above and 1.6 edges below, where the tray goes.
  const board = box(edge, edge, width - edge * 2, height - edge * 2.6, unit * 1.6);
  canvas.at(0, unit * 1.6, 1, () => canvas.fill(board, '#2a344060', { blur: unit * 3 }));
  canvas.fill(board, '#8d98a3');
  canvas.fill(
    box(
      edge + unit * 1.2,
      edge + unit * 1.2,
      width - edge * 2 - unit * 2.4,
      height - edge * 2.6 - unit * 2.4,
      unit * 0.6,
    ),
    { from: [0, 0], to: [width, height], colors: ['#ffffff', '#f6f9fb', '#e4eaef'] },
  );
  // A slanting band of glare, given as one polygon of x and y pairs. It lies under the writing
  // because it is filled first.
  canvas.fill(
    [
      [
        width * 0.5,
        edge + unit * 1.2,
        width * 0.68,
        edge + unit * 1.2,
        width * 0.4,
        height - edge * 1.9,
        width * 0.22,
        height - edge * 1.9,
      ],
    ],
    '#ffffff90',
    { blur: unit * 4 },
  );

  const [blue, red, green, black] = ['#2a5fc9', '#d9412f', '#2a9a5c', '#2b2f3a'];
  /** Drawn by hand: no line is quite straight. */
  const marker = (points: number[], color: Color, thick = 0.8) => {
    // Points are a flat list of x and y. Each segment gives four points, at 0, 1/4, 1/2 and 3/4 of
    // its length, each moved by up to 0.16 both ways. The end is left out because the next segment
    // starts there. For 0, 0, 8, 0 the x values are near 0, 2, 4 and 6.
    const line: number[] = [];
    for (let i = 0; i + 3 < points.length; i += 2) {
      for (let t = 0; t < 1; t += 0.25) {
        line.push(
          points[i] + (points[i + 2] - points[i]) * t + between(random, -0.16, 0.16),
          points[i + 1] + (points[i + 3] - points[i + 1]) * t + between(random, -0.16, 0.16),
        );
      }
    }
    // The last segment has no follower, so its end is added here, without wobble. Otherwise each
    // line would stop a quarter short.
    line.push(...points.slice(-2));
    canvas.fill(stroke([line], thick), faded(color, 0.9));
  };
  // The corners are slightly off on purpose of the numbers: the last stroke ends 0.6 above the
  // start, so the outline crosses itself instead of closing neatly.
  const frameOf = (x: number, y: number, w: number, h: number, color: Color) =>
    marker([x, y, x + w, y + 0.5, x + w - 0.4, y + h, x + 0.3, y + h - 0.3, x, y - 0.6], color);
  const arrow = (x: number, y: number, toX: number, toY: number, color: Color) => {
    marker([x, y, toX, toY], color);
    const angle = Math.atan2(toY - y, toX - x);
    // Goes back 2.6 from the tip, turned by about 29 degrees for 0.5. For an arrow to the right
    // that is 2.3 behind the tip and 1.2 above or below it; both barbs and the tip make one
    // stroke.
    const barb = (turn: number) => [
      toX - Math.cos(angle + turn) * 2.6,
      toY - Math.sin(angle + turn) * 2.6,
    ];
    marker([...barb(0.5), toX, toY, ...barb(-0.5)], color);
  };
  const scribble = (x: number, y: number, length: number, color: Color, size = 1) =>
    canvas.fill(scrawl(random, x, y, length, size), faded(color, 0.9));
  // The callback draws in the phone's own coordinates, with 0, 0 at the top left of a frame 17 by
  // 30, so the same content fits wherever the phone stands.
  const phone = (x: number, y: number, draw: () => void) => {
    canvas.at(x, y, 1, () => {
      frameOf(0, 0, 17, 30, black);
      marker([6.5, 27.6, 10.5, 27.6], black, 0.6);
      draw();
    });
  };
  // Raised by 0.3 edges because the margin below the board is 0.6 edges wider than the one above,
  // which puts the origin at the board's true middle.
  canvas.at(width / 2, height / 2 - edge * 0.3, unit * (width > height ? 1.12 : 0.98), () => {
    scribble(-38, -33, 30, black, 1.5);
    marker([-39, -30.4, -8, -30.8], red, 0.9);
    phone(-40, -22, () => {
      marker([5, 14, 8.5, 7, 12, 14, 5, 14], green);
      marker([8.5, 14, 8.5, 19], green);
      scribble(3.4, 23.4, 10, blue, 0.8);
    });
    arrow(-21.6, -7, -12, -7, red);
    phone(-10, -22, () => {
      for (let y = 4.6; y < 23; y += 6) {
        frameOf(2.6, y, 3.4, 3.4, green);
        scribble(7.6, y + 2.8, 6.4, blue, 0.7);
      }
    });
    arrow(8.4, -7, 18, -7, red);
    phone(20, -22, () => {
      canvas.fill(without(ellipse(8.5, 10, 5.4), ellipse(8.5, 10, 4.7)), faded(blue, 0.9));
      marker([6, 10, 8, 12.4, 11.6, 7.6], green);
      scribble(3.4, 20, 10, black, 0.8);
    });
    marker([-38, 32, -38, 15], black);
    marker([-38, 32, -9, 32], black);
    marker([-36, 29, -30, 27, -25, 28, -19, 22, -14, 20, -10, 14.6], red, 1);
    for (let i = 0; i < 3; i++) {
      frameOf(-3, 15 + i * 6, 3, 3, black);
      // Only the first two boxes get a tick; the third stays open.
      if (i < 2) marker([-2.4, 16.4 + i * 6, -1.3, 17.8 + i * 6, 1.2, 13.8 + i * 6], green, 0.9);
      scribble(2.6, 17.6 + i * 6, 13 - i * 2, black);
    }
    // The rows mix texts and numbers, so TypeScript sees each item as either. Number and String
    // below settle the type and leave the values as they are.
    [
      ['#ffe27a', 22, 13, -0.06],
      ['#ffb3c4', 33, 15, 0.08],
      ['#a9e0f4', 27, 25, 0.03],
    ].forEach(([color, x, y, turn]) => {
      canvas.at(
        Number(x),
        Number(y),
        1,
        () => {
          canvas.fill(box(0.4, 0.8, 9.6, 9.6), '#3a465440', { blur: 1 });
          canvas.fill(box(0, 0, 9.6, 9.6), String(color));
          for (let line = 3.4; line < 9; line += 2.4)
            scribble(1.4, line, between(random, 3, 6.4), black, 0.5);
        },
        Number(turn),
      );
    });
  });
  canvas.fill(box(width * 0.3, height - edge * 1.7, width * 0.4, unit * 2, unit * 0.6), '#77828d');
  // A pen starts 1.3 units above the tray and is 1.7 thick, so it overlaps the tray by 0.4. The
  // coloured cap covers the last 3 of its 9 units.
  [blue, red, green].forEach((color, i) => {
    const x = width * 0.36 + i * unit * 12;
    canvas.fill(
      box(x, height - edge * 1.7 - unit * 1.3, unit * 9, unit * 1.7, unit * 0.7),
      '#fbfcfd',
    );
    canvas.fill(
      box(x + unit * 6, height - edge * 1.7 - unit * 1.3, unit * 3, unit * 1.7, unit * 0.7),
      color,
    );
  });
};
