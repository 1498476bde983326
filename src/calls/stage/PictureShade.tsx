import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet } from 'react-native';

import { useWindowSize } from '@/platform/windowSize';

interface PictureShadeProps {
  at: 'top' | 'bottom';
  /** Of what lies on the picture, from the edge inwards. */
  height: number;
}

/** From the edge inwards: still dark behind the last letters and buttons, then it runs out gently. */
const COLORS = [
  'rgba(0,0,0,0.6)',
  'rgba(0,0,0,0.45)',
  'rgba(0,0,0,0.15)',
  'rgba(0,0,0,0)',
] as const;
/** Of the screen: on one that lies on its side, more would leave too little of the picture. */
const FADE_SHARE = 1 / 12;

/** White letters and buttons have to be seen on any picture. */
export function PictureShade({ at, height }: PictureShadeProps) {
  const fade = useWindowSize().height * FADE_SHARE;
  const whole = height + fade;
  return (
    <LinearGradient
      colors={COLORS}
      locations={[0, height / whole, (height + fade / 2) / whole, 1]}
      start={{ x: 0, y: at === 'top' ? 0 : 1 }}
      end={{ x: 0, y: at === 'top' ? 1 : 0 }}
      style={[styles.shade, { [at]: 0, height: whole }]}
    />
  );
}

const styles = StyleSheet.create({
  shade: { position: 'absolute', left: 0, right: 0, pointerEvents: 'none' },
});
