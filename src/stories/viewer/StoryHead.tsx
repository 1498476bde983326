/*
 * Draws the top of a story: a shade, the progress bars, the author's name and subtitle, and the
 * buttons for the menu and for closing. It takes its left edge, top and width from the stage, so
 * it lies over the upper part of the card. The reel's fading style is put on each piece
 * separately, while the plain views around them stay unanimated. Shade, bars and texts take no
 * touches, which leaves those to the story underneath; only the buttons catch them.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { Pressable } from '@/platform/Pressable';
import { Ionicon } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { HoldButton } from './HoldButton';
import type { StoryStage } from './stage';
import { StoryProgress } from './StoryProgress';
import type { StoryViewerProps } from './StoryViewer';
import type { Reel } from './useReel';

/**
 * The fading style comes from the reel and is also given to the caption, so the two fade together.
 */
type StoryHeadProps = Pick<
  StoryViewerProps,
  'post' | 'postCount' | 'postIndex' | 'authorName' | 'authorSubtitle' | 'onMenu' | 'onClose'
> & { stage: StoryStage; fading: Reel['fading'] };

export const StoryHead = (props: StoryHeadProps) => {
  const { post, postCount, postIndex, authorName, authorSubtitle, onMenu, onClose } = props;
  const { stage, fading } = props;
  const { isCard, cardLeft, cardTop, cardW } = stage;
  const { top, left, right } = useSafeAreaInsets();
  // Used only outside the card layout, where the head reaches the window's edges. With a top inset
  // of 44 the bars and texts start 44 lower, while the shade, being positioned absolutely, ignores
  // the padding and still begins at the very top.
  const insets = {
    paddingTop: theme.space.sm + top,
    paddingLeft: theme.space.md + left,
    paddingRight: theme.space.md + right,
  };
  // The menu button is a HoldButton and pauses the story while pressed; the close button is a
  // plain Pressable and does not.
  return (
    <View
      style={[
        styles.head,
        { left: cardLeft, top: cardTop, width: cardW },
        isCard ? styles.inCard : insets,
      ]}
    >
      {/* One animated view around everything would keep touches from the story in a browser. */}
      <Animated.View style={[styles.shade, fading]}>
        <LinearGradient colors={SHADE} style={styles.fill} />
      </Animated.View>
      <Animated.View style={[styles.untouched, fading]}>
        <StoryProgress count={postCount} index={postIndex} id={post?.id} />
      </Animated.View>
      <View style={styles.row}>
        <Animated.View style={[styles.texts, fading]}>
          <Text weight="semibold" color="onMedia" numberOfLines={1}>
            {authorName}
          </Text>
          <Text variant="caption" color="onMediaMuted" numberOfLines={1}>
            {authorSubtitle}
          </Text>
        </Animated.View>
        <Animated.View style={[styles.buttons, fading]}>
          {onMenu && (
            <HoldButton accessibilityLabel="Ещё" onPress={onMenu} style={styles.button}>
              <Ionicon name="ellipsis-horizontal" size={24} color="onMedia" />
            </HoldButton>
          )}
          <Pressable
            role="button"
            accessibilityLabel="Закрыть"
            hitSlop={4}
            onPress={onClose}
            style={styles.button}
          >
            <Ionicon name="close" size={28} color="onMedia" />
          </Pressable>
        </Animated.View>
      </View>
    </View>
  );
};

/**
 * Darkest at the top and gone at the lower end, so that the shade has no visible edge against the
 * picture.
 */
const SHADE = ['rgba(0,0,0,0.55)', 'transparent'] as const;

/**
 * With box-none, the head and its row pass on touches that hit none of their children. In a card,
 * the hidden overflow cuts the shade to the rounded upper corners.
 */
const styles = StyleSheet.create({
  head: { position: 'absolute', paddingBottom: theme.space.xl, pointerEvents: 'box-none' },
  inCard: {
    paddingTop: theme.space.md,
    paddingHorizontal: theme.space.md,
    borderTopLeftRadius: theme.radius.pill,
    borderTopRightRadius: theme.radius.pill,
    overflow: 'hidden',
  },
  fill: { flex: 1 },
  untouched: { pointerEvents: 'none' },
  buttons: { flexDirection: 'row' },
  shade: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingTop: theme.space.sm,
    pointerEvents: 'box-none',
  },
  texts: { flex: 1, minWidth: 0, pointerEvents: 'none' },
  button: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center' },
});
