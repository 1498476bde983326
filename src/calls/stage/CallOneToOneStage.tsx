import { LinearGradient } from 'expo-linear-gradient';
import { useState, type ReactNode } from 'react';
import { StyleSheet, View, type LayoutChangeEvent } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { theme } from '@/ui/theme';

import { CallParticipantTile } from './CallParticipantTile';
import { FloatingSelfView } from './FloatingSelfView';
import { chromePadding, type CallSlot } from './modes';

export interface CallOneToOneStageProps {
  peerName: string;
  peerAvatar?: string | null;
  /** Measured, of the controls. */
  bottomStackHeight: number;
  /** Nothing when there is no such picture. */
  renderLocal: (slot: CallSlot) => ReactNode;
  renderRemote: (slot: CallSlot) => ReactNode;
}

/** The name on the large picture stays in sight below the small one. */
const NAME_HEIGHT = 24;

/** The two pictures of a video call between two people: one fills the screen, the other floats above it. */
export function CallOneToOneStage({
  peerName,
  peerAvatar,
  bottomStackHeight,
  renderLocal,
  renderRemote,
}: CallOneToOneStageProps) {
  const [{ width, height }, setSize] = useState({ width: 0, height: 0 });
  const measure = ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    if (layout.width !== width || layout.height !== height) setSize(layout);
  };
  const { paddingTop, paddingBottom } = chromePadding(
    useSafeAreaInsets(),
    theme,
    bottomStackHeight,
  );

  const areaHeight = height - paddingTop - paddingBottom - NAME_HEIGHT;

  const ownWindow = renderLocal('window');
  const peerMain = renderRemote('main');
  const [isSwapped, setSwapped] = useState(false);
  const canSwap = !!ownWindow && !!peerMain;
  if (isSwapped && !canSwap) setSwapped(false);

  const main =
    isSwapped && canSwap
      ? { name: 'Вы', video: renderLocal('main') }
      : { name: peerName, avatarUri: peerAvatar, video: peerMain };
  const small =
    isSwapped && canSwap
      ? { label: 'Собеседник', children: renderRemote('window') }
      : { label: 'Вы', children: ownWindow };

  return (
    <View style={styles.stage} onLayout={measure}>
      <View style={styles.main}>
        <CallParticipantTile
          {...main}
          micEnabled
          width={width}
          height={height}
          contentInset={{ top: paddingTop, bottom: paddingBottom }}
          style={styles.square}
        />
        {main.video && (
          <LinearGradient colors={SHADE} style={[styles.shade, { height: paddingBottom }]} />
        )}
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

/** Light controls have to be seen on any picture. */
const SHADE = ['transparent', 'rgba(0,0,0,0.5)'] as const;

const styles = StyleSheet.create({
  stage: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  main: {
    ...StyleSheet.absoluteFill,
    backgroundColor: theme.color.callStage,
    pointerEvents: 'none',
  },
  square: { borderRadius: 0 },
  shade: { position: 'absolute', left: 0, right: 0, bottom: 0 },
  area: { position: 'absolute', left: 0, right: 0, pointerEvents: 'box-none' },
});
