/*
 * Centres a small icon on a rounded square of fixed size. The 18-point icon in the 32-point tile
 * leaves 7 points on each side. A given colour reaches the icon alone; the ground stays the soft
 * accent.
 */
import { StyleSheet, View } from 'react-native';

import { Icon, type IconName } from '../controls/Icon';
import { useThemedStyles, type ThemeColorName, type ThemeTokens } from '../theme';

/** The picture at the start of a row. */
export function IconTile({ icon, color = 'accent' }: { icon: IconName; color?: ThemeColorName }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.tile}>
      <Icon name={icon} size={18} color={color} />
    </View>
  );
}

const createStyles = ({ color, radius }: ThemeTokens) =>
  StyleSheet.create({
    tile: {
      width: 32,
      height: 32,
      borderRadius: radius.sm,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: color.accentSoft,
    },
  });
