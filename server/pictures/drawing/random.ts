import { crc32 } from 'node:zlib';

/** A row of numbers from 0 to 1 that is the same for the same seed. */
export function randomFrom(seed: string): () => number {
  let state = crc32(seed) | 1;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296;
  };
}

/** A line between 0 and 1 that is rough at every scale, with soft hills or with sharp peaks. */
export function roughLine(
  random: () => number,
  points: number,
  roughness: number,
  peaks = false,
): number[] {
  const wave = (x: number) => (peaks ? (Math.asin(Math.sin(x)) * 2) / Math.PI : Math.sin(x));
  const waves = Array.from({ length: 6 }, (_, octave) => ({
    height: roughness ** octave,
    turns: 2 ** octave * (0.7 + random() * 0.6),
    phase: random() * Math.PI * 2,
  }));
  const sum = waves.reduce((total, wave) => total + wave.height, 0);
  return Array.from({ length: points }, (_, i) => {
    const x = (i / (points - 1)) * Math.PI * 2;
    const value = waves.reduce(
      (total, { height, turns, phase }) => total + wave(x * turns + phase) * height,
      0,
    );
    return 0.5 + value / sum / 2;
  });
}
