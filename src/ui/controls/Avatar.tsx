import { StyleSheet, Text as PlatformText, View } from 'react-native';

import { captureImageError } from '@/lib/clientLog';
import { Picture } from '@/platform/Picture';

import { normalizeImageUri } from '../format/imageUri';
import { initialsOf } from '../format/shortTexts';
import { useTheme } from '../theme';
import { Icon, type IconName } from './Icon';

export interface AvatarProps {
  uri?: string | null;
  name?: string | null;
  size?: number;
  /** For an avatar on an accent-coloured ground. */
  onAccent?: boolean;
  fallbackIcon?: IconName;
}

export function Avatar({ uri, name, size = 50, onAccent = false, fallbackIcon }: AvatarProps) {
  const { color, font } = useTheme();
  const address = normalizeImageUri(uri);
  const circle = { width: size, height: size, borderRadius: size / 2 };

  if (address) {
    return (
      <Picture
        uri={address}
        onError={(reason) => captureImageError('avatar', address, reason)}
        style={[circle, { backgroundColor: color.border }]}
      />
    );
  }

  const ink = onAccent ? 'onAccent' : 'accent';
  const fill = onAccent ? color.onAccentSoft : color.accentSoft;
  return (
    <View aria-hidden style={[styles.fallback, circle, { backgroundColor: fill }]}>
      {fallbackIcon ? (
        <Icon name={fallbackIcon} size={size / 2} color={ink} />
      ) : (
        <PlatformText
          allowFontScaling={false}
          numberOfLines={1}
          style={{
            color: color[ink],
            fontSize: size * 0.4,
            fontWeight: font.weight.bold,
            includeFontPadding: false,
          }}
        >
          {initialsOf(name)}
        </PlatformText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  // Two emoji are wider than the circle.
  fallback: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
});
