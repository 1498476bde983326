import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

import type { RowOffset } from './rowTouch';

export interface SlidingViewProps {
  /** None while it has never been moved. */
  offset: RowOffset | null;
  style: StyleProp<ViewStyle>;
  children: ReactNode;
}
