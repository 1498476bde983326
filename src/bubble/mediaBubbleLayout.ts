import type { ThemeTokens } from '@/ui/theme';

export const AVATAR_SIZE = 28;

/** What a row of the list takes of its width before the bubble gets any. */
export const bubbleRowInsets = ({ space }: Pick<ThemeTokens, 'space'>, hasAvatarColumn: boolean) =>
  2 * (space.sm + 2) + (hasAvatarColumn ? AVATAR_SIZE + space.xs : 0);

interface ForwardFacts {
  hasMedia: boolean;
  hasAudio: boolean;
  hasVideoNote: boolean;
  hasText: boolean;
}

/** A single forward with nothing but photos and videos shows them as the message's own. */
export const shouldHoistForward = ({
  forwardsCount,
  forward,
  hasOwnMedia,
}: {
  forwardsCount: number;
  forward: ForwardFacts | null;
  hasOwnMedia: boolean;
}) =>
  forwardsCount === 1 &&
  !hasOwnMedia &&
  forward !== null &&
  forward.hasMedia &&
  !forward.hasAudio &&
  !forward.hasVideoNote &&
  !forward.hasText;

interface MediaBubbleFacts {
  hasRenderableMedia: boolean;
  /** Some forward has media of its own that can't become the bubble's. */
  hasBlockingForward: boolean;
  /** The time fits on the last photo. */
  mediaFillsMetaCorner: boolean;
  hasText: boolean;
  hasQuote: boolean;
  hasForwards: boolean;
  hasSenderPlate: boolean;
  hasReactions: boolean;
  hasAudio: boolean;
  deleted: boolean;
}

export interface MediaBubbleLayout {
  /** Photos and videos run from edge to edge. */
  flush: boolean;
  showSenderPlate: boolean;
  topSection: boolean;
  bottomSection: boolean;
  /** The time stands on the media. */
  overlayMeta: boolean;
}

export const mediaBubbleLayout = (facts: MediaBubbleFacts): MediaBubbleLayout => {
  const { hasSenderPlate, hasQuote, hasForwards } = facts;
  if (!facts.hasRenderableMedia || facts.deleted || facts.hasBlockingForward) {
    return {
      flush: false,
      showSenderPlate: hasSenderPlate,
      topSection: false,
      bottomSection: false,
      overlayMeta: false,
    };
  }
  const bottomSection =
    facts.hasText || facts.hasReactions || facts.hasAudio || !facts.mediaFillsMetaCorner;
  const showSenderPlate = hasSenderPlate && (bottomSection || hasQuote || hasForwards);
  return {
    flush: true,
    showSenderPlate,
    topSection: hasQuote || hasForwards || showSenderPlate,
    bottomSection,
    overlayMeta: !bottomSection,
  };
};
