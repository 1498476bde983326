import { StyleSheet } from 'react-native';
import type { ViewStyle } from 'react-native';
import { GestureDetector, type PanGesture } from 'react-native-gesture-handler';
import Animated, {
  useAnimatedStyle,
  type AnimatedStyle,
  type SharedValue,
} from 'react-native-reanimated';

import { clipped } from '@/platform/clipped';
import { useLeaving } from '@/ui/useLeaving';
import { useStableFunctions } from '@/ui/useStableFunctions';

import { AnimatedTile, TILE_MOVE_MS, type TileGestures } from './AnimatedTile';
import type { Place, Strip } from './arrangement/places';
import { ShowAllChip } from './ShowAllChip';
import type { ParticipantCard } from './types';
import { useStripScroll } from './useStripScroll';

export interface PlacedCard {
  card: ParticipantCard;
  place: Place;
}

interface TileLayerProps extends TileGestures {
  tiles: readonly PlacedCard[];
  width: number;
  height: number;
  strip: Strip | null;
  /** Of all, for the chip at the end of the strip. */
  total: number;
  onShowAll: () => void;
  /** Turns the gallery's pages. */
  swipe: PanGesture;
  sliding: AnimatedStyle<ViewStyle>;
}

const keyOf = ({ card }: PlacedCard) => card.id;

/** All participants that the stage shows or will show soon, whichever way it shows them. */
export function TileLayer(props: TileLayerProps) {
  const { tiles, width, height, strip, total, onShowAll, swipe, sliding, ...gestures } = props;
  const { rows, leaving } = useLeaving(tiles, keyOf, TILE_MOVE_MS);
  const { layer, pan, scroll, isInSight, bringIntoSight } = useStripScroll(strip, width, height);
  const { onKeyFocus } = useStableFunctions({
    onKeyFocus: (place: Place) => place.kind === 'thumbnail' && bringIntoSight(place),
  });
  return (
    // One at a time: two of them on a view would both tell the browser which touches it may keep.
    <GestureDetector gesture={strip ? pan : swipe}>
      {/* A strip below runs to the edges of the screen; one at the side ends with the stage. */}
      <Animated.View ref={layer} style={[strip?.isVertical && clipped, { width, height }, sliding]}>
        {rows.map((row) => {
          const { card, place } = row;
          const isHidden = place.isHidden ?? !isInSight(place);
          return (
            <AnimatedTile
              key={card.id}
              {...gestures}
              onKeyFocus={onKeyFocus}
              card={card}
              place={{ ...place, isHidden }}
              isLeaving={leaving.has(row)}
              scroll={scroll}
              isStripVertical={strip?.isVertical ?? false}
            />
          );
        })}
        {strip && (
          <StripEnd strip={strip} scroll={scroll}>
            <ShowAllChip
              total={total}
              hidden={0}
              onPress={onShowAll}
              onKeyFocus={() => bringIntoSight(strip.chip)}
            />
          </StripEnd>
        )}
      </Animated.View>
    </GestureDetector>
  );
}

interface StripEndProps {
  strip: Strip;
  scroll: SharedValue<number>;
  children: React.ReactNode;
}

function StripEnd({ strip: { isVertical, chip }, scroll, children }: StripEndProps) {
  const following = useAnimatedStyle(() => ({
    transform: [isVertical ? { translateY: -scroll.get() } : { translateX: -scroll.get() }],
  }));
  const { x: left, y: top, width, height } = chip;
  return (
    <Animated.View style={[styles.end, { left, top, width, height }, following]}>
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  end: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
});
