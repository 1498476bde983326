/*
 * Shows the row of reactions over a story and asks for a pause as long as it is mounted. A pick
 * reaches choose, which runs the chosen action first and then calls onDone, whereupon the owner
 * takes the strip away.
 */
import { StyleSheet } from 'react-native';
import Animated, { FadeInDown, FadeOut } from 'react-native-reanimated';

import { REACTIONS, reactionTarget } from '@/messages/reactions/available';
import { ReactionBar } from '@/ui/sheet/ReactionBar';
import { theme } from '@/ui/theme';

import { usePauseWhile } from './pauses';
import type { StoryViewerProps } from './StoryViewer';

interface ReactionStripProps extends Pick<StoryViewerProps, 'myReaction' | 'onReact'> {
  onDone: () => void;
}

/** Only a choice closes it. */
export function ReactionStrip({ myReaction, onReact, onDone }: ReactionStripProps) {
  usePauseWhile(true);
  // A choice that brings no action still closes the strip.
  const choose = (run?: () => void) => {
    run?.();
    onDone();
  };
  const reactions = {
    items: REACTIONS,
    active: myReaction === null ? [] : [myReaction],
    // The key sent on may differ from the one picked, because reactionTarget also weighs the
    // current reaction.
    onReact: (key: string) => onReact(reactionTarget(myReaction, key)),
  };
  return (
    <Animated.View
      entering={FadeInDown.duration(140)}
      exiting={FadeOut.duration(120)}
      style={styles.strip}
    >
      <ReactionBar reactions={reactions} host={{ choose }} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  // One row, even where that is a little wider than a narrow card.
  strip: { alignSelf: 'center', marginHorizontal: -theme.space.xl },
});
