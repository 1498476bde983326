import type { ReactNode } from 'react';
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
  /** Of the picture; the strip lies beside or below it. */
  width: number;
  height: number;
  sources: readonly ShareSource[];
  activeId: string;
  onPick: (sourceId: string) => void;
  /** The participants, small. */
  strip: ReactNode;
  expanded: boolean;
  railCollapsed: boolean;
  onToggleRail: () => void;
  isOwnShare: boolean;
}

const UNKNOWN_SIZE = { width: 0, height: 0 };

/** A screen that somebody shows to the call. */
export function CallScreenShareStage(props: CallScreenShareStageProps) {
  const { track, width, height, sources, activeId, onPick, strip, expanded, isOwnShare } = props;
  const { VideoView } = roomClient();
  const source = track.publication?.dimensions ?? UNKNOWN_SIZE;
  const { gesture, style, isEnlarged, reset } = useScreenZoom(activeId, source, { width, height });
  useFullDetail(track, isEnlarged, source);
  const pick = (id: string) => {
    onPick(id);
    reset();
  };
  return (
    <View style={[styles.host, expanded && styles.expanded]}>
      <View style={{ width, height }}>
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
      {expanded ? <Rail {...props} /> : strip}
    </View>
  );
}

type SwitcherProps = Pick<CallScreenShareStageProps, 'sources' | 'activeId' | 'onPick'>;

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

type RailProps = Pick<
  CallScreenShareStageProps,
  'height' | 'strip' | 'railCollapsed' | 'onToggleRail'
>;

/** Folded away it leaves only its toggle, which lies on the picture then. */
const Rail = ({ height, strip, railCollapsed, onToggleRail }: RailProps) => (
  <View style={railCollapsed ? styles.foldedRail : [styles.rail, { height }]}>
    <Pressable
      role="button"
      accessibilityLabel={railCollapsed ? 'Показать участников' : 'Скрыть участников'}
      hitSlop={8}
      onPress={onToggleRail}
      style={({ pressed }) => [styles.toggle, pressed && styles.pressed]}
    >
      <Text size={22} color="onMedia" style={styles.arrow}>
        {railCollapsed ? '‹' : '›'}
      </Text>
    </Pressable>
    {!railCollapsed && strip}
  </View>
);

const { color, radius, space } = theme;

const styles = StyleSheet.create({
  host: { backgroundColor: color.callStage },
  expanded: { flexDirection: 'row' },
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
  rail: { gap: space.sm },
  foldedRail: { position: 'absolute', top: 0, right: 0 },
  toggle: {
    alignSelf: 'center',
    minWidth: 44,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
    backgroundColor: color.scrimControl,
  },
  arrow: { lineHeight: 24 },
});
