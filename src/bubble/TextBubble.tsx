import { BubbleFrame } from './BubbleFrame';
import { InlineMedia } from './MediaBubble';
import type { BubbleProps } from './MessageBubble';
import { BubbleFoot } from './parts/BubbleFoot';
import { BubbleHead } from './parts/BubbleHead';

/** Words, and whatever else stands within a bubble's edges. */
export const TextBubble = (props: BubbleProps) => (
  <BubbleFrame {...props}>
    <BubbleHead {...props} />
    {props.content.media.length > 0 && <InlineMedia {...props} />}
    <BubbleFoot {...props} />
  </BubbleFrame>
);
