import { clamp, isPositiveFinite } from '@/lib/numbers';

/** The small picture of a voice message: how loud each equal slice of it is. It is sent with the clip. */
const WAVEFORM_MAX_LENGTH = 100;
export const WAVEFORM_MAX_VALUE = 31;

/** What is quieter counts as silence. */
const FLOOR_DB = -50;
/** A whisper is raised no further, or its background noise would look like speech. */
const MAX_GAIN = 3;
const PCM_BAR_MS = 100;

/** One reading of the microphone's level. */
export interface LevelSample {
  /** Since the start of the take. */
  atMs: number;
  /** 0 is full scale. */
  db: number;
}

const isBar = (value: unknown) =>
  Number.isInteger(value) && (value as number) >= 0 && (value as number) <= WAVEFORM_MAX_VALUE;

export const isValidWaveform = (value: unknown): value is number[] =>
  Array.isArray(value) &&
  value.length > 0 &&
  value.length <= WAVEFORM_MAX_LENGTH &&
  value.every(isBar);

/** From 0 to 1. */
const dbToAmplitude = (db: number) => (Number.isFinite(db) ? clamp(1 - db / FLOOR_DB, 0, 1) : 0);

/** Stretched so that the loudest bar is full; nothing for silence. */
const quantize = (amplitudes: readonly number[]) => {
  const loudest = Math.max(...amplitudes);
  if (loudest <= 0) return null;
  const gain = Math.min(1 / loudest, MAX_GAIN);
  return amplitudes.map((amplitude) => Math.round(amplitude * gain * WAVEFORM_MAX_VALUE));
};

const mean = (values: readonly number[]) =>
  values.reduce((sum, value) => sum + value, 0) / values.length;

/** Equal slices of a list, each with at least one value. */
const slices = <Values extends ArrayLike<number>>(values: Values, count: number) =>
  Array.from({ length: count }, (_, i) => {
    const start = Math.floor((i * values.length) / count);
    const end = Math.max(start + 1, Math.floor(((i + 1) * values.length) / count));
    return Array.prototype.slice.call(values, start, end) as number[];
  });

/** Of a take and its length; nothing when all of it is silent. */
export const buildWaveform = (samples: readonly LevelSample[], durationMs: number) => {
  const heard = samples.filter(({ atMs }) => atMs >= 0 && Number.isFinite(atMs));
  if (!heard.length || !isPositiveFinite(durationMs)) return null;
  const bars: number[][] = Array.from(
    { length: Math.min(heard.length, WAVEFORM_MAX_LENGTH) },
    () => [],
  );
  for (const { atMs, db } of heard) {
    const at = Math.floor((atMs / durationMs) * bars.length);
    bars[Math.min(at, bars.length - 1)].push(dbToAmplitude(db));
  }
  const amplitudes: number[] = [];
  // A slice that the readings left out is as loud as the one before it.
  for (const bar of bars) amplitudes.push(bar.length ? mean(bar) : (amplitudes.at(-1) ?? 0));
  return quantize(amplitudes);
};

const loudness = (samples: readonly number[]) => {
  const squares = samples.filter(Number.isFinite).map((sample) => sample * sample);
  return squares.length ? dbToAmplitude(10 * Math.log10(mean(squares))) : 0;
};

/** The same from the sound itself, where 1 is full scale. */
export const buildWaveformFromPcm = (samples: ArrayLike<number>, sampleRate: number) => {
  if (!samples.length || !isPositiveFinite(sampleRate)) return null;
  const durationMs = (samples.length / sampleRate) * 1000;
  const count = Math.max(1, Math.min(WAVEFORM_MAX_LENGTH, Math.round(durationMs / PCM_BAR_MS)));
  return quantize(slices(samples, count).map(loudness));
};

/** For as many bars as there is room for: neighbours are averaged, or values repeated. */
export const resampleWaveform = (values: readonly number[], count: number) =>
  values.length && count > 0 ? slices(values, count).map(mean) : [];
