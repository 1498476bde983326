/*
 * Estimates the height of a post's card from its data alone, without laying it out. The heights of
 * the parts that the post has are summed with gaps between them, and the media, the padding and
 * the comments row are added outside those gaps.
 */
import { mediaHeight, noteHeight, textHeight } from '@/bubble/estimates';
import { audioAttachment, mediaAttachments, videoNoteAttachment } from '@/messages/attachments';
import { activeReactions } from '@/messages/reactions/given';
import type { Message } from '@/messages/types';
import { theme, type TypeScale } from '@/ui/theme';

import { POST_LINE_GAP, POST_MEDIA_BOUNDS } from './postLooks';

interface PostSurroundings {
  cardWidth: number;
  windowHeight: number;
  isMobile: boolean;
  sizes: TypeScale;
}

const VOICE = 40;
const CHIPS = 34;
const COMMENTS = 42;
const LINE = 1.3;

const { md: padding, sm: gap } = theme.space;

/** How high a card will be that was never drawn, well enough for a jump over thousands of them. */
export const estimatePostHeight = (post: Message, surroundings: PostSurroundings) => {
  const { cardWidth, windowHeight, isMobile, sizes } = surroundings;
  const room = { availableWidth: cardWidth, viewportHeight: windowHeight, isMobile };
  const lineHeight = sizes.message + POST_LINE_GAP;
  const textWidth = cardWidth - 2 * padding;
  const noteRoom = { width: cardWidth, height: windowHeight };
  // A part that the post lacks counts as 0 and is filtered out, so that it brings no gap with it.
  // The caption line is there for any post.
  const parts = [
    post.text ? textHeight(post.text, textWidth, sizes.message, lineHeight) : 0,
    audioAttachment(post) ? VOICE : 0,
    videoNoteAttachment(post) ? noteHeight(noteRoom) : 0,
    activeReactions(post.reactions).length ? CHIPS : 0,
    sizes.caption * LINE,
  ].filter((height) => height > 0);
  // The sum starts at `-gap` because each part adds a gap and one is too many: a voice of 40 and
  // chips of 34 give 74 and a single gap.
  return (
    mediaHeight(mediaAttachments(post), room, POST_MEDIA_BOUNDS) +
    2 * padding +
    COMMENTS +
    parts.reduce((sum, height) => sum + height + gap, -gap)
  );
};
