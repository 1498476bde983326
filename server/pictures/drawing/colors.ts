/** "#rrggbb" or "#rrggbbaa". */
export type Color = string;

type Rgba = [number, number, number, number];

function parseColor(color: Color): Rgba {
  // Six hex digits become one number that is cut into bytes: "#160d20" gives 22, 13 and 32. These
  // stay within 0 to 255, while alpha runs from 0 to 1.
  const value = parseInt(color.slice(1, 7), 16);
  const alpha = color.length > 7 ? parseInt(color.slice(7, 9), 16) / 255 : 1;
  return [value >> 16, (value >> 8) & 255, value & 255, alpha];
}

/** The colours and all shades between them, four numbers each; one colour alone gives one entry. */
export function colorTable(colors: Color[]): Float32Array {
  const stops = colors.map(parseColor);
  const size = stops.length === 1 ? 1 : 1024;
  const table = new Float32Array(size * 4);
  for (let i = 0; i < size; i++) {
    const place = size === 1 ? 0 : (i / (size - 1)) * (stops.length - 1);
    // Stops one short of the last colour, so that there is a next one to blend with. With three
    // colours the last entry has place 2, stop 1 and a share of 1, which is exactly the third
    // colour.
    const stop = Math.min(Math.floor(place), Math.max(0, stops.length - 2));
    const next = stops[stop + 1] ?? stops[stop];
    for (let k = 0; k < 4; k++) {
      table[i * 4 + k] = stops[stop][k] + (next[k] - stops[stop][k]) * (place - stop);
    }
  }
  return table;
}

export function mix(first: Color, second: Color, share: number): Color {
  const to = parseColor(second);
  const mixed = parseColor(first).map((value, i) => value + (to[i] - value) * share);
  // Alpha goes back to 0 to 255, to be written as two digits like the others.
  mixed[3] *= 255;
  return `#${mixed.map((value) => Math.round(value).toString(16).padStart(2, '0')).join('')}`;
}

export const darker = (color: Color, share: number) => mix(color, '#160d20', share);
export const lighter = (color: Color, share: number) => mix(color, '#ffffff', share);
/**
 * Replaces an alpha the colour already has instead of multiplying it.
 */
export const faded = (color: Color, alpha: number) =>
  `${color.slice(0, 7)}${Math.round(alpha * 255)
    .toString(16)
    .padStart(2, '0')}`;
