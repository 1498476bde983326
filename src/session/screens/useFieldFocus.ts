import { useFocusEffect } from 'expo-router';
import { useCallback, type RefObject } from 'react';
import type { TextInput } from 'react-native';

import { afterTransition } from '@/platform/afterTransition';
import { useAppSelector } from '@/store/hooks';

import { selectShowLogin } from '../selectors';

/** Opens the keyboard for a field whenever its screen comes up, also from under the splash. */
export function useFieldFocus(field: RefObject<TextInput | null>) {
  const canType = useAppSelector(selectShowLogin);
  useFocusEffect(
    useCallback(() => {
      if (canType) return afterTransition(() => field.current?.focus());
    }, [canType, field]),
  );
}
