import { useRouter } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { ScrollView, StyleSheet } from 'react-native';

import { useIsWatched } from '@/navigation/useIsWatched';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppSelector } from '@/store/hooks';
import { Folding } from '@/ui/layout/Folding';
import { theme } from '@/ui/theme';

import { StoryCircle } from './StoryCircle';
import type { StoryTile } from './tiles';
import { useStoriesRow } from './useStoriesRow';

/** Above the chats: whose stories there are, the user's own first. */
export function StoriesRow({ hidden }: { hidden: boolean }) {
  const { tiles, rowVisible, refresh } = useStoriesRow();
  const open = useOpening(tiles);
  useFreshness(refresh);
  return (
    <Folding open={rowVisible && !hidden}>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.row}
      >
        {tiles.map((tile) => (
          <StoryCircle key={tile.userId} tile={tile} onPress={() => open(tile)} />
        ))}
      </ScrollView>
    </Folding>
  );
}

/** Whenever the user comes to the chats or back to them, and when the connection does. */
const useFreshness = (refresh: () => void) => {
  const isWatched = useIsWatched();
  const isConnected = useAppSelector(selectIsConnected);
  const refreshNow = useEffectEvent(refresh);
  useEffect(() => {
    if (isWatched && isConnected) refreshNow();
  }, [isWatched, isConnected]);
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
  row: { gap: theme.space.sm, paddingHorizontal: theme.space.md, paddingTop: theme.space.sm },
});
