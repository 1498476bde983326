import { lastCellFillsMetaCorner, type MediaGroupLayout } from '@/media/grid/album/albumLayout';
import { isRenderable } from '@/media/mediaItem';
import type { MediaItem } from '@/media/mediaItem';

import type { BubbleContent } from './bubbleContent';
import { mediaBubbleLayout, shouldHoistForward, type MediaBubbleLayout } from './mediaBubbleLayout';

export interface BubbleForm extends MediaBubbleLayout {
  /** A video note with nothing beside it has no bubble. */
  isLoneVideoNote: boolean;
  /** The only forward, whose photos are shown as the message's own. */
  isForwardHoisted: boolean;
  media: readonly MediaItem[];
}

export interface Surroundings {
  hasQuote: boolean;
  /** Somebody else's message that says who wrote it. */
  hasSender: boolean;
  deleted: boolean;
}

/** The narrowest last photo of an album that the time may stand on. */
const META_CORNER = 120;

const holdsMedia = ({ media, audio, videoNote }: BubbleContent['forwards'][number]) =>
  media.length > 0 || audio !== null || videoNote !== null;

export const bubbleForm = (
  content: BubbleContent,
  { hasQuote, hasSender, deleted }: Surroundings,
  /** Of its photos and videos, once there is a width to lay them out in. */
  album?: MediaGroupLayout | null,
): BubbleForm => {
  const { text, label, audio, videoNote, forwards, post } = content;
  const hasText = text !== '' || label !== null;
  const forward = forwards.length === 1 ? forwards[0] : null;
  const isForwardHoisted = shouldHoistForward({
    forwardsCount: forwards.length,
    forward: forward && {
      hasMedia: forward.media.length > 0,
      hasAudio: forward.audio !== null,
      hasVideoNote: forward.videoNote !== null,
      hasText: forward.text !== '',
    },
    hasOwnMedia: content.media.length > 0,
  });
  const media = forward && isForwardHoisted ? forward.media : content.media;
  const hasForwards = forwards.length > 0 || post !== null;
  const isLoneVideoNote =
    videoNote !== null && !audio && !media.length && !hasText && !hasQuote && !hasForwards;

  const layout = mediaBubbleLayout({
    hasRenderableMedia: media.some(isRenderable),
    hasBlockingForward: !isForwardHoisted && forwards.some(holdsMedia),
    mediaFillsMetaCorner: album
      ? lastCellFillsMetaCorner(album, META_CORNER)
      : // The last row of tiles is full, or the one picture is all there is.
        media.length === 1 || media.length % 2 === 0,
    hasText,
    hasQuote,
    hasForwards,
    hasSenderPlate: hasSender && !isLoneVideoNote,
    hasReactions: content.hasReactions,
    hasAudio: audio !== null || videoNote !== null,
    deleted,
  });
  return { ...layout, isLoneVideoNote, isForwardHoisted, media };
};
