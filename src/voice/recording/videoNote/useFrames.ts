/*
 * Gives seven stills of a take, filled in place as they come, and owns their files until the clip
 * changes or the view goes.
 */
import { useEffect, useState } from 'react';

import { discardOwnCopy } from '@/media/uploads/assets';
import { videoFrames } from '@/media/uploads/frames';

import { filmstripTimesMs } from './captureRules';
import type { RecordedClip } from '../takes';

const TILES = 7;

/** Stills from the whole of a take, each as soon as it is there. */
export const useFrames = ({ uri, durationMs }: RecordedClip) => {
  const [frames, setFrames] = useState<(string | undefined)[]>(() => Array(TILES).fill(undefined));
  useEffect(() => {
    const made: string[] = [];
    let isGone = false;
    const show = (index: number, frame?: string) => {
      if (!frame) return;
      // This one came after the cleanup had gone through its list, so it is discarded here.
      if (isGone) return discardOwnCopy(frame);
      made.push(frame);
      setFrames((known) => known.map((other, i) => (i === index ? frame : other)));
    };
    // The last argument lets the maker ask whether stills are still wanted.
    void videoFrames(uri, filmstripTimesMs(durationMs, TILES), show, () => !isGone);
    return () => {
      isGone = true;
      made.forEach(discardOwnCopy);
    };
  }, [uri, durationMs]);
  return frames;
};
