import { StyleSheet, type ImageStyle } from 'react-native';

import { domStyle } from './domStyle';
import type { PictureProps } from './Picture';

/**
 * React Native's image draws itself three times in a browser. Where many come at once, in a list that is
 * scrolled while messages arrive, React takes that for an endless loop and throws.
 */
export const Picture = ({ uri, style, onError, onLoad, fades, isBlurred }: PictureProps) => (
  <img
    ref={fades ? fadeIn : undefined}
    aria-hidden
    alt=""
    draggable={false}
    src={uri}
    onLoad={onLoad}
    onError={() => onError(`Failed to load resource ${uri}`)}
    {...domStyle([styles.picture, isBlurred && styles.blurred, style])}
  />
);

const FADE_MS = 160;

function fadeIn(image: HTMLImageElement | null) {
  if (!image || image.complete) return;
  const fade = () => {
    image.style.opacity = '';
    image.animate({ opacity: [0, 1] }, FADE_MS);
  };
  // The browser would draw it line by line as it comes, and the fading would take it away again.
  image.style.opacity = '0';
  image.addEventListener('load', fade, { once: true });
}

const styles = StyleSheet.create({
  picture: { objectFit: 'cover', flexShrink: 0, pointerEvents: 'none' },
  blurred: { filter: 'blur(40px)' } as ImageStyle,
});
