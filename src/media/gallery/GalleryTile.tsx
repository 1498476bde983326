/*
 * Draws one square of a media grid: the thumbnail, a video's length, the mark of a picked item and
 * a cover while it is being prepared. The tile holds no selection itself; `index` comes from the
 * parent and presses go back to it. Only two small things are remembered here, whether the
 * thumbnail failed to load and whether the ring's number was there from the start.
 */
import { useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import Animated, { ZoomIn } from 'react-native-reanimated';

import type { GalleryAsset } from '@/platform/gallery/gallery.types';
import { Picture } from '@/platform/Picture';
import { Pressable } from '@/platform/Pressable';
import { Icon } from '@/ui/controls';
import { formatClock } from '@/ui/format/time';
import { LONG_PRESS_DELAY_MS } from '@/ui/longPress';
import { Text } from '@/ui/text';
import { useTheme, useThemedStyles, type ThemeTokens } from '@/ui/theme';

const RING = 22;
/**
 * Absolute children are placed inside the border, so the number is moved out by this much to cover
 * the whole ring of 22.
 */
const RING_LINE = 1.5;
/**
 * Makes the touch area 22 + 2 × 8 = 38 wide. Its offset of 6 - 8 = -2 keeps the visible ring 6
 * from the tile's edges.
 */
const SLOP = 8;

interface GalleryTileProps {
  asset: GalleryAsset;
  size: number;
  /** Its number among the picked ones; 0 when it isn't picked. */
  index?: number;
  /** It is on its way into the preview. */
  resolving: boolean;
  /** Says so. */
  resolvingText?: string;
  onPress: () => void;
  onLongPress?: () => void;
  /** Without it only one can be picked, and needs no number. */
  onRingPress?: () => void;
}

/**
 * The ring is a sibling of the large pressable, not its child, so picking doesn't open the item as
 * well. The cover comes last and lies over both, so they get no touches while the item is
 * resolving. A video whose length is 0 shows no length badge.
 */
export function GalleryTile(props: GalleryTileProps) {
  const { asset, size, index = 0, resolving, resolvingText, onPress, onRingPress } = props;
  const { kind, durationMs } = asset;
  const styles = useThemedStyles(createStyles);
  const { color } = useTheme();
  const isVideo = kind === 'video';
  return (
    <View style={[styles.tile, { width: size, height: size }]}>
      <Pressable
        role="button"
        accessibilityLabel={isVideo ? 'Видео' : 'Фото'}
        delayLongPress={LONG_PRESS_DELAY_MS}
        onPress={onPress}
        onLongPress={props.onLongPress}
        style={styles.fill}
      >
        <Thumbnail key={asset.thumbnailUri ?? asset.uri} asset={asset} />
        {isVideo && durationMs > 0 && (
          <View style={styles.length}>
            <Icon name="video" size={12} color="onMedia" />
            <Text size={12} weight="medium" color="onMedia" allowFontScaling={false}>
              {formatClock(durationMs / 1000)}
            </Text>
          </View>
        )}
        {index > 0 && <View style={styles.border} />}
      </Pressable>
      {onRingPress && <Ring index={index} onPress={onRingPress} />}
      {resolving && (
        <View style={styles.cover}>
          <ActivityIndicator color={color.onMedia} />
          {resolvingText && (
            <Text variant="caption" color="onMedia" numberOfLines={1}>
              {resolvingText}
            </Text>
          )}
        </View>
      )}
    </View>
  );
}

function Thumbnail({ asset }: { asset: GalleryAsset }) {
  const styles = useThemedStyles(createStyles);
  // Stays true until the component is mounted anew. The tile keys it by the uri it shows, so a
  // tile that gets another asset tries to load again, while the same failing picture isn't
  // requested over and over.
  const [isBroken, setBroken] = useState(false);
  return isBroken ? (
    <View style={[styles.fill, styles.broken]}>
      <Icon name={asset.kind === 'video' ? 'film' : 'image'} size={24} color="textMuted" />
    </View>
  ) : (
    <Picture
      uri={asset.thumbnailUri ?? asset.uri}
      style={styles.fill}
      onError={() => setBroken(true)}
    />
  );
}

/**
 * The number zooms in only when it is picked in view. Mounted with 3, it is simply there;
 * unpicked, `wasPicked` turns false; picked again as 1, it zooms. A change from 3 to 2 just
 * replaces the text, as the view stays mounted.
 */
function Ring({ index, onPress }: { index: number; onPress: () => void }) {
  const styles = useThemedStyles(createStyles);
  // What was picked before it was scrolled into sight is there already.
  const [wasPicked, setWasPicked] = useState(index > 0);
  // Set while rendering, which React allows for a component's own state and answers with a new
  // render at once. The check of `wasPicked` keeps that from repeating.
  if (wasPicked && !index) setWasPicked(false);
  return (
    <Pressable
      role="checkbox"
      aria-checked={index > 0}
      accessibilityLabel={index ? `Выбрано, ${index}` : 'Выбрать'}
      onPress={onPress}
      style={styles.ringTouch}
    >
      <View style={styles.ring}>
        {index > 0 && (
          <Animated.View
            entering={wasPicked ? undefined : ZoomIn.duration(150)}
            style={styles.number}
          >
            <Text
              size={index > 99 ? 10 : 13}
              weight="semibold"
              color="onAccent"
              allowFontScaling={false}
            >
              {index}
            </Text>
          </Animated.View>
        )}
      </View>
    </Pressable>
  );
}

/**
 * `border` and `cover` fill the tile without taking part in its layout, so picking or resolving
 * doesn't shift the thumbnail.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    tile: { backgroundColor: color.border },
    fill: { width: '100%', height: '100%' },
    broken: { alignItems: 'center', justifyContent: 'center' },
    length: {
      position: 'absolute',
      left: 5,
      bottom: 5,
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.xs,
      height: 18,
      paddingHorizontal: 6,
      borderRadius: radius.full,
      backgroundColor: color.scrimControl,
    },
    border: { ...StyleSheet.absoluteFill, borderWidth: 2, borderColor: color.accent },
    // Larger than what one sees of it, which saves every tile an unseen view around the ring.
    ringTouch: { position: 'absolute', top: 6 - SLOP, right: 6 - SLOP, padding: SLOP },
    ring: {
      width: RING,
      height: RING,
      borderRadius: RING / 2,
      borderWidth: RING_LINE,
      borderColor: color.onMediaBorder,
      backgroundColor: color.mediaRingBg,
    },
    number: {
      position: 'absolute',
      // Covers the line, too.
      top: -RING_LINE,
      left: -RING_LINE,
      width: RING,
      height: RING,
      borderRadius: RING / 2,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: color.accent,
    },
    cover: {
      ...StyleSheet.absoluteFill,
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.xs,
      backgroundColor: color.scrimControl,
    },
  });
