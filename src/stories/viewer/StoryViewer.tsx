/*
 * Assembles the viewer from reel, head, caption, footer and reaction strip, and tells the story
 * controls what to run. StoryViewer creates the controls once and shares them through context;
 * inside it, Player draws everything, while useRunningStory passes the story and the outer reasons
 * for a pause to the controls and reads back whether the run is paused. Parts such as an open
 * caption ask for their pause themselves, so no flags travel up through props. The draft and the
 * wish for the strip are held in Player, since several parts depend on them.
 */
import { useEffect, useEffectEvent, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';

import type { ReactionSummary } from '@/messages/types';
import { clipped } from '@/platform/clipped';
import { Pressable } from '@/platform/Pressable';
import { theme } from '@/ui/theme';
import { useIsInForeground } from '@/ui/useIsInForeground';
import { useStableFunctions } from '@/ui/useStableFunctions';

import { STORY_CARD } from './cardLayout';
import { createStoryControls } from './controls';
import { storyDurationMs, type StoryFrame } from './frames';
import { StoryControlsContext, usePauseWhile, useStoryControls } from './pauses';
import { ReactionStrip } from './ReactionStrip';
import { useStoryStage } from './stage';
import { StoryCaption } from './StoryCaption';
import { StoryFoot } from './StoryFoot';
import { AuthorFooter, ViewerFooter } from './StoryFooter';
import { StoryHead } from './StoryHead';
import { StoryReel } from './StoryReel';
import { useReel } from './useReel';

export interface StoryViewerProps {
  /** null while its author's stories are loading, or when nothing is left. */
  post: StoryFrame | null;
  /** Among the author's own stories. */
  postCount: number;
  /**
   * Counts from 0, as it is compared with the number of each progress bar.
   */
  postIndex: number;
  /** Over all authors; -1 while there is no story. */
  frameIndex: number;
  frameCount: number;
  prevFrame: StoryFrame | null;
  nextFrame: StoryFrame | null;
  authorName: string;
  authorSubtitle: string;
  /** It is the user's own story. */
  isMine: boolean;
  /** The author's stories are on their way. */
  loading: boolean;
  reactions: ReactionSummary['reactions'] | null;
  /**
   * The key of the user's reaction, or null for none.
   */
  myReaction: string | null;
  commentCount: number;
  /** While the screen isn't the one shown, or its menu is open. */
  paused: boolean;
  /** Its photo or video has come into view. */
  onSeen?: (id: number) => void;
  onNext: () => void;
  onPrev: () => void;
  onClose: () => void;
  onReply: (text: string) => void;
  /** null takes the reaction back. */
  onReact: (key: string | null) => void;
  onOpenReactions?: () => void;
  onOpenComments: () => void;
  onMenu?: () => void;
}

/** Plays one story at a time. Which ones there are, and what the buttons do, is its owner's business. */
export function StoryViewer(props: StoryViewerProps) {
  const { onNext, onPrev } = props;
  // The controls are created once and keep what they are given, so they must not get the callbacks
  // of the first render alone.
  const steps = useStableFunctions({ onNext, onPrev });
  const [controls] = useState(() => createStoryControls(steps));
  return (
    <StoryControlsContext value={controls}>
      <Player {...props} />
    </StoryControlsContext>
  );
}

/** Whether the story in view is waiting for something. */
const useRunningStory = ({ post, loading, paused, onSeen }: StoryViewerProps) => {
  const { show, subscribe, getRun, seenId } = useStoryControls();
  usePauseWhile(paused);
  usePauseWhile(loading);
  usePauseWhile(!useIsInForeground());

  const id = post?.id;
  // A video counts by its videoUrl only: one that has just a poster so far has no media yet.
  const hasMedia = !!(post?.kind === 'video' ? post.videoUrl : post?.imageUrl);
  const durationMs = post ? storyDurationMs(post.kind, post.videoDurationMs) : 0;
  // The effect depends on plain values instead of the post, so a new object for the same story
  // does not show it again, while a video whose address arrives later does. Effects of children
  // run first, so Progress can briefly meet the run of the story before and has to compare ids.
  useLayoutEffect(() => {
    show(id === undefined ? null : { id, durationMs, hasMedia });
  }, [show, id, durationMs, hasMedia]);
  // Kept separate because a cleanup in the effect above would also clear the run at each change of
  // story. This one is for the unmount.
  useLayoutEffect(() => () => show(null), [show]);

  const seen = useSyncExternalStore(subscribe, seenId);
  // Calls the latest onSeen without being a dependency, so a new callback does not report the same
  // story twice.
  const tellSeen = useEffectEvent((storyId: number) => onSeen?.(storyId));
  useEffect(() => {
    if (seen !== null) tellSeen(seen);
  }, [seen]);
  return useSyncExternalStore(subscribe, getRun).isPaused;
};

function Player(props: StoryViewerProps) {
  const { post, loading, isMine, myReaction, onReply, onReact } = props;
  const isPaused = useRunningStory(props);
  const stage = useStoryStage();
  // Not tied to a story, so a draft outlasts the step to the next one.
  const [text, setText] = useState('');
  const [wantsStrip, setWantsStrip] = useState(false);
  // On the user's own story the wish has no effect, and neither the strip nor the lock on the reel
  // appears.
  const hasStrip = wantsStrip && !isMine;
  const reel = useReel({ ...props, stage, isLocked: hasStrip });
  const { isCard, cardLeft, cardTop, cardW, cardH } = stage;

  // The strip and the caption are made once and placed below in one of two spots: inside the card,
  // or in the foot above the footer, where they rise with the keyboard.
  const strip = hasStrip && (
    <ReactionStrip myReaction={myReaction} onReact={onReact} onDone={() => setWantsStrip(false)} />
  );
  const caption = post?.text && !hasStrip && (
    <Animated.View style={[styles.caption, reel.fading]}>
      <StoryCaption key={post.id} text={post.text} isOnCard={isCard} />
    </Animated.View>
  );
  // In the card layout the field's height is limited to the gutter under the card, less a margin.
  // Without a post, onSend is null.
  const footer = isMine ? (
    <AuthorFooter {...props} />
  ) : (
    <ViewerFooter
      {...props}
      text={text}
      onType={setText}
      onSend={post && onReply}
      maxHeight={isCard ? STORY_CARD.bottomGutter - theme.space.md : undefined}
      onOpenStrip={() => setWantsStrip(true)}
    />
  );

  // Later children lie on top: the backdrop that closes the viewer comes first, so it gets only
  // the presses beside the card that nothing above it takes.
  return (
    <View style={styles.viewer}>
      {isCard && (
        <Pressable
          role="button"
          accessibilityLabel="Закрыть"
          onPress={reel.close}
          style={StyleSheet.absoluteFill}
        />
      )}
      <StoryReel {...props} reel={reel} stage={stage} isPaused={isPaused} />
      <StoryHead {...props} stage={stage} fading={reel.fading} />
      {isCard && (
        <View
          style={[styles.inCard, { left: cardLeft, top: cardTop, width: cardW, height: cardH }]}
        >
          {strip}
          {caption}
        </View>
      )}
      <StoryFoot stage={stage} isIdle={!post}>
        {!isCard && strip}
        {!isCard && caption}
        {(post || loading) && footer}
      </StoryFoot>
    </View>
  );
}

/**
 * The inCard layer spans the whole card, and box-none lets touches outside the strip and the
 * caption through to the reel.
 */
const styles = StyleSheet.create({
  caption: { alignSelf: 'flex-start' },
  viewer: { flex: 1, ...clipped, backgroundColor: theme.color.scrim },
  inCard: {
    position: 'absolute',
    justifyContent: 'flex-end',
    padding: theme.space.sm,
    pointerEvents: 'box-none',
  },
});
