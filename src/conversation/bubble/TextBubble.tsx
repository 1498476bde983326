/*
 * Builds a framed bubble from a head, the message's own media and a foot, in that order. The same
 * props are spread over the frame and each part, so a prop added here reaches them all.
 */
import type { BubbleContent } from './bubbleContent';
import type { BubbleForm } from './bubbleForm';
import { BubbleFrame } from './BubbleFrame';
import { OwnMedia } from './MediaBubble';
import type { MessageBubbleProps } from './MessageBubble';
import { BubbleFoot } from './parts/BubbleFoot';
import { BubbleHead } from './parts/BubbleHead';

export interface BubbleProps extends MessageBubbleProps {
  /**
   * The media part is left out when this holds no media.
   */
  content: BubbleContent;
  form: BubbleForm;
  /** Opens the message's menu. */
  openMenu?: () => void;
}

/** Words, and whatever else stands within a bubble's edges. */
export const TextBubble = (props: BubbleProps) => (
  <BubbleFrame {...props}>
    <BubbleHead {...props} />
    {props.content.media.length > 0 && <OwnMedia {...props} />}
    <BubbleFoot {...props} />
  </BubbleFrame>
);
