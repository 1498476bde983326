import type { ReactNode } from 'react';
import { ScrollView, type ScrollViewProps } from 'react-native';

/** The browser shrinks the page by itself, and keeps a focused field in sight. */
export const KeyboardProvider = ({ children }: { children: ReactNode }) => children;

export const KeyboardAwareScrollView = ({
  bottomOffset: _,
  ...props
}: ScrollViewProps & { bottomOffset?: number }) => <ScrollView {...props} />;
