/*
 * Draws a pin in the theme's muted text colour, tilted by 45 degrees about the centre of its box
 * and hidden from screen readers.
 */
import Svg, { Path } from 'react-native-svg';

import { useTheme } from '@/ui/theme';

/** The icon sets have only needles. */
export function PinIcon({ size }: { size: number }) {
  const { color } = useTheme();
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24" aria-hidden>
      <Path
        d="M8 2h8v2l-1 1v5l4 4v2h-6v6h-2v-6H5v-2l4-4V5L8 4z"
        fill={color.textMuted}
        transform="rotate(45 12 12)"
      />
    </Svg>
  );
}
