/*
 * Lays out the row under a story, in one version for its author and another for viewers. The
 * viewer's row puts the chips and a heart beside the comment field, and they make room once the
 * draft holds more than white space. The heart has two uses: a tap goes to onReact, a long press
 * asks the owner for the strip of reactions. Both the draft and the wish for the strip are kept by
 * the owner, so nothing here has state of its own.
 */
import { StyleSheet, View } from 'react-native';

import { reactionTarget } from '@/messages/reactions/available';
import { Ionicon } from '@/ui/controls';
import { useTapUnlessLongPress } from '@/ui/longPress';
import { theme } from '@/ui/theme';

import { HEART_REACTION, isHeartFilled } from '../counters';
import { CommentField } from './CommentField';
import { HoldButton } from './HoldButton';
import { CommentsChip, ReactionsChip, ReactorsChip } from './StoryChips';
import type { StoryViewerProps } from './StoryViewer';

/**
 * Passed as delayLongPress, so it is the time in milliseconds after which a press on the heart is
 * a long one.
 */
const STORY_HEART_HOLD_MS = 280;

type Counted = Pick<
  StoryViewerProps,
  'reactions' | 'myReaction' | 'commentCount' | 'onOpenComments'
>;

export const AuthorFooter = (props: Counted & Pick<StoryViewerProps, 'onOpenReactions'>) => (
  <View style={styles.row}>
    <ReactorsChip {...props} />
    <CommentsChip {...props} />
  </View>
);

interface ViewerFooterProps extends Counted, Pick<StoryViewerProps, 'onReact'> {
  /** What is being written. */
  text: string;
  onType: (text: string) => void;
  /**
   * null while there is no story to reply to.
   */
  onSend: ((text: string) => void) | null;
  maxHeight?: number;
  onOpenStrip: () => void;
}

export const ViewerFooter = (props: ViewerFooterProps) => {
  // What remains in story is the counts and callbacks that the chips and the heart share.
  const { text, onType, onSend, maxHeight, onOpenStrip, ...story } = props;
  return (
    <View style={styles.row}>
      <CommentField text={text} onType={onType} onSend={onSend} maxHeight={maxHeight} />
      {!text.trim() && (
        <>
          <ReactionsChip {...story} />
          <CommentsChip {...story} />
          <Heart myReaction={story.myReaction} onReact={story.onReact} onHold={onOpenStrip} />
        </>
      )}
    </View>
  );
};

interface HeartProps extends Pick<StoryViewerProps, 'myReaction' | 'onReact'> {
  onHold: () => void;
}

function Heart({ myReaction, onReact, onHold }: HeartProps) {
  const isFilled = isHeartFilled(myReaction);
  // The tap takes the current reaction into account through reactionTarget, so it can send
  // something other than the heart's key.
  const presses = useTapUnlessLongPress(
    () => onReact(reactionTarget(myReaction, HEART_REACTION)),
    onHold,
  );
  return (
    <HoldButton
      accessibilityLabel={isFilled ? 'Убрать реакцию' : 'Нравится'}
      delayLongPress={STORY_HEART_HOLD_MS}
      {...presses}
      style={styles.heart}
    >
      <Ionicon
        name={isFilled ? 'heart' : 'heart-outline'}
        size={28}
        color={isFilled ? 'danger' : 'onMedia'}
      />
    </HoldButton>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: theme.space.sm },
  heart: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center' },
});
