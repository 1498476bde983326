/*
 * Lists participants as thumbnails of one size in a scroll view next to a shared screen, with a
 * chip for the full list at the end. The isVertical flag picks the scroll direction and both
 * styles together, so they can't disagree.
 */
import { StyleSheet, View } from 'react-native';

import { ScrollView } from '@/platform/lists/ScrollView';
import { theme } from '@/ui/theme';

import type { TileGestures } from './AnimatedTile';
import { STRIP_GAP, THUMBNAIL } from './places';
import { ShowAllChip } from './ShowAllChip';
import type { ParticipantCard } from './types';
import { CallParticipantTile } from '../stage/CallParticipantTile';

/** How much a strip takes from a shared screen. */
export const SHARE_STRIP = { width: 136, height: 87 };

/**
 * As onPress may be absent, it is called optionally, and a tap on a tile then does nothing.
 */
interface ShareStripProps extends TileGestures {
  cards: readonly ParticipantCard[];
  isVertical: boolean;
  /**
   * Called by the chip, which is given 0 hidden and so shows the total.
   */
  onShowAll: () => void;
}

/** The participants beside or below a shared screen. */
export const ShareStrip = ({ cards, isVertical, onShowAll, ...gestures }: ShareStripProps) => (
  <ScrollView
    horizontal={!isVertical}
    showsHorizontalScrollIndicator={false}
    showsVerticalScrollIndicator={false}
    style={isVertical ? styles.column : styles.row}
    contentContainerStyle={isVertical ? styles.columnContent : styles.rowContent}
  >
    {cards.map(({ id, isLocal: _isLocal, ...card }) => (
      <CallParticipantTile
        key={id}
        {...card}
        {...THUMBNAIL}
        onPress={() => gestures.onPress?.(id)}
        onDoublePress={() => gestures.onDoublePress(id)}
        onLongPress={() => gestures.onLongPress(id)}
      />
    ))}
    <View style={styles.end}>
      <ShowAllChip total={cards.length} hidden={0} onPress={onShowAll} />
    </View>
  </ScrollView>
);

/**
 * Without growth along its parent, a row stays 87 high and a column 136 wide, and the rest is left
 * to the shared screen.
 */
const styles = StyleSheet.create({
  row: { flexGrow: 0, height: SHARE_STRIP.height },
  rowContent: { alignItems: 'center', gap: STRIP_GAP },
  column: { flexGrow: 0, width: SHARE_STRIP.width },
  columnContent: { alignItems: 'center', gap: STRIP_GAP },
  end: { paddingHorizontal: theme.space.xs },
});
