import { useIsFocused } from 'expo-router';
import type { ReactNode } from 'react';
import { ActivityIndicator, Image, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { keepFocus } from '@/platform/typing/keepFocus';
import { KeyboardAwareScrollView } from '@/platform/typing/keyboardViews';
import { useWindowSize } from '@/platform/windowSize';
import { Text } from '@/ui/text';
import {
  theme,
  useTheme,
  useThemedStyles,
  type ThemeColorName,
  type ThemeTokens,
} from '@/ui/theme';

import { AUTH_HEADER_HEIGHT, AuthBackHeader } from './AuthBackHeader';

/** Below a focused field, so that its error and the button stay above the keyboard too. */
const ROOM_UNDER_FIELD = 120;

interface AuthFormProps {
  title: string;
  text: string;
  /** With a way back to the screen before; otherwise the product's mark stands above the title. */
  back?: boolean;
  children: ReactNode;
}

/** The frame of every sign-in screen: one column that keeps its place whatever appears in it. */
export function AuthForm({ title, text, back = false, children }: AuthFormProps) {
  const styles = useThemedStyles(createStyles);
  const { top, bottom } = useSafeAreaInsets();
  const { height } = useWindowSize();
  return (
    // A second press on the button of the screen before lands beside the field of this one.
    <View style={styles.screen} {...(back && keepFocus)}>
      <KeyboardAwareScrollView
        bottomOffset={ROOM_UNDER_FIELD}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={[
          styles.column,
          {
            paddingTop: top + Math.max(AUTH_HEADER_HEIGHT + theme.space.md, height * 0.13),
            paddingBottom: bottom + theme.space.xl,
          },
        ]}
      >
        {!back && (
          <Image source={require('../../../assets/splash.png')} style={styles.mark} aria-hidden />
        )}
        <Text role="heading" size={24} weight="bold" style={styles.title}>
          {title}
        </Text>
        <Text muted variant="preview" textBreakStrategy="balanced" style={styles.text}>
          {text}
        </Text>
        {children}
      </KeyboardAwareScrollView>
      {back && <AuthBackHeader />}
    </View>
  );
}

interface AuthNoteProps {
  children?: string | null;
  color?: ThemeColorName;
  /** A spinner stands there while something may still go wrong. */
  busy?: boolean;
}

/** What went wrong, mostly. Takes its line always, so that no button moves from under the finger. */
export function AuthNote({ children, color = 'danger', busy = false }: AuthNoteProps) {
  const theme = useTheme();
  // The screens share one error, and a swipe back uncovers the one before.
  const isOnTop = useIsFocused();
  const styles = useThemedStyles(createStyles);
  return (
    <View aria-live="polite" style={styles.noteLine}>
      {busy && <ActivityIndicator color={theme.color.accent} />}
      {!busy && isOnTop && !!children && (
        <Text color={color} variant="preview" textBreakStrategy="balanced" style={styles.note}>
          {children}
        </Text>
      )}
    </View>
  );
}

const createStyles = ({ color, layout, space }: ThemeTokens) =>
  StyleSheet.create({
    screen: { flex: 1, backgroundColor: color.bg },
    column: {
      flexGrow: 1,
      width: '100%',
      maxWidth: layout.form,
      alignSelf: 'center',
      paddingHorizontal: space.xl,
    },
    mark: { width: 88, height: 88, alignSelf: 'center', marginBottom: space.lg },
    title: { textAlign: 'center' },
    text: {
      textAlign: 'center',
      paddingHorizontal: space.xl,
      marginTop: space.sm,
      marginBottom: space.xl,
    },
    noteLine: { minHeight: 20, marginTop: space.sm, marginBottom: space.md },
    note: { textAlign: 'center' },
  });
