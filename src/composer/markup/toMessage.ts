import type { MessagePart } from '@/messages/splitMessage';
import type { Mention } from '@/messages/types';

import { remapMentions, trimAdjust } from './mentions';
import { parseMarkdown } from './parseMarkdown';

/** What the written text is as a message. */
export const toMessage = (written: { text: string; mentions: readonly Mention[] }): MessagePart => {
  const trimmed = trimAdjust(written.mentions, written.text);
  const { text, entities, map } = parseMarkdown(trimmed.text);
  // Marks around nothing, such as a lone ">", were meant as they stand.
  if (!text.trim()) return { text: trimmed.text };
  return {
    text,
    mentions: remapMentions(trimmed.mentions, map),
    entities: entities.length ? entities : undefined,
  };
};
