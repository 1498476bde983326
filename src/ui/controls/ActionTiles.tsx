/*
 * Renders a row of equally wide action tiles, each an icon above a one-line caption. ActionTiles
 * maps its items to ActionTile, which takes its background from the variant and its ink from
 * `tileColor`. Neither keeps state, so a tile looks active or disabled just as its item says.
 */
import { StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';

import { Text } from '../text';
import { useThemedStyles, type ThemeColorName, type ThemeTokens } from '../theme';
import { Icon, type IconName } from './Icon';

export interface ActionTileItem {
  icon: IconName;
  /** Also the tile's identity: labels within one row differ. */
  label: string;
  /**
   * Ignored while the item is disabled, as the Pressable then takes no presses.
   */
  onPress?: () => void;
  /**
   * Shows in the ink on the `surface` variant only, and not when `danger` is set.
   */
  active?: boolean;
  danger?: boolean;
  disabled?: boolean;
  accessibilityLabel?: string;
}

/**
 * These names are also keys of the style sheet below, where `styles[variant]` looks up the
 * background. A new variant needs a style of the same name, as well as a pressed look and an ink.
 */
type Variant = 'surface' | 'onAccent';

interface ActionTilesProps {
  items: ActionTileItem[];
  variant?: Variant;
}

export function ActionTiles({ items, variant = 'surface' }: ActionTilesProps) {
  const styles = useThemedStyles(createStyles);
  // Without this an empty row would still be laid out and take part in its parent's gaps. It has
  // to come after the hook, which must run on each render.
  if (items.length === 0) return null;
  return (
    <View style={styles.row}>
      {items.map((item) => (
        <ActionTile key={item.label} item={item} variant={variant} />
      ))}
    </View>
  );
}

function ActionTile({ item, variant }: { item: ActionTileItem; variant: Variant }) {
  const styles = useThemedStyles(createStyles);
  const color = tileColor(item, variant);
  return (
    <Pressable
      role="button"
      accessibilityLabel={item.accessibilityLabel ?? item.label}
      disabled={item.disabled}
      onPress={item.onPress}
      style={({ pressed }) => [
        styles.tile,
        styles[variant],
        pressed && (variant === 'surface' ? styles.surfacePressed : styles.onAccentPressed),
      ]}
    >
      <View style={[styles.content, item.disabled && styles.disabled]}>
        <Icon name={item.icon} size={20} color={color} />
        <Text variant="caption" color={color} numberOfLines={1} style={styles.label}>
          {item.label}
        </Text>
      </View>
    </Pressable>
  );
}

/**
 * The order sets the priority. A dangerous tile is `danger` on both variants, even when active; on
 * an accent ground any other tile is `onAccent`; `active` counts only after that.
 */
function tileColor({ danger, active }: ActionTileItem, variant: Variant): ThemeColorName {
  if (danger) return 'danger';
  if (variant === 'onAccent') return 'onAccent';
  return active ? 'accent' : 'textMuted';
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    row: { flexDirection: 'row', gap: space.sm, paddingHorizontal: space.lg },
    tile: { flex: 1, paddingVertical: space.md, borderRadius: radius.md },
    content: { alignItems: 'center', gap: space.xs },
    surface: { backgroundColor: color.surface },
    onAccent: { backgroundColor: color.onAccentSoft },
    surfacePressed: { backgroundColor: color.overlay },
    onAccentPressed: { opacity: 0.7 },
    // Not the tile, through which a photo would show.
    disabled: { opacity: 0.4 },
    label: { textAlign: 'center' },
  });
