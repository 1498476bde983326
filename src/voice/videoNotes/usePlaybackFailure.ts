import { useEffect, useState } from 'react';

import { isLocalFile } from '@/platform/files/localFiles';
import { useAppSelector } from '@/store/hooks';

import { awaitMediaReady } from '../mediaReady';

/**
 * What becomes of a note that couldn't be played: the server may not be ready with it yet, and is asked again
 * for a while. A file of this device is broken until somebody taps it again.
 */
export const usePlaybackFailure = (uri: string) => {
  const told = useAppSelector(({ audioPlayback: { failure } }) =>
    failure?.uri === uri ? failure.seq : 0,
  );
  // The store forgets it when another clip fails.
  const [latest, setLatest] = useState(told);
  if (told > latest) setLatest(told);
  const [settled, setSettled] = useState(latest);
  const hasFailed = latest > settled;
  const isBroken = hasFailed && isLocalFile(uri);
  const isWaiting = hasFailed && !isBroken;
  useEffect(
    () => (isWaiting ? awaitMediaReady(uri, () => setSettled(latest)) : undefined),
    [isWaiting, uri, latest],
  );
  return { isWaiting, isBroken, forget: () => setSettled(latest) };
};
