/*
 * Lays the story in view and its neighbours side by side in a clipped window that is moved by a
 * gesture. The reel supplies the slot, the neighbours, the offset and the gesture; each cell then
 * gets a Place, which works out its position from the shared offset in an animated style, so that
 * a drag needs no render. Cells report to the story controls under their own frame's id, which
 * keeps a neighbour's photo that settles early apart from the story in view.
 */
import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, type SharedValue } from 'react-native-reanimated';

import { theme } from '@/ui/theme';

import { cardLook, STORY_CARD } from './cardLayout';
import type { StoryFrame } from './frames';
import { useStoryControls } from './pauses';
import type { StoryStage } from './stage';
import { StoryCell } from './StoryCell';
import type { StoryViewerProps } from './StoryViewer';
import type { Reel } from './useReel';

interface StoryReelProps extends Pick<
  StoryViewerProps,
  'post' | 'prevFrame' | 'nextFrame' | 'loading'
> {
  reel: Reel;
  stage: StoryStage;
  /**
   * The state of the whole run, which also covers pauses beyond the viewer's paused prop.
   */
  isPaused: boolean;
}

/** The story in view and its neighbours, which are ready before they are needed. */
export function StoryReel(props: StoryReelProps) {
  const { post, prevFrame, nextFrame, loading, reel, stage, isPaused } = props;
  const { slot, neighbours, offset, gesture } = reel;
  const controls = useStoryControls();

  // Places count along the reel, not from the window: with slot 4 and both neighbours they are 3,
  // 4 and 5. A neighbour whose frame is null still gets a cell, keyed by its place.
  const cells: [place: number, frame: StoryFrame | null][] = [[slot, post]];
  if (neighbours.hasPrev) cells.unshift([slot - 1, prevFrame]);
  if (neighbours.hasNext) cells.push([slot + 1, nextFrame]);

  const { stageLeft, cardTop, clipW, cardH } = stage;
  // The window must remain a real native view for the gesture to attach to, hence
  // collapsable={false}, as Android may otherwise flatten it away.
  return (
    <GestureDetector gesture={gesture}>
      <View
        collapsable={false}
        style={[styles.window, { left: stageLeft, top: cardTop, width: clipW, height: cardH }]}
      >
        {cells.map(([place, frame]) => (
          // A story that comes into view stays what it was, with its picture.
          <Place key={frame?.id ?? `place ${place}`} place={place} offset={offset} stage={stage}>
            <StoryCell
              frame={frame}
              active={place === slot}
              paused={isPaused}
              loading={loading}
              onReady={(...state) => frame && controls.setReady(frame.id, ...state)}
            />
          </Place>
        ))}
        {stage.isCard && (
          <>
            <LinearGradient colors={EDGE} {...ACROSS} style={[styles.edge, { left: 0 }]} />
            <LinearGradient colors={FAR_EDGE} {...ACROSS} style={[styles.edge, { right: 0 }]} />
          </>
        )}
      </View>
    </GestureDetector>
  );
}

interface PlaceProps {
  place: number;
  offset: SharedValue<number>;
  stage: StoryStage;
  children: ReactNode;
}

function Place({ place, offset, stage, children }: PlaceProps) {
  const { isCard, cardW, slideW, reelInset } = stage;
  // With slideW 300, place 2 and an offset of -600, left is 0 and the cell rests at reelInset.
  // Drag it 150 further to the left and cardLook gets -0.5. Outside the card layout it gets 0 for
  // every cell, so neighbours look no different from the story in view.
  const look = useAnimatedStyle(() => {
    const left = place * slideW + offset.get();
    const { opacity, scale } = cardLook(isCard ? left / slideW : 0);
    return { opacity, transform: [{ translateX: reelInset + left }, { scale }] };
  });
  return (
    <Animated.View style={[styles.place, { width: cardW }, isCard && styles.card, look]}>
      {children}
    </Animated.View>
  );
}

/** The neighbours vanish into the dark. */
const EDGE = [theme.color.scrim, 'transparent'] as const;
const FAR_EDGE = ['transparent', theme.color.scrim] as const;
/**
 * A gradient runs from top to bottom by default; these points turn it sideways.
 */
const ACROSS = { start: { x: 0, y: 0 }, end: { x: 1, y: 0 } };

/**
 * The edges take no touches, so a drag can also begin on them.
 */
const styles = StyleSheet.create({
  edge: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    width: STORY_CARD.peek,
    pointerEvents: 'none',
  },
  window: { position: 'absolute', overflow: 'hidden' },
  place: { position: 'absolute', top: 0, bottom: 0, left: 0, overflow: 'hidden' },
  card: { borderRadius: theme.radius.pill, backgroundColor: theme.color.callTile },
});
