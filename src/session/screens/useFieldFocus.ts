import { useFocusEffect } from 'expo-router';
import { useCallback, type RefObject } from 'react';
import type { TextInput } from 'react-native';

import { afterTransition } from '@/platform/afterTransition';
import { useAppSelector } from '@/store/hooks';

/** Opens the keyboard for a field whenever its screen comes up, also from under the splash. */
export function useFieldFocus(field: RefObject<TextInput | null>) {
  // Not the phase: it changes with every code that is checked, and the focus would jump back here.
  const canType = useAppSelector(({ auth }) => auth.phase !== 'unknown' && auth.jwt === null);
  useFocusEffect(
    useCallback(() => {
      if (canType) return afterTransition(() => field.current?.focus());
    }, [canType, field]),
  );
}
