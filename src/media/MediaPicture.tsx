import { useState } from 'react';

import { captureImageError } from '@/lib/clientLog';
import { Picture, type PictureProps } from '@/platform/Picture';
import { MissingPicture } from '@/ui/controls';
import { normalizeImageUri } from '@/ui/format/imageUri';

interface MediaPictureProps extends Pick<PictureProps, 'style' | 'isBlurred' | 'isEnlarged'> {
  /** On this device. */
  localUri?: string;
  uri?: string | null;
  surface: 'message' | 'poster' | 'preview' | 'avatar';
  /** It has come, or can't be had. */
  onSettled?: (hasCome: boolean) => void;
}

const NONE: readonly string[] = [];

/** Shows the sender's own file as long as it is there, so that nothing flickers, and then the server's copy. */
export function MediaPicture({ localUri, uri, surface, onSettled, ...look }: MediaPictureProps) {
  const [missing, setMissing] = useState(NONE);
  const addresses = [localUri, normalizeImageUri(uri)].filter((address) => address != null);
  const address = addresses.find((one) => !missing.includes(one));
  if (!addresses.length) return null;
  if (!address) return <MissingPicture onReconnect={() => setMissing(NONE)} />;
  return (
    <Picture
      // Otherwise a browser shows the old picture until the new one has come.
      key={address}
      uri={address}
      fades
      {...look}
      onLoad={() => onSettled?.(true)}
      onError={(reason) => {
        captureImageError(surface, address, reason);
        if (address === addresses.at(-1)) onSettled?.(false);
        setMissing((others) => [...others, address]);
      }}
    />
  );
}
