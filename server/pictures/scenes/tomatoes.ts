/*
 * Draws a crate of tomatoes from above, standing on boards. Everything in the crate is measured in
 * units from the middle of the picture, with halfX and halfY as its half size. The fruit is
 * clipped to the inside of the crate, and the rim is painted afterwards with the same inner box as
 * its hole, so the edges meet exactly.
 */
import { boards } from './indoors';
import { type Scene, between, light } from './scenery';
import { darker, lighter } from '../drawing/colors';
import { type Path, box, ellipse, speck, stroke, without } from '../drawing/shapes';

export const tomatoes: Scene = (frame) => {
  const { canvas, width, height, unit, random } = frame;
  boards(frame, 0, '#8fa9a0', unit * 15);
  canvas.at(width / 2, height / 2, unit, () => {
    // Leaves 7 units around the crate and stops its growth at 56 by 46. A frame 100 units wide
    // gives a halfX of 43, one 200 wide gives 56.
    const [halfX, halfY] = [
      Math.min(width / unit / 2 - 7, 56),
      Math.min(height / unit / 2 - 7, 46),
    ];
    canvas.fill(box(-halfX + 2, -halfY + 3, halfX * 2, halfY * 2, 3), '#20302c90', { blur: 5 });
    canvas.fill(box(-halfX, -halfY, halfX * 2, halfY * 2, 2), '#c9935c');
    canvas.fill(box(-halfX + 4, -halfY + 4, halfX * 2 - 8, halfY * 2 - 8, 1), {
      from: [0, -halfY],
      to: [0, halfY],
      colors: ['#4f2f1c', '#7a4a2c'],
    });
    const inside = box(-halfX + 4, -halfY + 4, halfX * 2 - 8, halfY * 2 - 8, 1);
    const skins = ['#e0392b', '#ea5a2e', '#d92f3a', '#f08a2e', '#c9262f'];
    // The steps of 11.5 and 13 are smaller than the smallest fruit, 14.8 across, so neighbours
    // mostly overlap and little of the bottom shows. Lower rows are painted later and lie on top.
    for (let y = -halfY + 9; y < halfY; y += 11.5) {
      for (let x = -halfX + 8; x < halfX; x += 13) {
        // Rows whose rounded y is odd move sideways by 5, which breaks up the grid. The remainder
        // keeps the sign: with a halfY of 46 the row at -37 moves left, the one at 9 moves right
        // and the one at 32 stays.
        const [px, py] = [
          x + between(random, -2, 2) + (Math.round(y) % 2) * 5,
          y + between(random, -2, 2),
        ];
        const size = between(random, 7.4, 9.2);
        const skin = skins[Math.floor(random() * skins.length)];
        canvas.fill(ellipse(px + 1, py + 1.6, size), '#2a0f0a80', { blur: 2, clip: inside });
        canvas.fill(
          ellipse(px, py, size, size * 0.94),
          {
            from: [px - size * 0.35, py - size * 0.4],
            radius: size * 1.5,
            colors: [lighter(skin, 0.35), skin, skin, darker(skin, 0.4)],
          },
          { clip: inside },
        );
        canvas.fill(
          ellipse(px - size * 0.42, py - size * 0.46, size * 0.2, size * 0.12, -0.7),
          '#ffffffb0',
          { clip: inside },
        );
        const star: Path = [];
        const turn = random() * 6;
        // Five rays, 72 degrees apart from a random start, grow with the fruit and go into one
        // path for a single fill.
        for (let i = 0; i < 5; i++) {
          const angle = turn + (i / 5) * Math.PI * 2;
          star.push(
            ...stroke(
              [
                [
                  px + 1,
                  py - 0.5,
                  px + 1 + Math.cos(angle) * size * 0.48,
                  py - 0.5 + Math.sin(angle) * size * 0.48,
                ],
              ],
              1.7,
              0.4,
            ),
          );
        }
        canvas.fill(star, '#3f8a3c', { clip: inside });
      }
    }
    canvas.fill(without(box(-halfX, -halfY, halfX * 2, halfY * 2, 2), inside), {
      from: [-halfX, -halfY],
      to: [halfX, halfY],
      colors: ['#e5b57c', '#c48a54', '#a86f3e'],
    });
    // The rim is 4 wide, so 2 from the outer edge puts the nails in its middle.
    for (const x of [-halfX + 2, halfX - 2])
      for (const y of [-halfY + 2, halfY - 2]) canvas.fill(speck(x, y, 0.7), '#5a3a22');
  });
  light(frame, 0, 0, unit * 110, '#fff3d0', 0.3);
};
