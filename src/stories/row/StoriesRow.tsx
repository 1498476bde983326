import { useRouter } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import Animated from 'react-native-reanimated';

import { useIsWatched } from '@/navigation/useIsWatched';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppSelector } from '@/store/hooks';
import { theme } from '@/ui/theme';
import { useLingering } from '@/ui/useLingering';

import { ROW_HEIGHT, ROW_MOVE_MS, rowMoves } from './height';
import { StoryCircle } from './StoryCircle';
import type { StoryTile } from './tiles';
import { useStoriesRow } from './useStoriesRow';

/** Above the chats: whose stories there are, the user's own first. */
export function StoriesRow({ hidden }: { hidden: boolean }) {
  const { tiles, rowVisible, refresh } = useStoriesRow();
  const open = useOpening(tiles);
  useFreshness(refresh);
  const isOpen = rowVisible && !hidden;
  // A busy phone begins to close the row a little later.
  const isThere = useLingering(isOpen, 2 * ROW_MOVE_MS);
  return (
    <Animated.View style={[styles.window, rowMoves, isOpen && styles.open]}>
      {isThere && (
        <ScrollView
          horizontal
          showsHorizontalScrollIndicator={false}
          keyboardShouldPersistTaps="handled"
          style={styles.content}
          contentContainerStyle={styles.row}
        >
          {tiles.map((tile) => (
            <StoryCircle key={tile.userId} tile={tile} onPress={() => open(tile)} />
          ))}
        </ScrollView>
      )}
    </Animated.View>
  );
}

/** Whenever the user comes to the chats, back to them or asks for the row, and when the connection comes. */
const useFreshness = (refresh: () => void) => {
  const isWatched = useIsWatched();
  const isConnected = useAppSelector(selectIsConnected);
  const timesWanted = useAppSelector(({ stories }) => stories.timesWanted);
  const refreshNow = useEffectEvent(refresh);
  useEffect(() => {
    if (isWatched && isConnected) refreshNow();
  }, [isWatched, isConnected, timesWanted]);
};

const useOpening = (tiles: readonly StoryTile[]) => {
  const router = useRouter();
  // Two quick presses open one.
  return ({ userId, count }: StoryTile) => {
    if (!count) return router.navigate('/(app)/story-gallery');
    const authors = tiles.map((tile) => tile.userId).join(',');
    router.navigate({ pathname: '/(app)/story', params: { authors, start: String(userId) } });
  };
};

const styles = StyleSheet.create({
  window: { height: 0, opacity: 0, overflow: 'hidden' },
  open: { height: ROW_HEIGHT, opacity: 1 },
  // Keeps its own height, however little of it shows.
  content: { flexGrow: 0, flexShrink: 0, height: ROW_HEIGHT },
  row: { gap: theme.space.sm, paddingHorizontal: theme.space.md, paddingTop: theme.space.sm },
});
