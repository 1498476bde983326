import { BUBBLE_PADDING } from '@/bubble/BubbleFrame';
import { bubbleRowInsets } from '@/bubble/mediaBubbleLayout';
import { config } from '@/lib/config';
import { mediaGroupBox } from '@/media/grid/album/useMediaGroupBox';
import { calculateMediaLayout } from '@/media/grid/mediaLayout';
import { mediaAttachments, videoNoteAttachment } from '@/messages/attachments';
import { activeReactions } from '@/messages/reactions/given';
import type { BoxMedia, Message } from '@/messages/types';
import { theme, type TypeScale } from '@/ui/theme';
import { bubbleCircleSize } from '@/voice/videoNotes/growth';

import type { MessageItem } from './messageItems';

interface RowSurroundings {
  columnWidth: number;
  windowHeight: number;
  isMobile: boolean;
  sizes: TypeScale;
  /** Other people's messages say who wrote them. */
  showsAuthor: (message: Message) => boolean;
}

/** Of the mean letter, as a share of the text size. */
const LETTER_WIDTH = 0.53;
const BUBBLE_SHARE = 0.8;
const ROW_MARGINS = 4;
const SEPARATOR = 40;
const CHIPS = 32;
const CLIP = 48;
const TIME_BELOW = 22;

const linesOf = (text: string, perLine: number) =>
  text
    .split('\n')
    .reduce((lines, line) => lines + Math.max(1, Math.ceil(line.length / perLine)), 0);

const noteHeight = ({ columnWidth, windowHeight }: RowSurroundings) => {
  const { videoNoteBubbleRatio: ratio, videoNoteBubbleMaxSize: cap } = config;
  return bubbleCircleSize(Math.min(columnWidth, windowHeight), ratio, cap) + TIME_BELOW;
};

const mediaHeight = (
  media: BoxMedia[],
  { columnWidth, windowHeight, isMobile }: RowSurroundings,
) => {
  if (!media.length) return 0;
  const availableWidth = columnWidth - bubbleRowInsets(theme, false);
  const album = mediaGroupBox(media, { availableWidth, isMobile });
  if (album) return album.height;
  const [{ width, height }] = media;
  const source = { sourceWidth: width, sourceHeight: height };
  const room = { availableWidth, viewportHeight: windowHeight, isMobile };
  return calculateMediaLayout({ ...source, ...room }, config.mediaLayout).height;
};

/** How high a row will be that was never drawn, well enough for a jump over thousands of them. */
export const estimateRowHeight = (
  { msg, showDate, showUnread }: MessageItem,
  surroundings: RowSurroundings,
) => {
  const { columnWidth, sizes } = surroundings;
  const hasAuthor = surroundings.showsAuthor(msg);
  const textWidth = (columnWidth - bubbleRowInsets(theme, hasAuthor)) * BUBBLE_SHARE;
  const perLine = (textWidth - 2 * BUBBLE_PADDING.horizontal) / (sizes.message * LETTER_WIDTH);
  const caption = sizes.caption * 1.2 + theme.space.xs;
  const text = msg.text ? linesOf(msg.text, perLine) * (sizes.message + 5) : 0;
  const media = mediaHeight(mediaAttachments(msg), surroundings);
  const note = videoNoteAttachment(msg) ? noteHeight(surroundings) : 0;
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
