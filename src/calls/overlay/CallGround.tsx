import { LinearGradient } from 'expo-linear-gradient';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { Picture } from '@/platform/Picture';
import { normalizeImageUri } from '@/ui/format/imageUri';
import { useTheme } from '@/ui/theme';

interface CallGroundProps {
  /** Of whom the call is with: its colours shine through. */
  avatar?: string | null;
}

/** The accent colour, a little deeper towards the buttons. */
export function CallGround({ avatar }: CallGroundProps) {
  const { color } = useTheme();
  const address = normalizeImageUri(avatar);
  const [missing, setMissing] = useState<string>();
  return (
    <View aria-hidden style={[styles.ground, { backgroundColor: color.accent }]}>
      {address && address !== missing && (
        <View style={styles.picture}>
          <Picture
            uri={address}
            isBlurred
            fades
            onError={() => setMissing(address)}
            style={styles.fill}
          />
        </View>
      )}
      <LinearGradient colors={SHADE} style={StyleSheet.absoluteFill} />
    </View>
  );
}

const SHADE = ['rgba(20,6,64,0.05)', 'rgba(20,6,64,0.45)'] as const;

const styles = StyleSheet.create({
  ground: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
  /** Enlarged after it was blurred, so that no shape is left of it. */
  picture: {
    position: 'absolute',
    top: '35%',
    left: '35%',
    width: '30%',
    height: '30%',
    opacity: 0.28,
    transform: [{ scale: 5 }],
  },
  fill: { width: '100%', height: '100%' },
});
