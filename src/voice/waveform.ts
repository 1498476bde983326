export const WAVEFORM_MAX_LENGTH = 100;
export const WAVEFORM_MAX_VALUE = 31;

const isBar = (value: unknown) =>
  Number.isInteger(value) && (value as number) >= 0 && (value as number) <= WAVEFORM_MAX_VALUE;

export const isValidWaveform = (value: unknown): value is number[] =>
  Array.isArray(value) &&
  value.length > 0 &&
  value.length <= WAVEFORM_MAX_LENGTH &&
  value.every(isBar);
