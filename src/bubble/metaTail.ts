import { theme } from '@/ui/theme';

import type { BubbleProps } from './MessageBubble';
import { metaText } from './parts/Meta';
import { hasStatus, STATUS_WIDTH } from './parts/StatusIcon';

const NO_BREAK_SPACE = '\u00A0';
/** Parts of the letter size, in the narrowest of the usual fonts. */
const SPACE_WIDTH = 0.245;
/** The same for what the time is written with. */
const LETTER_WIDTH = 0.52;

const RIGHT_TO_LEFT = /[\u0590-\u08FF\uFB1D-\uFDFF\uFE70-\uFEFC]/;

interface Sizes {
  text: number;
  meta: number;
}

/**
 * Blanks that keep the end of a text clear of the time, which stands in the bubble's corner: they fill the
 * last line or open a new one. Null where lines may end on the left.
 */
export const metaTail = (bubble: BubbleProps, { text, meta }: Sizes) => {
  const { message, mine, selfChat = false, content } = bubble;
  if (RIGHT_TO_LEFT.test(content.text)) return null;
  const words = metaText(message, content.isEdited).length * meta * LETTER_WIDTH;
  const status = mine && hasStatus(message, selfChat) ? STATUS_WIDTH : 0;
  const blanks = Math.ceil((words + status + theme.space.sm) / (text * SPACE_WIDTH));
  return ` ${NO_BREAK_SPACE.repeat(blanks - 1)}`;
};
