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
        <Picture
          uri={address}
          isBlurred
          fades
          onError={() => setMissing(address)}
          style={styles.picture}
        />
      )}
      <LinearGradient colors={SHADE} style={StyleSheet.absoluteFill} />
    </View>
  );
}

const SHADE = ['rgba(20,6,64,0.05)', 'rgba(20,6,64,0.45)'] as const;

const styles = StyleSheet.create({
  ground: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
  // Larger than the screen: a blurred edge would let the ground through.
  picture: { position: 'absolute', top: -60, right: -60, bottom: -60, left: -60, opacity: 0.35 },
});
