import { useSyncExternalStore } from 'react';

import type { Rect } from '@/lib/geometry';
import { createListeners } from '@/lib/listeners';
import type { Pixels } from '@/platform/viewSnapshot/pixels';

import type { DissolveParticle } from './particles';

/** A bubble that is falling apart. */
export interface DissolveJob {
  key: string;
  image: Pixels;
  /** Where the bubble stood, in window coordinates. */
  rect: Rect;
  particles: readonly DissolveParticle[];
  durationMs: number;
  /** Pixels of the picture per point. */
  scale: number;
  /** The particles cover the bubble. */
  onShown?: () => void;
  onRemoved?: () => void;
}

const { subscribe, tell } = createListeners();
let jobs: readonly DissolveJob[] = [];

function replace(next: readonly DissolveJob[]) {
  jobs = next;
  tell();
}

export const addDissolve = (job: DissolveJob) => replace([...jobs, job]);

export function removeDissolve(key: string) {
  const removed = jobs.find((job) => job.key === key);
  if (!removed) return;
  replace(jobs.filter((job) => job !== removed));
  removed.onRemoved?.();
}

export const runningDissolves = () => jobs;

export const useDissolves = () =>
  useSyncExternalStore(subscribe, runningDissolves, runningDissolves);
