/*
 * Captures a view into a temporary file and shows that as an image, with nothing drawn until the
 * first capture is there. A change of the view or its size captures anew. A failed capture and a
 * failed load both go to onError.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { Image, PixelRatio, type View } from 'react-native';
import { captureRef, releaseCapture } from 'react-native-view-shot';

import { captureSizeOptions } from './pixels';

export interface ViewPictureProps {
  view: View;
  width: number;
  height: number;
  /** From now on the picture can be seen. */
  onShown: () => void;
  onError: (reason: unknown) => void;
}

/** Looks as the view did when this appeared. */
export function ViewPicture({ view, width, height, onShown, onError }: ViewPictureProps) {
  const [uri, setUri] = useState<string>();
  // Keeps the callback out of the effect's dependencies, so that a new one doesn't capture again.
  const fail = useEffectEvent(onError);

  useEffect(() => {
    let file: string | undefined;
    let isWanted = true;
    captureRef(view, {
      format: 'png',
      quality: 1,
      result: 'tmpfile',
      ...captureSizeOptions({ width, height }, PixelRatio.get()),
    }).then(
      (taken) => {
        // The cleanup has already run and found no file to release, so a capture that comes late
        // is released here.
        if (!isWanted) return releaseCapture(taken);
        file = taken;
        setUri(taken);
      },
      (reason: unknown) => isWanted && fail(reason),
    );
    return () => {
      isWanted = false;
      if (file) releaseCapture(file);
    };
  }, [view, width, height]);

  if (!uri) return null;
  return (
    <Image
      aria-hidden
      source={{ uri }}
      // Android would fade it in.
      fadeDuration={0}
      onLoad={onShown}
      onError={({ nativeEvent }) => onError(nativeEvent.error)}
      style={{ width, height }}
    />
  );
}
