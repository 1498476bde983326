/*
 * Shows a captured photo or video over the whole area, with buttons to send it or to take another.
 * The medium is mounted at once but stays transparent until it reports that it can be seen. Then
 * the medium and the dark backdrop appear together. The buttons can be used from the start, and
 * the caller decides what sending and retaking do.
 */
import { useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { Pressable } from '@/platform/Pressable';
import { VideoPlayer } from '@/platform/video/VideoPlayer';
import { AccentButton, Ionicon, OverlayButton } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import type { CapturedMedia } from './captured';

interface CapturePreviewProps {
  media: CapturedMedia;
  /**
   * Matters for a video only; a photo ignores it.
   */
  isPlaying: boolean;
  onRetake: () => void;
  onSend: () => void;
}

/** What was taken, to be sent or taken again. */
export function CapturePreview({ media, isPlaying, onRetake, onSend }: CapturePreviewProps) {
  const insets = useSafeAreaInsets();
  const left = insets.left + theme.space.lg;
  const right = insets.right + theme.space.lg;
  // Until then the camera's last picture stands behind it, so that nothing flickers.
  const [isDrawn, setDrawn] = useState(false);
  // The medium is hidden by its opacity and not left out, because it has to be mounted to load and
  // report back. For a video, any status but loading ends the wait. Nothing sets isDrawn back to
  // false, so the hiding works once per mount.
  return (
    <View style={[StyleSheet.absoluteFill, isDrawn && styles.backdrop]}>
      {media.kind === 'image' ? (
        <Image
          source={{ uri: media.uri }}
          fadeDuration={0}
          resizeMethod="resize"
          resizeMode="contain"
          onLoad={() => setDrawn(true)}
          style={[styles.media, !isDrawn && styles.unseen]}
        />
      ) : (
        <VideoPlayer
          uri={media.uri}
          fit="contain"
          loop
          isPlaying={isPlaying}
          onStatus={(status) => status !== 'loading' && setDrawn(true)}
          style={[styles.media, !isDrawn && styles.unseen]}
        />
      )}
      <OverlayButton
        label="Переснять"
        onPress={onRetake}
        style={[styles.back, { left, top: insets.top + theme.space.sm }]}
      >
        <Ionicon name="arrow-back" size={24} color="onMedia" />
      </OverlayButton>
      <View
        style={[
          styles.bottom,
          { paddingLeft: left, paddingRight: right, bottom: insets.bottom + theme.space.lg },
        ]}
      >
        <Pressable
          role="button"
          onPress={onRetake}
          style={({ pressed }) => [styles.retake, pressed && styles.pressed]}
        >
          <Ionicon name="refresh" size={20} color="onMedia" />
          <Text weight="medium" color="onMedia">
            Переснять
          </Text>
        </Pressable>
        <AccentButton label="Отправить" size={56} hitSlop={8} onPress={onSend}>
          <Ionicon name="arrow-forward" size={26} color="onAccent" />
        </AccentButton>
      </View>
    </View>
  );
}

/**
 * The backdrop fills what a contained picture leaves free at its edges. The bottom bar lets
 * touches through between its buttons.
 */
const styles = StyleSheet.create({
  backdrop: { backgroundColor: theme.color.scrim },
  media: { ...StyleSheet.absoluteFill, width: '100%', height: '100%' },
  unseen: { opacity: 0 },
  back: { position: 'absolute' },
  bottom: {
    position: 'absolute',
    left: 0,
    right: 0,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    pointerEvents: 'box-none',
  },
  retake: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.space.sm,
    height: 44,
    paddingHorizontal: theme.space.lg,
    borderRadius: theme.radius.full,
    backgroundColor: theme.color.scrimControl,
  },
  pressed: { opacity: 0.6 },
});
