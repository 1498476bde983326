/*
 * Draws a waveform as 40 upright SVG strokes and turns a played share into a count of them, 0.5
 * giving 20. An empty or absent waveform gives bars of equal height.
 */
import { resampleWaveform, WAVEFORM_MAX_VALUE } from '../waveform';

const BARS = 40;
const BAR_WIDTH = 2;
const STEP = 3.5;
const LEAST_HEIGHT = 3;
const PLAIN_HEIGHT = 5;

export const TRACK = { width: 140, height: 18, lineWidth: BAR_WIDTH };

const heightsOf = (waveform: readonly number[] | undefined) =>
  waveform?.length
    ? resampleWaveform(waveform, BARS).map(
        (value) => LEAST_HEIGHT + (value / WAVEFORM_MAX_VALUE) * (TRACK.height - LEAST_HEIGHT),
      )
    : Array<number>(BARS).fill(PLAIN_HEIGHT);

/** The bars as upright strokes, whose round ends add half a width each. */
export const waveformStrokes = (waveform: readonly number[] | undefined) =>
  heightsOf(waveform).map((height, i) => {
    // A height of 18 reaches 8 from the middle, y 1 to 17, and the round ends fill the rest.
    const reach = (height - BAR_WIDTH) / 2;
    const x = BAR_WIDTH / 2 + i * STEP;
    const [top, bottom] = [TRACK.height / 2 - reach, TRACK.height / 2 + reach];
    return `M${x} ${top.toFixed(2)}V${bottom.toFixed(2)}`;
  });

export const playedBars = (share: number) => Math.round(share * BARS);
