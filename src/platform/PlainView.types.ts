import type { Ref } from 'react';
import type { View, ViewProps } from 'react-native';

export type PlainViewProps = Pick<
  ViewProps,
  'children' | 'style' | 'role' | 'aria-hidden' | 'onTouchStart' | 'onPointerDown'
> & { ref?: Ref<View> };
