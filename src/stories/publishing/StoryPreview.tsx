/*
 * Shows the picked photo or a poster of the picked video with a button to replace it, or a dashed
 * frame that asks for a file when there is none. The choice is the parent's: both buttons only
 * call `onReplace`. For a video, `Poster` has a still frame made as a file and discards it when it
 * is no longer needed.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { MediaPicture } from '@/media/MediaPicture';
import { discardOwnCopy } from '@/media/uploads/assets';
import { videoThumbnail } from '@/media/uploads/frames';
import { Pressable } from '@/platform/Pressable';
import { Icon } from '@/ui/controls';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import type { StoryMediaParam } from './storyMedia';

interface StoryPreviewProps {
  media: StoryMediaParam | null;
  isFixed: boolean;
  /** The user wants to pick something else. */
  onReplace: () => void;
}

export function StoryPreview({ media, isFixed, onReplace }: StoryPreviewProps) {
  const styles = useThemedStyles(createStyles);
  // Nothing can be sent without media, so this branch needs no lock by `isFixed`.
  if (!media) {
    return (
      <Pressable
        role="button"
        accessibilityLabel="Выбрать файл"
        onPress={onReplace}
        style={({ pressed }) => [styles.empty, pressed && styles.pressed]}
      >
        <Icon name="image" size={32} color="accent" />
        <Text muted>Выбрать фото или видео</Text>
      </Pressable>
    );
  }
  const { kind, asset } = media;
  return (
    <View style={styles.frame}>
      {kind === 'image' ? (
        <MediaPicture localUri={asset.uri} surface="preview" style={styles.picture} />
      ) : (
        <Poster key={asset.uri} video={asset.uri} />
      )}
      {kind === 'video' && (
        <View style={[styles.chip, styles.start]}>
          <Icon name="video" size={16} color="onMedia" />
        </View>
      )}
      <Pressable
        role="button"
        accessibilityLabel="Выбрать другое"
        disabled={isFixed}
        hitSlop={8}
        onPress={onReplace}
        style={({ pressed }) => [styles.chip, styles.end, (pressed || isFixed) && styles.pressed]}
      >
        <Text variant="preview" weight="semibold" color="onMedia">
          Заменить
        </Text>
      </Pressable>
    </View>
  );
}

/**
 * Keyed by the video's uri above, so another video starts with an empty poster and not with the
 * frame of the previous one.
 */
function Poster({ video }: { video: string }) {
  const styles = useThemedStyles(createStyles);
  // Undefined until the thumbnail is there, and also when `videoThumbnail` yields none.
  const [frame, setFrame] = useState<string>();
  useEffect(() => {
    // Tells the cleanup which file to discard. `frame` wouldn't do, since the closure keeps its
    // value from before the thumbnail came.
    let made: string | undefined;
    // Covers the cleanup that runs before the thumbnail arrives: `made` is still empty then, so
    // the callback discards the file itself. In either order the file is discarded once.
    let isWanted = true;
    void videoThumbnail(video).then((uri) => {
      if (isWanted) setFrame((made = uri));
      else if (uri) discardOwnCopy(uri);
    });
    return () => {
      isWanted = false;
      if (made) discardOwnCopy(made);
    };
  }, [video]);
  return <MediaPicture localUri={frame} surface="poster" style={styles.picture} />;
}

/**
 * `frame` clips its content so that the picture follows the rounded corners, and the chips are
 * positioned against it.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    frame: {
      aspectRatio: 0.8,
      borderRadius: radius.pill,
      overflow: 'hidden',
      backgroundColor: color.border,
    },
    picture: { width: '100%', height: '100%' },
    empty: {
      aspectRatio: 1,
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.md,
      padding: space.lg,
      borderRadius: radius.pill,
      borderWidth: 1,
      borderStyle: 'dashed',
      borderColor: color.textMuted,
      backgroundColor: color.surface,
    },
    pressed: { opacity: 0.6 },
    chip: {
      position: 'absolute',
      top: space.md,
      minHeight: 32,
      justifyContent: 'center',
      paddingHorizontal: space.md,
      borderRadius: radius.full,
      backgroundColor: color.scrimControl,
    },
    start: { left: space.md },
    end: { right: space.md },
  });
