import type { ViewProps } from 'react-native';

export interface StreamViewProps {
  stream: MediaStream;
  mirror?: boolean;
  /** Of views that overlap, the one with the larger number lies on top. */
  zOrder?: number;
  style?: ViewProps['style'];
}
