/*
 * Lays out a video call between two people, with one picture filling the stage and the other in a
 * draggable window above it. The parent hands in two render functions, which are asked for a
 * picture by slot, so the same person can be drawn large or small. Whether the two have changed
 * places is local state, and it holds only while both pictures exist. The measured size and the
 * chrome padding give the area in which the small window may move.
 */
import { useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';

import { useSize } from '@/ui/layout/useSize';
import { theme } from '@/ui/theme';

import { CallParticipantTile } from './CallParticipantTile';
import { useChromePadding } from './chromePadding';
import { CONTROLS_FADE_MS } from './controls/useControlsAutohide';
import { FloatingSelfView } from './FloatingSelfView';
import type { CallSlot } from './modes';
import { PictureShade } from './PictureShade';

export interface CallOneToOneStageProps {
  peerName: string;
  peerAvatar?: string | null;
  /** Measured, of the controls. */
  bottomStackHeight: number;
  /** The picture has the screen to itself. */
  areControlsHidden: boolean;
  /** Nothing when there is no such picture. */
  renderLocal: (slot: CallSlot) => ReactNode;
  /**
   * Returning nothing here doesn't empty the stage: the large tile then shows the peer's avatar.
   */
  renderRemote: (slot: CallSlot) => ReactNode;
}

/** The name on the large picture stays in sight below the small one. */
const NAME_HEIGHT = 24;

/** The two pictures of a video call between two people: one fills the screen, the other floats above it. */
export function CallOneToOneStage({
  peerName,
  peerAvatar,
  bottomStackHeight,
  areControlsHidden,
  renderLocal,
  renderRemote,
}: CallOneToOneStageProps) {
  const [{ width, height }, measure] = useSize();
  const { paddingTop, paddingBottom } = useChromePadding(bottomStackHeight);

  // With a height of 800 and paddings of 60 and 120, 800 - 60 - 120 - 24 leaves 596. At zero or
  // below, `FloatingSelfView` draws nothing.
  const areaHeight = height - paddingTop - paddingBottom - NAME_HEIGHT;

  const ownWindow = renderLocal('window');
  const peerMain = renderRemote('main');
  const [isSwapped, setSwapped] = useState(false);
  const canSwap = !!ownWindow && !!peerMain;
  // Set during rendering, so React renders again before anything is shown. Without the reset, a
  // picture that went away and came back would find the places still swapped. The test of
  // `isSwapped` keeps this from looping.
  if (isSwapped && !canSwap) setSwapped(false);

  const main =
    isSwapped && canSwap
      ? { name: 'Вы', video: renderLocal('main') }
      : { name: peerName, avatarUri: peerAvatar, video: peerMain };
  // The label also serves as the key of the large tile, so a swap mounts that tile anew for the
  // other person. The floating window has no key and keeps its corner.
  const small =
    isSwapped && canSwap
      ? { label: 'Собеседник', children: renderRemote('window') }
      : { label: 'Вы', children: ownWindow };

  return (
    <View style={styles.stage} onLayout={measure}>
      <View style={styles.main}>
        <CallParticipantTile
          key={small.label}
          {...main}
          video={
            main.video && (
              <>
                {main.video}
                {!areControlsHidden && <ControlsShade height={paddingBottom} />}
              </>
            )
          }
          micEnabled
          width={width}
          height={height}
          contentInset={{ top: paddingTop, bottom: paddingBottom }}
          style={styles.square}
        />
      </View>
      <View style={[styles.area, { top: paddingTop, height: areaHeight }]}>
        {small.children && (
          <FloatingSelfView
            {...small}
            stageWidth={width}
            stageHeight={areaHeight}
            onSwap={canSwap ? () => setSwapped(!isSwapped) : undefined}
          />
        )}
      </View>
    </View>
  );
}

/** Comes and goes with the controls. */
const ControlsShade = ({ height }: { height: number }) => (
  <Animated.View
    entering={FadeIn.duration(CONTROLS_FADE_MS)}
    exiting={FadeOut.duration(CONTROLS_FADE_MS)}
    style={StyleSheet.absoluteFill}
  >
    <PictureShade at="bottom" height={height} />
  </Animated.View>
);

/**
 * The large picture takes no touches, and the containers pass on those that miss their children,
 * so only the small window reacts here.
 */
const styles = StyleSheet.create({
  stage: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  main: {
    ...StyleSheet.absoluteFill,
    backgroundColor: theme.color.callStage,
    pointerEvents: 'none',
  },
  square: { borderRadius: 0 },
  area: { position: 'absolute', left: 0, right: 0, pointerEvents: 'box-none' },
});
