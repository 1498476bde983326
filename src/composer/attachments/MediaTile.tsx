/*
 * Shows one staged item as a fixed square tile with the state of its upload on top. The item is
 * looked up by its two keys; images and videos are drawn as a picture, other kinds as an icon with
 * a duration. While it is queued or uploading, a spinner and a percentage cover it and let touches
 * through; once it has failed, the cover is itself the button that retries. Retrying and removing
 * are dispatched with the same two keys, and the remove button is drawn last so that it stays
 * above either cover.
 */
import { useState } from 'react';
import { ActivityIndicator, StyleSheet, Text as PlatformText, View } from 'react-native';

import { removeUpload } from '@/media/uploads/removeUpload';
import { percentOf } from '@/media/uploads/rules';
import { retryUpload } from '@/media/uploads/thunks';
import type { UploadItem } from '@/media/uploads/types';
import { Picture } from '@/platform/Picture';
import { Pressable } from '@/platform/Pressable';
import { useAppDispatch } from '@/store/hooks';
import { Icon, OverlayButton } from '@/ui/controls';
import { formatClock } from '@/ui/format/time';
import { Text } from '@/ui/text';
import { theme, useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { useShownItem } from './useShownItem';

export function MediaTile({ mediaKey, clientKey }: { mediaKey: string; clientKey: string }) {
  const dispatch = useAppDispatch();
  const styles = useThemedStyles(createStyles);
  const item = useShownItem(mediaKey, clientKey);
  // The item may be gone while its tile is still mounted, and then nothing is drawn. This return
  // has to stay below the hooks, which must run in the same order on each drawing.
  if (!item) return null;
  const { kind, status, progress, error } = item;
  return (
    <View style={styles.tile}>
      {kind === 'image' || kind === 'video' ? <Still item={item} /> : <Clip item={item} />}
      {kind === 'video' && (
        <View style={styles.badge}>
          <Icon name="video" size={12} color="onMedia" />
        </View>
      )}
      {(status === 'queued' || status === 'uploading') && (
        <View style={[styles.over, styles.untouched]}>
          <ActivityIndicator size="small" color={theme.color.onMedia} />
          <PlatformText allowFontScaling={false} style={styles.percent}>
            {percentOf(progress)}%
          </PlatformText>
        </View>
      )}
      {status === 'failed' && (
        <Pressable
          role="button"
          accessibilityLabel="Повторить загрузку"
          onPress={() => dispatch(retryUpload(mediaKey, clientKey))}
          style={({ pressed }) => [
            styles.over,
            !!error && styles.explained,
            pressed && styles.pressed,
          ]}
        >
          <Icon name="refresh-cw" size={20} color="onMedia" />
          {!!error && (
            <PlatformText allowFontScaling={false} numberOfLines={3} style={styles.error}>
              {error}
            </PlatformText>
          )}
        </Pressable>
      )}
      <OverlayButton
        label="Убрать"
        size={18}
        onPress={() => dispatch(removeUpload(mediaKey, clientKey))}
        style={styles.remove}
      >
        <Icon name="x" size={14} color="onMedia" />
      </OverlayButton>
    </View>
  );
}

/** A picture that can't be shown here may well be sent. */
function Still({ item: { kind, posterUri, localUri } }: { item: UploadItem }) {
  const styles = useThemedStyles(createStyles);
  // The poster wins when there is one; a video without it falls back to its local file.
  const uri = posterUri ?? localUri;
  // Holds the uri that failed, not a flag: when a poster arrives after the local file could not be
  // drawn, the uri differs from the broken one and gets its own try.
  const [broken, setBroken] = useState<string>();
  // Also true when there is no uri at all, since both sides are then undefined: the icon appears
  // at once and no picture is mounted.
  if (uri === broken) {
    return (
      <View style={styles.content}>
        <Icon name={kind === 'video' ? 'film' : 'image'} size={22} color="textMuted" />
      </View>
    );
  }
  return <Picture uri={uri} onError={() => setBroken(uri)} style={styles.content} />;
}

function Clip({ item: { kind, durationMs = 0 } }: { item: UploadItem }) {
  const styles = useThemedStyles(createStyles);
  // Milliseconds are rounded to whole seconds before formatting: 1499 gives 1 and 1500 gives 2. A
  // missing duration counts as 0.
  return (
    <View style={styles.content}>
      <Icon name={kind === 'audio' ? 'mic' : 'video'} size={22} color="accent" />
      <Text variant="caption" muted>
        {formatClock(Math.round(durationMs / 1000))}
      </Text>
    </View>
  );
}

export const TILE_SIDE = 64;

/**
 * The content repeats the side of the tile, so that a picture, its fallback icon and a clip all
 * take the same space.
 */
const createStyles = ({ color, radius }: ThemeTokens) => {
  // Without "as const" the alignment would widen to a plain string, which the text styles that
  // spread this do not accept.
  const overMedia = { color: color.onMedia, textAlign: 'center' } as const;
  return StyleSheet.create({
    tile: {
      width: TILE_SIDE,
      height: TILE_SIDE,
      overflow: 'hidden',
      borderRadius: radius.md,
      backgroundColor: color.surface,
    },
    content: {
      width: TILE_SIDE,
      height: TILE_SIDE,
      alignItems: 'center',
      justifyContent: 'center',
      gap: 2,
    },
    badge: { position: 'absolute', left: 4, bottom: 4, pointerEvents: 'none' },
    over: {
      ...StyleSheet.absoluteFill,
      alignItems: 'center',
      justifyContent: 'center',
      gap: 2,
      backgroundColor: color.scrimControl,
    },
    // Clear of the button in the corner.
    explained: { justifyContent: 'flex-end', paddingBottom: 5 },
    untouched: { pointerEvents: 'none' },
    pressed: { opacity: 0.6 },
    percent: { ...overMedia, fontSize: 11, lineHeight: 14, fontVariant: ['tabular-nums'] },
    error: { ...overMedia, fontSize: 9, lineHeight: 10, paddingHorizontal: 2 },
    remove: { position: 'absolute', top: 2, right: 2 },
  });
};
