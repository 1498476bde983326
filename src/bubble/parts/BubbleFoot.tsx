/*
 * Draws the lower part of a bubble: clips, words, link card, label, reactions and the time. The
 * main decision is where the time goes. After plain words or a voice message it lies in the
 * corner, over the content; otherwise it takes a place of its own at the end, or follows the
 * reaction chips. Words leave room for it through the blanks of `metaTail`, so the tail and the
 * style of the time have to be chosen together.
 */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';

import { ownReactions } from '@/messages/reactions/given';
import { MessageText } from '@/messages/text/MessageText';
import { Text, useTextScaleFactor, useTypeScale } from '@/ui/text';
import { theme, useTheme } from '@/ui/theme';

import { BUBBLE_PADDING } from '../BubbleFrame';
import { inkOf } from '../ink';
import type { BubbleProps } from '../MessageBubble';
import { metaTail } from '../metaTail';
import { CallLine, VideoNote, VoiceMessage } from './Clips';
import { META_SIZE, MetaLine } from './Meta';
import { ReactionChips } from './ReactionChips';
import { LinkPreviewCard } from '../linkPreview/LinkPreviewCard';
import { useLinkPreview } from '../linkPreview/useLinkPreview';

/** A message's words, what people felt about them, and when they came. */
export const BubbleFoot = (props: BubbleProps) =>
  props.content.hasLink ? <LinkedFoot {...props} /> : <Foot {...props} />;

/**
 * A component of its own because hooks can't be conditional: this way `useLinkPreview` runs only
 * for content with a link.
 */
function LinkedFoot(props: BubbleProps) {
  const { mine, onLongPress } = props;
  const { raw, preview } = useLinkPreview(props.content.text);
  // Until both parts are there, the foot is laid out as one without a card, and the time may still
  // stand in the corner.
  const card = raw && preview && (
    <LinkPreviewCard link={raw} preview={preview} mine={mine} onLongPress={onLongPress} />
  );
  return <Foot {...props} card={card} />;
}

function Foot({ card = null, ...props }: BubbleProps & { card?: ReactNode }) {
  const { message, mine, content } = props;
  const { text, label, hasReactions } = content;
  // A card or reactions come below the words, so the last line is then no longer the place for the
  // time.
  const endsInWords = !hasReactions && !card && (text !== '' || label !== null);
  const sizes = useTypeScale();
  // Without text the tail follows the label, which is drawn in the preview size. The number of
  // blanks depends on the size they are drawn in.
  const textSize = text === '' ? sizes.preview : sizes.message;
  const metaSize = META_SIZE * useTextScaleFactor();
  // Null also for right-to-left text. The time then gets `styles.end` and a line of its own, as no
  // blanks keep the corner free.
  const tail = endsInWords ? metaTail(props, { text: textSize, meta: metaSize }) : null;
  // Beside its clock there is room.
  const endsInVoice = content.audio !== null && !hasReactions && !card && !endsInWords;
  const meta = (
    <MetaLine
      message={message}
      mine={mine}
      selfChat={props.selfChat}
      edited={content.isEdited}
      style={tail === null && !endsInVoice ? styles.end : styles.corner}
    />
  );

  return (
    <>
      {content.audio && <VoiceMessage {...props} />}
      {content.call && <CallLine {...props} />}
      {content.videoNote && <VideoNote {...props} />}
      {text !== '' && <Words {...props} size={textSize} tail={tail} />}
      {card}
      {label !== null && (
        <Text variant="preview" color={inkOf(mine).text} style={styles.label}>
          {label}
          {tail}
        </Text>
      )}
      {hasReactions ? (
        <ReactionChips
          reactions={message.reactions}
          order={message.reactionsOrder}
          userReactions={ownReactions(message)}
          mine={mine}
          onPress={props.onReact}
          onLongPress={props.onOpenReactions}
        >
          {meta}
        </ReactionChips>
      ) : (
        meta
      )}
    </>
  );
}

interface WordsProps extends BubbleProps {
  size: number;
  tail: string | null;
}

/**
 * `lineHeight` grows with the size: 16 would give 21. A null tail becomes undefined, the form in
 * which `MessageText` gets no tail.
 */
function Words({ size, tail, ...props }: WordsProps) {
  const { message, mine } = props;
  const { color } = useTheme();
  const ink = inkOf(mine);
  return (
    <MessageText
      text={props.content.text}
      mentions={message.mentions}
      entities={message.entities}
      links={message.links}
      tail={tail ?? undefined}
      style={{ fontSize: size, lineHeight: size + 5, color: color[ink.text] }}
      linkColor={color[ink.link]}
      onLongPress={props.onLongPress}
    />
  );
}

const styles = StyleSheet.create({
  label: { fontStyle: 'italic' },
  end: { alignSelf: 'flex-end', marginLeft: 'auto', paddingLeft: theme.space.xs },
  corner: {
    position: 'absolute',
    right: BUBBLE_PADDING.horizontal,
    bottom: BUBBLE_PADDING.vertical,
  },
});
