import { createElement } from 'react';
import { StyleSheet, type ViewStyle } from 'react-native';

import { domStyle } from './domStyle';
import type { PlainViewProps } from './PlainView.types';

/** React Native's view has a dozen hooks for measures and gestures, which cost more than all the rest of a row. */
export const PlainView = ({ style, ...rest }: PlainViewProps) =>
  createElement('div', { ...rest, ...domStyle([styles.view$raw, style]) });

// As React Native's own, whose place the view takes.
const styles = StyleSheet.create({
  view$raw: {
    alignContent: 'flex-start',
    alignItems: 'stretch',
    backgroundColor: 'transparent',
    border: '0 solid black',
    boxSizing: 'border-box',
    display: 'flex',
    flexBasis: 'auto',
    flexDirection: 'column',
    flexShrink: 0,
    listStyle: 'none',
    margin: 0,
    minHeight: 0,
    minWidth: 0,
    padding: 0,
    position: 'relative',
    textDecoration: 'none',
    zIndex: 0,
  } as ViewStyle,
});
