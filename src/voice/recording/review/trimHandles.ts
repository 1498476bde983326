import { MIN_TRIM_MS } from './trimming';

/** Of what a finger can touch of a handle. */
export const HANDLE_HALF = 16;

/** What a handle must leave between itself and the other one, as a share of the take. */
export const minWindow = (durationMs: number) => Math.min(1, MIN_TRIM_MS / Math.max(durationMs, 1));

/** Where a handle stands that was dragged by a share of the track. */
export const dragHandle = (
  edge: 'start' | 'end',
  from: number,
  by: number,
  other: number,
  least: number,
) => {
  'worklet';
  const place = from + by;
  return edge === 'start'
    ? Math.max(0, Math.min(place, other - least))
    : Math.min(1, Math.max(place, other + least));
};

/** How far what can be touched of a handle gives way to the other one, or a long take's would hide each other. */
export const giveWay = (edge: 'start' | 'end', gap: number) => {
  'worklet';
  const by = Math.max(0, HANDLE_HALF - gap / 2);
  return edge === 'start' ? -by : by;
};
