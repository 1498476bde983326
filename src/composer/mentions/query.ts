import { mentionQueryAt, type MentionQuery } from '@/messages/text/mentions';

import type { Composed } from '../text/editor';

/** Who is being mentioned at the caret, while nothing is selected. */
export const queryIn = ({ text, selection }: Composed): MentionQuery | null =>
  selection.start === selection.end
    ? mentionQueryAt(text, Math.min(selection.start, text.length))
    : null;
