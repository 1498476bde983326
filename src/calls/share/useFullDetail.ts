import type { RemoteVideoTrack } from 'livekit-client';
import { useEffect } from 'react';

import type { Size } from '@/lib/geometry';

import type { TrackRef } from '../room/client';

/**
 * Others' pictures arrive only as sharp as the views that show them are large, and an enlarged view is still a
 * small one. What is read in it needs all there is: so a larger view is made up, which shows nothing.
 */
export const useFullDetail = (
  { publication }: TrackRef,
  isOn: boolean,
  { width, height }: Size,
) => {
  const track = publication?.track as Partial<RemoteVideoTrack> | undefined;
  useEffect(() => {
    // One's own screen has no such thing.
    if (!isOn || !track?.isAdaptiveStream) return undefined;
    const view = {
      element: {},
      width: () => width,
      height: () => height,
      visible: false,
      pictureInPicture: false,
      visibilityChangedAt: undefined,
      observe() {},
      stopObserving() {},
    };
    track.observeElementInfo?.(view);
    return () => track.stopObservingElementInfo?.(view);
  }, [track, isOn, width, height]);
};
