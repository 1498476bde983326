import type { ComponentProps } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';

import type { TransitionView as PhoneView } from './TransitionView';

interface Transition {
  transitionProperty?: string | string[];
  transitionDuration?: number;
  transitionDelay?: number;
}

const inMs = (time = 0) => `${time}ms`;

/** Browsers do it by themselves, once they are told in their own words. */
export function TransitionView({ style, ...rest }: ComponentProps<typeof PhoneView>) {
  const own = StyleSheet.flatten(style as ViewStyle & Transition);
  const { transitionProperty, transitionDuration, transitionDelay } = own;
  // What goes out of sight can be seen until it has.
  const isLeaving = (own as { visibility?: string }).visibility === 'hidden';
  const words = {
    transitionProperty: String(isLeaving ? [transitionProperty, 'visibility'] : transitionProperty),
    transitionDuration: inMs(transitionDuration),
    transitionDelay: inMs(transitionDelay),
  };
  return <View {...(rest as object)} style={[own, words as ViewStyle]} />;
}
