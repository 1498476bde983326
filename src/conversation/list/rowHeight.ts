/*
 * Estimates the height of a row from its message alone, by adding up the parts that it would show.
 * Text, media and video notes are measured by the bubble's own estimates; the other parts have
 * fixed heights or follow from the type scale. A part that is absent adds 0, so the sum needs no
 * cases for kinds of messages.
 */
import { BUBBLE_PADDING } from '@/bubble/BubbleFrame';
import { mediaHeight, noteHeight, textHeight } from '@/bubble/estimates';
import { bubbleRowInsets } from '@/bubble/mediaBubbleLayout';
import { mediaAttachments, videoNoteAttachment } from '@/messages/attachments';
import { activeReactions } from '@/messages/reactions/given';
import type { Message } from '@/messages/types';
import { theme, type TypeScale } from '@/ui/theme';

import type { MessageItem } from './messageItems';

interface RowSurroundings {
  columnWidth: number;
  windowHeight: number;
  isMobile: boolean;
  sizes: TypeScale;
  /** Other people's messages say who wrote them. */
  showsAuthor: (message: Message) => boolean;
}

/**
 * The part of the free width that text is taken to fill: of 300 left after the insets, 240.
 */
const BUBBLE_SHARE = 0.8;
const ROW_MARGINS = 4;
const SEPARATOR = 40;
const CHIPS = 32;
const CLIP = 48;
const TIME_BELOW = 22;

/** How high a row will be that was never drawn, well enough for a jump over thousands of them. */
export const estimateRowHeight = (
  { msg, showDate, showUnread }: MessageItem,
  surroundings: RowSurroundings,
) => {
  const { columnWidth, windowHeight, isMobile, sizes } = surroundings;
  const hasAuthor = surroundings.showsAuthor(msg);
  // The insets depend on whether the author is shown, so the same text may wrap differently in
  // another chat.
  const textWidth = (columnWidth - bubbleRowInsets(theme, hasAuthor)) * BUBBLE_SHARE;
  const wordsWidth = textWidth - 2 * BUBBLE_PADDING.horizontal;
  // One small line with its gap: a size of 10 and a gap of 4 give 16. The author takes one, a
  // quote two.
  const caption = sizes.caption * 1.2 + theme.space.xs;
  // Without text this is 0, which also leaves out the bubble's vertical padding unless `clips`
  // brings it back.
  const text = msg.text ? textHeight(msg.text, wordsWidth, sizes.message, sizes.message + 5) : 0;
  const availableWidth = columnWidth - bubbleRowInsets(theme, false);
  const room = { availableWidth, viewportHeight: windowHeight, isMobile };
  const media = mediaHeight(mediaAttachments(msg), room);
  const window = { width: columnWidth, height: windowHeight };
  const note = videoNoteAttachment(msg) ? noteHeight(window) + TIME_BELOW : 0;
  // A message with none of the three still has a row, so it gets a fixed height instead of bare
  // margins.
  const clips = !text && !media && !note ? CLIP : 0;
  return (
    ROW_MARGINS +
    (text || clips ? 2 * BUBBLE_PADDING.vertical : 0) +
    text +
    media +
    note +
    clips +
    (hasAuthor ? caption : 0) +
    (msg.replyTo ? 2 * caption : 0) +
    (activeReactions(msg.reactions).length ? CHIPS : 0) +
    (showDate ? SEPARATOR : 0) +
    (showUnread ? SEPARATOR : 0)
  );
};
