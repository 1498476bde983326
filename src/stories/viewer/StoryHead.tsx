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

type StoryHeadProps = Pick<
  StoryViewerProps,
  'post' | 'postCount' | 'postIndex' | 'authorName' | 'authorSubtitle' | 'onMenu' | 'onClose'
> & { stage: StoryStage; fading: Reel['fading'] };

export const StoryHead = (props: StoryHeadProps) => {
  const { post, postCount, postIndex, authorName, authorSubtitle, onMenu, onClose } = props;
  const { isCard, cardLeft, cardTop, cardW } = props.stage;
  const { top, left, right } = useSafeAreaInsets();
  const insets = {
    paddingTop: theme.space.sm + top,
    paddingLeft: theme.space.md + left,
    paddingRight: theme.space.md + right,
  };
  return (
    <Animated.View
      style={[
        styles.head,
        { left: cardLeft, top: cardTop, width: cardW },
        isCard ? styles.inCard : insets,
        props.fading,
      ]}
    >
      <LinearGradient colors={SHADE} style={styles.shade} />
      <StoryProgress count={postCount} index={postIndex} id={post?.id} />
      <View style={styles.row}>
        <View style={styles.texts}>
          <Text weight="semibold" color="onMedia" numberOfLines={1}>
            {authorName}
          </Text>
          <Text variant="caption" color="onMediaMuted" numberOfLines={1}>
            {authorSubtitle}
          </Text>
        </View>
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
      </View>
    </Animated.View>
  );
};

const SHADE = ['rgba(0,0,0,0.55)', 'transparent'] as const;

const styles = StyleSheet.create({
  head: { position: 'absolute', paddingBottom: theme.space.xl, pointerEvents: 'box-none' },
  inCard: {
    paddingTop: theme.space.md,
    paddingHorizontal: theme.space.md,
    borderTopLeftRadius: theme.radius.pill,
    borderTopRightRadius: theme.radius.pill,
    overflow: 'hidden',
  },
  shade: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  row: { flexDirection: 'row', alignItems: 'center', paddingTop: theme.space.sm },
  texts: { flex: 1, minWidth: 0, pointerEvents: 'none' },
  button: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center' },
});
