import type { CallNeed } from './keepRunning.types';

/** A page goes on with its call in the background. */
export const keepRunning = (need: CallNeed) => {};
