import type { CSSProperties } from 'react';
import { StyleSheet } from 'react-native';

import type { PictureProps } from './Picture';

/**
 * React Native's image draws itself three times in a browser. Where many come at once, in a list that is
 * scrolled while messages arrive, React takes that for an endless loop and throws.
 */
export const Picture = ({ uri, style, onError }: PictureProps) => (
  <img
    aria-hidden
    alt=""
    draggable={false}
    src={uri}
    onError={() => onError(`Failed to load resource ${uri}`)}
    style={{ ...FIT, ...(StyleSheet.flatten(style) as CSSProperties) }}
  />
);

const FIT: CSSProperties = { objectFit: 'cover', flexShrink: 0, pointerEvents: 'none' };
