import { memo } from 'react';
import { StyleSheet, View } from 'react-native';

import type { ReactionKey } from '@/messages/reactions/available';
import type { Message } from '@/messages/types';
import type { ChatKey } from '@/store/chatKey';
import { theme } from '@/ui/theme';

import { bubbleContent, type BubbleContent } from './bubbleContent';
import { bubbleForm, type BubbleForm, type Surroundings } from './bubbleForm';
import { BubbleFrame } from './BubbleFrame';
import { MediaBubble, InlineMedia } from './MediaBubble';
import { AVATAR_SIZE, bubbleRowInsets } from './mediaBubbleLayout';
import { BubbleFoot } from './parts/BubbleFoot';
import { BubbleHead } from './parts/BubbleHead';
import { SenderAvatar } from './parts/SenderAvatar';
import type { BubbleViews, GrowthHandlers } from './types';
import { VideoNoteBubble } from './VideoNoteBubble';

export interface MessageBubbleProps {
  message: Message;
  mine: boolean;
  senderName?: string | null;
  /** Given for messages that show who wrote them; the picture itself only at the end of a run. */
  avatar?: { uri?: string | null; name?: string | null; show: boolean };
  quoted?: { name: string; preview: string } | null;
  onPressQuoted?: () => void;
  chatKey?: ChatKey;
  selfChat?: boolean;
  columnWidth?: number;
  /** Of a link, a mention, a spoiler, a photo or a video note. */
  onLongPress?: (link?: string) => void;
  onReact?: (reaction: ReactionKey) => void;
  onOpenReactions?: (reaction: ReactionKey) => void;
  active?: boolean;
  isLastRow?: boolean;
  views?: BubbleViews;
  growth?: GrowthHandlers;
}

/** What each kind of bubble gets. */
export interface BubbleProps extends MessageBubbleProps {
  content: BubbleContent;
  around: Surroundings;
  form: BubbleForm;
  /** Opens the message's menu. */
  openMenu?: () => void;
}

/** One message of a conversation. */
export const MessageBubble = memo(function MessageBubble(props: MessageBubbleProps) {
  const { message, mine, avatar, senderName, quoted, onLongPress } = props;
  const content = bubbleContent(message, props.chatKey);
  const around = {
    hasQuote: Boolean(quoted),
    hasSender: !mine && Boolean(senderName),
    deleted: Boolean(message.deletedAt),
  };
  const form = bubbleForm(content, around);
  const Bubble = form.isLoneVideoNote ? VideoNoteBubble : form.flush ? MediaBubble : TextBubble;
  return (
    <View style={[styles.row, mine && styles.own]}>
      {avatar?.show && <SenderAvatar {...avatar} senderId={message.from} />}
      {avatar && !avatar.show && <View style={styles.noAvatar} />}
      <Bubble
        {...props}
        content={content}
        around={around}
        form={form}
        openMenu={onLongPress && (() => onLongPress())}
      />
    </View>
  );
});

/** Words, and whatever else stands within a bubble's edges. */
const TextBubble = (props: BubbleProps) => (
  <BubbleFrame {...props}>
    <BubbleHead {...props} />
    {props.content.media.length > 0 && <InlineMedia {...props} />}
    <BubbleFoot {...props} />
  </BubbleFrame>
);

const INSET = bubbleRowInsets(theme, false) / 2;

const styles = StyleSheet.create({
  row: { flexDirection: 'row', marginVertical: 2, paddingHorizontal: INSET },
  own: { justifyContent: 'flex-end' },
  // Not a padding, which would make the bubble narrower than the one with the avatar.
  noAvatar: { width: AVATAR_SIZE + theme.space.xs },
});
