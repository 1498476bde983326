import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';

import { KeyboardAwareScrollView } from '@/platform/typing/keyboardViews';

import { useContentCap } from '../layout/Screen';
import { theme } from '../theme';

/** Room for the note under a field, above the keyboard. */
const ABOVE_KEYBOARD = 100;

/** The cards of a screen on which something is entered. */
export function Form({ children }: { children: ReactNode }) {
  return (
    <KeyboardAwareScrollView
      bottomOffset={ABOVE_KEYBOARD}
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={[styles.form, useContentCap()]}
    >
      {children}
    </KeyboardAwareScrollView>
  );
}

const { space } = theme;

const styles = StyleSheet.create({
  form: { gap: space.xl, paddingVertical: space.xl, paddingHorizontal: space.lg },
});
