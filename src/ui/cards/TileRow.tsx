import { StyleSheet } from 'react-native';

import type { IconName } from '../controls/Icon';
import { Text } from '../text';
import type { ThemeColorName } from '../theme';
import { CardRow, type CardRowProps } from './CardRow';
import { IconTile } from './IconTile';

export interface TileRowProps extends Omit<CardRowProps, 'picture' | 'children'> {
  icon: IconName;
  label: string;
  color?: ThemeColorName;
  /** What stands at the end. */
  children?: CardRowProps['children'];
}

/** A row of a card: a picture on a tile, a label, and what belongs to it. */
export function TileRow({ icon, label, color, children, ...row }: TileRowProps) {
  return (
    <CardRow accessibilityLabel={label} {...row} picture={<IconTile icon={icon} color={color} />}>
      <Text color={color} style={styles.label}>
        {label}
      </Text>
      {children}
    </CardRow>
  );
}

const styles = StyleSheet.create({ label: { flex: 1 } });
