/*
 * Lists the albums of the gallery in a card above the grid, with the current one marked. Albums
 * and the mark are read from the picking session; choosing an album tells the session and then
 * closes the list through its owner, which holds the open state.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';

import { usePicking, type PickingSession } from '@/media/gallery/picking';
import { Pressable } from '@/platform/Pressable';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

interface AlbumListProps {
  picking: PickingSession;
  onClose: () => void;
}

/** Drops down over the grid. A press beside it only closes it. */
export function AlbumList({ picking, onClose }: AlbumListProps) {
  const styles = useThemedStyles(createStyles);
  const albums = usePicking(picking, (state) => state.albums);
  // The header looks up its title by this same field, so the mark and the title agree. The grid
  // keys its list by a separate one, shownAlbum.
  const current = usePicking(picking, (state) => state.album);
  // The full-size pressable comes first and so lies beneath the card: presses on the card do not
  // reach it. It is hidden from screen readers and from the tab order, as it has nothing to say.
  // An album with a count of 0 is listed without a number.
  return (
    // Without a way out: a browser would show that in the chat once the sheet has gone.
    <Animated.View entering={FadeIn.duration(120)} style={styles.place}>
      <Pressable aria-hidden tabIndex={-1} style={StyleSheet.absoluteFill} onPress={onClose} />
      <View role="menu" style={styles.card}>
        <ScrollView bounces={false} keyboardShouldPersistTaps="handled">
          {albums.map(({ id, title, count }) => (
            <Pressable
              key={id}
              role="menuitem"
              accessibilityLabel={title}
              aria-selected={id === current}
              onPress={() => {
                // The current album may be chosen too: the session is told of it all the same, and
                // the list closes.
                picking.showAlbum(id);
                onClose();
              }}
              style={({ pressed }) => [styles.album, pressed && styles.pressed]}
            >
              <Text
                numberOfLines={1}
                weight={id === current ? 'medium' : 'regular'}
                color={id === current ? 'accent' : 'ink'}
                style={styles.title}
              >
                {title}
              </Text>
              {count > 0 && (
                <Text variant="preview" muted>
                  {count}
                </Text>
              )}
            </Pressable>
          ))}
        </ScrollView>
      </View>
    </Animated.View>
  );
}

/**
 * The card grows with its albums up to 80% of the space over the grid, and scrolls from there on.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    place: { ...StyleSheet.absoluteFill, alignItems: 'center' },
    card: {
      width: 280,
      maxWidth: '90%',
      maxHeight: '80%',
      overflow: 'hidden',
      borderRadius: radius.pill,
      backgroundColor: color.surface,
      boxShadow: `0 8px 32px rgba(0,0,0,0.24), 0 0 0 1px ${color.border}`,
    },
    album: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.md,
      minHeight: 48,
      paddingHorizontal: space.lg,
    },
    pressed: { backgroundColor: color.overlay },
    title: { flex: 1 },
  });
