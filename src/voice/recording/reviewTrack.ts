import { MIN_TRIM_MS } from './trimming';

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
