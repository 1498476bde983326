/*
 * Draws one participant's tile at an absolute position and animates it there. Position and opacity
 * live in shared values: layout effects set them going, and the animated style combines them with
 * the strip's scroll. Width and height go to the tile as plain props. The comparison given to memo
 * looks into card and place, so new objects with equal values do not draw the tile again.
 */
import { memo, useLayoutEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withTiming,
  type SharedValue,
} from 'react-native-reanimated';
import { shallowEqual } from 'react-redux';

import { showsFocus } from '@/platform/showsFocus';

import type { Place } from './arrangement/places';
import type { ParticipantCard } from './types';
import { CallParticipantTile } from '../stage/CallParticipantTile';

export const TILE_MOVE_MS = 200;

/**
 * The memo comparison checks these by reference, so handlers that are new on each render would
 * make all tiles draw again.
 */
export interface TileGestures {
  /** Absent where a tap does nothing. */
  onPress?: (participantId: string) => void;
  onDoublePress: (participantId: string) => void;
  onLongPress: (participantId: string) => void;
}

export interface AnimatedTileProps extends TileGestures {
  /** Somebody has come here by key. */
  onKeyFocus: (place: Place) => void;
  card: ParticipantCard;
  place: Place;
  isLeaving: boolean;
  /** How far the strip has been moved. */
  scroll: SharedValue<number>;
  isStripVertical: boolean;
}

/** A participant's tile, which moves to where it belongs. It takes a new size at once. */
function Tile(props: AnimatedTileProps) {
  const { card, place, onPress, onDoublePress, onLongPress, onKeyFocus } = props;
  const { id, isLocal: _isLocal, ...shown } = card;
  const { width, height, isHidden = false } = place;
  const motion = useMotion(props);
  return (
    <Animated.View style={[styles.tile, isHidden && styles.hidden, motion]}>
      <CallParticipantTile
        {...shown}
        width={width}
        height={height}
        onPress={onPress && (() => onPress(id))}
        onDoublePress={() => onDoublePress(id)}
        onLongPress={() => onLongPress(id)}
        onFocus={(event) => showsFocus(event) && onKeyFocus(place)}
      />
    </Animated.View>
  );
}

const glide = (to: number) => withTiming(to, { duration: TILE_MOVE_MS });

const useMotion = ({ place, isLeaving, scroll, isStripVertical }: AnimatedTileProps) => {
  const { kind, isHidden = false } = place;
  const x = useSharedValue(place.x);
  const y = useSharedValue(place.y);
  const opacity = useSharedValue(0);
  // What the tile was when it was last placed. A ref, because updating it must not cause another
  // render.
  const before = useRef({ kind, isHidden });

  // A tile glides only if it keeps its kind and was visible before and after. One that becomes a
  // thumbnail or returns from hiding jumps, since it has no visible path between the two places.
  useLayoutEffect(() => {
    const isSeenToMove = kind === before.current.kind && !isHidden && !before.current.isHidden;
    x.set(isSeenToMove ? glide(place.x) : place.x);
    y.set(isSeenToMove ? glide(place.y) : place.y);
    before.current = { kind, isHidden };
  }, [place.x, place.y, kind, isHidden, x, y]);

  // Opacity starts at 0, so a new tile fades in. A leaving tile has to stay mounted for
  // TILE_MOVE_MS for its fade to be seen.
  useLayoutEffect(() => {
    opacity.set(glide(isLeaving ? 0 : 1));
  }, [isLeaving, opacity]);

  return useAnimatedStyle(() => {
    // Just the thumbnails follow the scroll. With x at 300 and a horizontal strip moved by 120,
    // the tile is drawn at 180 and y stays as it is.
    const shift = kind === 'thumbnail' ? scroll.get() : 0;
    return {
      opacity: opacity.get(),
      transform: [
        { translateX: x.get() - (isStripVertical ? 0 : shift) },
        { translateY: y.get() - (isStripVertical ? shift : 0) },
      ],
    };
  });
};

/** What happens to one participant, like speech, draws nobody else again. */
export const AnimatedTile = memo(
  Tile,
  ({ card, place, ...rest }, next) =>
    shallowEqual(card, next.card) &&
    shallowEqual(place, next.place) &&
    shallowEqual({ ...rest, card: null, place: null }, { ...next, card: null, place: null }),
);

const styles = StyleSheet.create({
  tile: { position: 'absolute', left: 0, top: 0 },
  hidden: { display: 'none' },
});
