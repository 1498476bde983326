import { useState } from 'react';
import { StyleSheet, useWindowDimensions } from 'react-native';
import Animated, { css } from 'react-native-reanimated';

import { ownReactions } from '@/messages/reactions/given';
import { GROWS } from '@/platform/lists/growth';
import { theme } from '@/ui/theme';

import { BubbleFrame } from './BubbleFrame';
import { bubbleRowInsets } from './mediaBubbleLayout';
import type { BubbleProps } from './MessageBubble';
import { VideoNote } from './parts/Clips';
import { MetaPill } from './parts/Meta';
import { ReactionChips } from './parts/ReactionChips';

/** A video note alone: it has no bubble, and while it plays it grows and stands in the middle of its row. */
export function VideoNoteBubble(props: BubbleProps) {
  const window = useWindowDimensions();
  const { message, mine, growth, columnWidth = window.width } = props;
  const [grownSize, setGrownSize] = useState<number | null>(null);
  const room = columnWidth - bubbleRowInsets(theme, props.avatar !== undefined);
  const aside = grownSize === null ? 0 : Math.max(0, (room - grownSize) / 2);
  const growing = growth && { ...growth, grownSize, onGrownChange: setGrownSize };
  return (
    <BubbleFrame
      {...props}
      look="bare"
      isWide
      style={[motion.frame, mine ? { marginRight: aside } : { marginLeft: aside }]}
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
        <Animated.View style={[motion.pill, grownSize !== null && motion.centred]}>
          <MetaPill {...props} />
        </Animated.View>
      )}
    </BubbleFrame>
  );
}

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
