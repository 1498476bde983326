import { Image, type ImageStyle, type StyleProp } from 'react-native';

import { fileAddress } from './fileAddress';

export interface PictureProps {
  uri: string;
  style: StyleProp<ImageStyle>;
  onError: (reason: unknown) => void;
}

/** Screen readers pass over it: a name stands beside it. */
export const Picture = ({ uri, style, onError }: PictureProps) => (
  <Image
    aria-hidden
    // Rows of a list come and go: a picture that is at hand must not fade in each time.
    fadeDuration={0}
    // Decoded whole, a few photos from a camera would fill the memory.
    resizeMethod="resize"
    source={{ uri: fileAddress(uri) }}
    onError={({ nativeEvent }) => onError(nativeEvent.error)}
    style={style}
  />
);
