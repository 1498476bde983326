/*
 * Fills the place with a centred icon, a text, an optional note and a single button. What
 * galleryPermissionAction returned comes in as action and decides what that button does: it opens
 * the system settings, or it calls onAsk. The view holds no state, so a new permission changes it
 * only through new props.
 */
import { StyleSheet, View } from 'react-native';

import { openAppSettings } from '@/platform/appSettings';
import { Icon } from '@/ui/controls';
import { Button } from '@/ui/controls/Button';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import type { galleryPermissionAction } from './selection';

interface PermissionViewProps {
  action: ReturnType<typeof galleryPermissionAction>;
  onAsk: () => unknown;
  text: string;
  /** Smaller, below it. */
  note?: string;
}

/** In place of the gallery while the app may not read it. */
export function PermissionView({ action, onAsk, text, note }: PermissionViewProps) {
  const styles = useThemedStyles(createStyles);
  // Only 'settings', the answer for a permission that can't be asked for again, leads to the
  // settings; 'request' and 'none' both get the button that asks.
  const isOff = action === 'settings';
  return (
    <View style={styles.view}>
      <View style={styles.icon}>
        <Icon name="image" size={32} color="accent" />
      </View>
      <Text variant="title" style={styles.text}>
        {text}
      </Text>
      {note && (
        <Text variant="preview" muted style={styles.text}>
          {note}
        </Text>
      )}
      <View style={styles.button}>
        {isOff ? (
          <Button label="Открыть настройки" onPress={() => void openAppSettings()} />
        ) : (
          <Button label="Продолжить" onPress={() => void onAsk()} />
        )}
      </View>
    </View>
  );
}

/**
 * The icon's radius of 36 is half of its 72 by 72 box, which makes it a circle.
 */
const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    view: {
      flex: 1,
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.md,
      padding: space.xl,
    },
    icon: {
      width: 72,
      height: 72,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 36,
      backgroundColor: color.accentSoft,
    },
    text: { maxWidth: 320, textAlign: 'center' },
    button: { width: '100%', maxWidth: 280, marginTop: space.sm },
  });
