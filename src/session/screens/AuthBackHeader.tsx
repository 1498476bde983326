import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { IconButton } from '@/ui/controls';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

/** One screen back; a screen that was opened by its address leads to where sign-in begins. */
export const goAuthBack = () => {
  if (router.canGoBack()) router.back();
  else router.replace('/(auth)/phone');
};

export const AUTH_HEADER_HEIGHT = 52;

/** Lies over the form, which scrolls away beneath it. */
export function AuthBackHeader() {
  const styles = useThemedStyles(createStyles);
  const { top } = useSafeAreaInsets();
  return (
    <View style={[styles.band, { paddingTop: top }]}>
      <View style={styles.row}>
        <IconButton name="chevron-left" size={28} accessibilityLabel="Назад" onPress={goAuthBack} />
      </View>
    </View>
  );
}

const createStyles = ({ color, layout, space }: ThemeTokens) =>
  StyleSheet.create({
    band: {
      position: 'absolute',
      top: 0,
      left: 0,
      right: 0,
      backgroundColor: color.bg,
    },
    row: {
      width: '100%',
      maxWidth: layout.form,
      height: AUTH_HEADER_HEIGHT,
      alignSelf: 'center',
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: space.sm,
    },
  });
