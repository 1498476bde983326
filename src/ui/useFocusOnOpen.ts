import { useEffect, useRef } from 'react';
import type { TextInput } from 'react-native';

import { afterTransition } from '@/platform/afterTransition';

/** For the field in which the user types as soon as its screen is open. */
export const useFocusOnOpen = () => {
  const field = useRef<TextInput>(null);
  useEffect(() => afterTransition(() => field.current?.focus()), []);
  return field;
};
