/*
 * Draws the marks that lie over a participant's tile: one group at the bottom edge, one at the
 * top. Both groups take the same props and sit `space.xs + inset` from their edge. The tile's size
 * decides how much is said: 'strip' gets bare icons at the bottom, 'main' gets words in its top
 * badges, and other sizes show the name with wordless badges. Either group draws nothing when it
 * has nothing to say.
 */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';

import { PlainView } from '@/platform/PlainView';
import { Icon, Ionicon } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import type { ParticipantMarks, TileSize } from './tileLook';
import { qualityIsDegraded, qualityLabel } from '../room/health/quality';

type MarksProps = ParticipantMarks & {
  size: TileSize;
  /** From the edge. */
  inset: number;
};

/** Who it is, and what one hears and sees of them. A thumbnail says only who speaks or can't be heard. */
export function BottomMarks({ name, speaking, cameraOn, micEnabled, size, inset }: MarksProps) {
  // Shared by both forms below, so a thumbnail's icons and the name keep the same distance from
  // the edge.
  const bottom = space.xs + inset;
  if (size === 'strip') {
    // Without this a quiet thumbnail with its microphone on would carry an empty dark pill.
    // Someone who speaks while `micEnabled` is false gets both icons.
    if (micEnabled && !speaking) return null;
    return (
      <PlainView style={[styles.mark, { bottom }]}>
        {speaking && <Icon name="volume-2" size={11} color="callSpeaking" />}
        {!micEnabled && <Icon name="mic-off" size={11} color="onMedia" />}
      </PlainView>
    );
  }
  // The crossed camera needs `cameraOn` to be exactly false, so a tile that doesn't know the
  // camera's state shows no such icon.
  return (
    <PlainView style={[styles.name, { bottom }]}>
      {speaking && <Icon name="volume-2" size={12} color="callSpeaking" />}
      <Text variant="caption" color="onMedia" numberOfLines={1} style={styles.nameText}>
        {name}
      </Text>
      {cameraOn === false && <Icon name="video-off" size={12} color="onMediaMuted" />}
      {!micEnabled && <Icon name="mic-off" size={12} color="danger" />}
    </PlainView>
  );
}

/** What sets a participant apart; in words only where there is room. */
export function TopBadges({ pinned, spotlighted, quality = 'unknown', size, inset }: MarksProps) {
  const isWeak = qualityIsDegraded(quality);
  // Leaves no empty container lying over the tile.
  if (!pinned && !spotlighted && !isWeak) return null;
  // When false, it becomes the `text` of each badge, and Badge then draws its icon alone.
  const inWords = size === 'main';
  return (
    <PlainView style={[styles.badges, { top: space.xs + inset }]}>
      {pinned && (
        <Badge text={inWords && 'Закреплён'} isAccent>
          <Ionicon name="pin" size={11} color="onAccent" />
        </Badge>
      )}
      {spotlighted && (
        <Badge text={inWords && 'Показывают всем'} isAccent>
          <Icon name="eye" size={11} color="onAccent" />
        </Badge>
      )}
      {isWeak && (
        <Badge text={inWords && qualityLabel(quality)}>
          <Icon name="wifi-off" size={11} color="onMedia" />
        </Badge>
      )}
    </PlainView>
  );
}

interface BadgeProps {
  text: string | null | false;
  /**
   * Puts the accent colour in place of the dark scrim; a weak connection keeps the scrim.
   */
  isAccent?: boolean;
  /** The icon. */
  children: ReactNode;
}

const Badge = ({ text, isAccent, children }: BadgeProps) => (
  <PlainView style={[styles.badge, isAccent && styles.accent]}>
    {children}
    {text && (
      <Text variant="caption" color="onMedia" numberOfLines={1}>
        {text}
      </Text>
    )}
  </PlainView>
);

/**
 * Has to stay above the style sheet, which reads these while the module loads; the components read
 * them only when they render.
 */
const { color, radius, space } = theme;

const styles = StyleSheet.create({
  mark: {
    position: 'absolute',
    left: space.xs,
    flexDirection: 'row',
    gap: 2,
    padding: 4,
    borderRadius: radius.full,
    backgroundColor: color.scrimControl,
  },
  name: {
    position: 'absolute',
    left: space.sm,
    maxWidth: '92%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.xs,
    paddingHorizontal: space.sm,
    paddingVertical: 2,
    borderRadius: radius.full,
    backgroundColor: color.scrimControl,
  },
  nameText: { flexShrink: 1 },
  badges: {
    position: 'absolute',
    right: space.xs,
    left: space.xs,
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'flex-end',
    gap: space.xs,
  },
  badge: {
    minHeight: 20,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.xs,
    paddingHorizontal: 5,
    borderRadius: radius.full,
    backgroundColor: color.scrimControl,
  },
  accent: { backgroundColor: color.accent },
});
