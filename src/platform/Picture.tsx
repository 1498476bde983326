import { Image, StyleSheet, type ImageStyle, type StyleProp } from 'react-native';

import { fileAddress } from './files/fileAddress';
import { SharpPhoto } from './SharpPhoto';

export interface PictureProps {
  uri: string;
  style: StyleProp<ImageStyle>;
  onError: (reason: unknown) => void;
  onLoad?: () => void;
  /** It comes quietly when it has to be loaded. One that is at hand is there at once. */
  fades?: boolean;
  /** For what lies behind something else: only its colours show. */
  isBlurred?: boolean;
  /** A finger has enlarged it, for which it needs more pixels. It has to fill its parent, in its own shape. */
  isEnlarged?: boolean;
}

const FADE_MS = 160;

/** Screen readers pass over it: a name stands beside it. */
export const Picture = ({
  uri,
  style,
  onError,
  onLoad,
  fades = false,
  isBlurred,
  isEnlarged,
}: PictureProps) => (
  <>
    <Image
      aria-hidden
      fadeDuration={fades ? FADE_MS : 0}
      // Decoded whole, a few photos from a camera would fill the memory.
      resizeMethod="resize"
      blurRadius={isBlurred ? 25 : undefined}
      source={{ uri: fileAddress(uri) }}
      onLoad={onLoad}
      onError={({ nativeEvent }) => onError(nativeEvent.error)}
      style={style}
    />
    {isEnlarged && <SharpPhoto uri={fileAddress(uri)} style={StyleSheet.absoluteFill} />}
  </>
);
