/*
 * Draws one tile of the stories row: an avatar in a ring, with a name beneath. The tile brings the
 * id and the flags, while the name is read from the store by that id, so it can change without a
 * new tile. What a press does is left to the parent.
 */
import { StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { Icon } from '@/ui/controls';
import { Text, useTextScaleFactor } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { TileAvatar, useAuthor } from './TileAvatar';
import type { StoryTile } from './tiles';

const RING = 76;
const RING_LINE = 2;
/**
 * The ring's border lies inside its 76, leaving 76 - 2 * 2 = 72, so a gap of 3 surrounds the
 * avatar.
 */
const AVATAR = 66;
const BADGE = 24;
const CELL = 84;

export function StoryCircle({ tile, onPress }: { tile: StoryTile; onPress: () => void }) {
  const { userId, mine, hasUnseen } = tile;
  const styles = useThemedStyles(createStyles);
  // A larger name gets more room.
  const width = CELL * useTextScaleFactor();
  // An empty name falls back too, as does an author the store doesn't hold.
  const name = useAuthor(userId)?.name || 'Без имени';
  return (
    <Pressable
      role="button"
      accessibilityLabel={mine ? 'Моя история' : `История: ${name}`}
      onPress={onPress}
      style={({ pressed }) => [styles.cell, { width }, pressed && styles.pressed]}
    >
      <View style={[styles.ring, hasUnseen && styles.unseen]}>
        <TileAvatar tile={tile} size={AVATAR} />
        {mine && (
          <View style={styles.badge}>
            <Icon name="plus" size={14} color="onAccent" />
          </View>
        )}
      </View>
      <Text variant="caption" numberOfLines={1} style={styles.name}>
        {mine ? 'Моя история' : name}
      </Text>
    </Pressable>
  );
}

/**
 * `unseen` changes only the border's colour, so a ring keeps its size once its stories are seen.
 * The badge is placed from inside the border; the negative offsets bring it to the ring's outer
 * edge.
 */
const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    cell: { alignItems: 'center', gap: space.xs },
    pressed: { opacity: 0.7 },
    ring: {
      width: RING,
      height: RING,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: RING / 2,
      borderWidth: RING_LINE,
      borderColor: color.border,
    },
    unseen: { borderColor: color.accent },
    badge: {
      position: 'absolute',
      right: -RING_LINE,
      bottom: -RING_LINE,
      width: BADGE,
      height: BADGE,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: BADGE / 2,
      // Sets it off from the picture.
      borderWidth: 2,
      borderColor: color.surface,
      backgroundColor: color.accent,
    },
    name: { maxWidth: '100%', textAlign: 'center' },
  });
