import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { type CSSTransitionProperties } from 'react-native-reanimated';

import { Pressable } from '@/platform/Pressable';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';
import { useLingering } from '@/ui/useLingering';

import { TileAvatar } from './TileAvatar';
import { showsStack, stackHasUnseen, stackTiles } from './tiles';
import { useStoriesRow } from './useStoriesRow';

const CIRCLE = 26;
const RING = 1.5;
const AVATAR = 22;
const OVERLAP = 10;
/** Between the stack and the title. */
const GAP = 8;
const MOVE_MS = 180;

const widthOf = (count: number) => count * (CIRCLE - OVERLAP) + OVERLAP + GAP;

/** Some of those who have stories, beside the title while the row is away. A press brings the row. */
export function StoryStack() {
  const styles = useThemedStyles(createStyles);
  const { tiles, rowVisible, expand } = useStoriesRow();
  const isShown = showsStack(tiles, rowVisible);
  const isThere = useLingering(isShown, 2 * MOVE_MS);
  const [last, setLast] = useState(tiles);
  // They stay to be seen while the title closes over them.
  if (isShown && last !== tiles) setLast(tiles);
  const authors = stackTiles(last);
  const ring = stackHasUnseen(last) ? styles.unseen : styles.seen;
  return (
    <Animated.View
      style={[styles.window, moves, isShown && { width: widthOf(authors.length), opacity: 1 }]}
    >
      {isThere && (
        <Pressable
          role="button"
          accessibilityLabel="Показать истории"
          disabled={!isShown}
          hitSlop={8}
          onPress={expand}
          style={({ pressed }) => [styles.stack, pressed && styles.pressed]}
        >
          {authors.map((tile, place) => (
            <View key={tile.userId} style={[styles.circle, ring, place > 0 && styles.overlapping]}>
              <TileAvatar tile={tile} size={AVATAR} />
            </View>
          ))}
        </Pressable>
      )}
    </Animated.View>
  );
}

/** The title moves aside; it doesn't jump. */
const moves = {
  transitionProperty: ['width', 'opacity'],
  transitionDuration: MOVE_MS,
} satisfies CSSTransitionProperties;

const createStyles = ({ color }: ThemeTokens) =>
  StyleSheet.create({
    window: { width: 0, opacity: 0, overflow: 'hidden' },
    stack: { flexDirection: 'row', alignSelf: 'flex-start' },
    pressed: { opacity: 0.6 },
    circle: {
      width: CIRCLE,
      height: CIRCLE,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: CIRCLE / 2,
      borderWidth: RING,
      // An avatar that is still loading covers the one beneath, too.
      backgroundColor: color.surface,
    },
    overlapping: { marginStart: -OVERLAP },
    unseen: { borderColor: color.accent },
    seen: { borderColor: color.border },
  });
