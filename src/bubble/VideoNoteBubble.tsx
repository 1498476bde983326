/*
 * Lays out a video note with its time and reactions, and shifts them as the note changes size. The
 * note reports its size through onGrownChange into the grown state, and the frame's margin and the
 * time's place are both derived from that state. Changes glide by the transitions in motion,
 * unless the reported state isn't smooth: then STILL, last in the style list, overrides them.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { css } from 'react-native-reanimated';

import { ownReactions } from '@/messages/reactions/given';
import { GROWS, STILL } from '@/platform/lists/growth';
import { useWindowSize } from '@/platform/windowSize';
import { theme } from '@/ui/theme';
import { AT_REST } from '@/voice/videoNotes/useNoteGrowth';

import { BubbleFrame } from './BubbleFrame';
import { bubbleRowInsets } from './mediaBubbleLayout';
import type { BubbleProps } from './MessageBubble';
import { VideoNote } from './parts/Clips';
import { MetaPill } from './parts/Meta';
import { ReactionChips } from './parts/ReactionChips';

/** A video note alone: it has no bubble, and while it plays it grows and stands in the middle of its row. */
export function VideoNoteBubble(props: BubbleProps) {
  const window = useWindowSize();
  const { message, mine, growth, columnWidth = window.width } = props;
  const [grown, setGrown] = useState(AT_REST);
  const room = columnWidth - bubbleRowInsets(theme, props.avatar !== undefined);
  // The margin that centres the note: with a room of 360 and a size of 300 it is 30. At rest the
  // size is null and the margin 0, and a note wider than its room gets 0 rather than a negative
  // margin.
  const aside = grown.size === null ? 0 : Math.max(0, (room - grown.size) / 2);
  // Without growth handlers this is undefined, setGrown is handed to nobody, and the layout stays
  // at rest.
  const growing = growth && { ...growth, grown, columnWidth, onGrownChange: setGrown };
  return (
    <BubbleFrame
      {...props}
      look="bare"
      isWide
      style={[
        motion.frame,
        mine ? { marginRight: aside } : { marginLeft: aside },
        !grown.isSmooth && STILL,
      ]}
    >
      <VideoNote {...props} growing={growing} />
      {props.content.hasReactions ? (
        <ReactionChips
          reactions={message.reactions}
          order={message.reactionsOrder}
          userReactions={ownReactions(message)}
          mine={mine}
          onPress={props.onReact}
          onLongPress={props.onOpenReactions}
        >
          <MetaPill {...props} style={styles.besideChips} />
        </ReactionChips>
      ) : (
        <Animated.View
          style={[motion.pill, grown.size !== null && motion.centred, !grown.isSmooth && STILL]}
        >
          <MetaPill {...props} />
        </Animated.View>
      )}
    </BubbleFrame>
  );
}

/**
 * Both ends of each transition are percentages, so the resting pill spells out its zeros. In a
 * line of 300, a pill of 60 moved by right: 50% spans 90 to 150; translateX then adds half its own
 * width, giving 120 to 180, the middle.
 */
const motion = css.create({
  frame: { transitionProperty: ['marginLeft', 'marginRight'], ...GROWS },
  pill: {
    alignSelf: 'flex-end',
    marginTop: theme.space.xs,
    right: '0%',
    transform: [{ translateX: '0%' }],
    transitionProperty: ['right', 'transform'],
    ...GROWS,
  },
  // From the end of the line to its middle, however long it is.
  centred: { right: '50%', transform: [{ translateX: '50%' }] },
});

const styles = StyleSheet.create({ besideChips: { marginLeft: 'auto', alignSelf: 'center' } });
