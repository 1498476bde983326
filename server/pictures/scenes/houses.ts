/*
 * Builds a row of houses as plain numbers and then scatters lit windows over them. The caller
 * fills the walls between the two calls, since skyline draws nothing and litWindows paints over
 * what is already there. Both need the same foot and scale, or the windows will not fit the
 * houses.
 */
import { type Frame, between } from './scenery';
import { type Path, box } from '../drawing/shapes';

interface House {
  x: number;
  top: number;
  width: number;
}

/** A row of houses side by side, higher towards the middle. */
export function skyline(
  { width, unit, random }: Frame,
  foot: number,
  tallest: number,
  scale: number,
) {
  const houses: House[] = [];
  for (let x = -unit * 4; x < width;) {
    const across = unit * between(random, 6, 13) * scale;
    // The factor is 1 for a house centred in the picture and 0.45 for one centred on an edge.
    const middle = 1 - Math.abs((x + across / 2) / width - 0.5) * 1.1;
    houses.push({ x, top: foot - tallest * middle * between(random, 0.45, 1), width: across });
    x += across + unit * between(random, -0.5, 1) * scale;
  }
  return houses;
}

export function litWindows(
  { canvas, unit, random }: Frame,
  houses: House[],
  foot: number,
  scale: number,
  share: number,
) {
  const glows: Record<string, Path> = {
    '#ffd58a': [],
    '#ffb65c': [],
    '#fff1c9': [],
    '#9fd0ff': [],
  };
  const colors = Object.keys(glows);
  const step = unit * 1.5 * scale;
  for (const house of houses) {
    const columns = Math.max(2, Math.floor((house.width - step * 0.8) / step));
    // The extra quarter step is half the gap between windows, which centres the row. For a width
    // of 9 and a step of 1.5 there are 5 columns and a margin of 1.125 on both sides.
    const margin = (house.width - columns * step) / 2 + step * 0.25;
    for (let y = house.top + step; y < foot - step; y += step * 1.35) {
      for (let column = 0; column < columns; column++) {
        if (random() > share) continue;
        // The power pulls the index towards 0, so about 42% of the lit windows take the first
        // colour and 16% the last.
        const color = colors[Math.floor(random() ** 1.6 * colors.length)];
        glows[color].push(...box(house.x + margin + column * step, y, step * 0.5, step * 0.75));
      }
    }
  }
  for (const color of colors) canvas.fill(glows[color], color, { opacity: 0.9 });
}
