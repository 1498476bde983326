/*
 * Draws one shared screen in a box of the given size, with a banner on the user's own share and
 * tabs when there are several shares. The zoom hook holds position and scale: its style moves the
 * inner view, and its enlarged flag makes useFullDetail ask for the full resolution. The component
 * keeps no selection of its own. A picked tab is reported to the parent, which decides the track
 * and active id to pass in.
 */
import { StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated from 'react-native-reanimated';

import { Pressable } from '@/platform/Pressable';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { useFullDetail } from './useFullDetail';
import { useScreenZoom } from './useScreenZoom';
import { containSize } from './zoom';
import { roomClient, type TrackRef } from '../room/client';

interface ShareSource {
  id: string;
  name: string;
}

export interface CallScreenShareStageProps {
  track: TrackRef;
  width: number;
  height: number;
  sources: readonly ShareSource[];
  /**
   * Has to name the source that `track` belongs to: it marks the tab, and a change of it puts the
   * zoom back.
   */
  activeId: string;
  onPick: (sourceId: string) => void;
  isOwnShare: boolean;
}

/**
 * Stands in while the publication has no dimensions. containSize answers a zero size with the
 * whole area, so the video gets a view to draw in from the start.
 */
const UNKNOWN_SIZE = { width: 0, height: 0 };

/** A screen that somebody shows to the call. */
export function CallScreenShareStage(props: CallScreenShareStageProps) {
  const { track, width, height, sources, activeId, onPick, isOwnShare } = props;
  const { VideoView } = roomClient();
  const source = track.publication?.dimensions ?? UNKNOWN_SIZE;
  const { gesture, style, isEnlarged, reset } = useScreenZoom(activeId, source, { width, height });
  useFullDetail(track, isEnlarged, source);
  const pick = (id: string) => {
    onPick(id);
    // Picking the tab that is already active leaves activeId as it was, so the hook's own effect
    // would not run. This puts the picture back in that case, too.
    reset();
  };
  // The detector wraps the view that stands still, not the animated one: touch points are then
  // measured from the corner of the area, as the zoom arithmetic expects. Banner and tabs lie
  // outside it, so tapping a tab does not zoom.
  return (
    <View style={[styles.host, { width, height }]}>
      <GestureDetector gesture={gesture}>
        <View style={styles.picture}>
          <Animated.View style={style}>
            <VideoView
              trackRef={track.publication && track}
              objectFit="contain"
              style={containSize(source, { width, height })}
            />
          </Animated.View>
        </View>
      </GestureDetector>
      {isOwnShare && (
        <View style={styles.banner}>
          <Text variant="caption" weight="semibold" color="onAccent" style={styles.ownShare}>
            Вы показываете свой экран
          </Text>
        </View>
      )}
      {sources.length > 1 && <Switcher sources={sources} activeId={activeId} onPick={pick} />}
    </View>
  );
}

type SwitcherProps = Pick<CallScreenShareStageProps, 'sources' | 'activeId' | 'onPick'>;

/**
 * The row spans the width but is `box-none`, so touches between the chips reach the picture below.
 * Chips shrink and cut their names to one line to stay in one row.
 */
const Switcher = ({ sources, activeId, onPick }: SwitcherProps) => (
  <View role="tablist" style={styles.switcher}>
    {sources.map(({ id, name }) => {
      const isActive = id === activeId;
      return (
        <Pressable
          key={id}
          role="tab"
          aria-selected={isActive}
          hitSlop={6}
          onPress={() => onPick(id)}
          style={({ pressed }) => [
            styles.chip,
            isActive && styles.activeChip,
            pressed && styles.pressed,
          ]}
        >
          <Text
            variant="caption"
            weight="semibold"
            numberOfLines={1}
            color={isActive ? 'onAccent' : 'onMediaMuted'}
          >
            {name}
          </Text>
        </Pressable>
      );
    })}
  </View>
);

const { color, radius, space } = theme;

const styles = StyleSheet.create({
  host: { position: 'absolute', left: 0, top: 0, backgroundColor: color.callStage },
  picture: { flex: 1, alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  banner: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 12,
    alignItems: 'center',
    pointerEvents: 'none',
  },
  ownShare: {
    paddingHorizontal: space.md,
    paddingVertical: 6,
    borderRadius: radius.full,
    overflow: 'hidden',
    backgroundColor: color.accent,
  },
  switcher: {
    position: 'absolute',
    top: space.sm,
    left: space.sm,
    right: space.sm,
    flexDirection: 'row',
    justifyContent: 'center',
    gap: space.xs,
    pointerEvents: 'box-none',
  },
  chip: {
    flexShrink: 1,
    paddingHorizontal: space.md,
    paddingVertical: 6,
    borderRadius: radius.full,
    backgroundColor: color.scrimControl,
  },
  activeChip: { backgroundColor: color.accent },
  pressed: { opacity: 0.6 },
});
