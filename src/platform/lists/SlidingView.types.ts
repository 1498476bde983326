import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { SharedValue } from 'react-native-reanimated';

export interface SlidingViewProps {
  /** How far to the right it stands, none while it has never been moved. */
  offset: SharedValue<number> | null;
  style: StyleProp<ViewStyle>;
  children: ReactNode;
}
