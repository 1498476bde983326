import type { MessagePart } from '@/messages/splitMessage';
import type { Mention } from '@/messages/types';

import { remapMentions, trimAdjust } from './mentions';
import { parseMarkdown } from './parseMarkdown';

interface Written {
  text: string;
  mentions: readonly Mention[];
}

/** What the written text is as a message. */
export const toMessage = (written: Written): MessagePart => {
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

/** What is left to write once the beginning of the message, so many characters of it, has been sent. */
export const leftOf = (written: Written, sent: number): Written => {
  if (!sent) return written;
  const { text, mentions } = trimAdjust(written.mentions, written.text);
  const { map } = parseMarkdown(text);
  // A marker moves nothing on: one that closes stays with what was sent.
  const start = map.findIndex((place, at) => place >= sent && map[at + 1] > place);
  if (start < 0) return { text: '', mentions: [] };
  const moved = mentions.map((mention) => ({ ...mention, offset: mention.offset - start }));
  return trimAdjust(moved, text.slice(start));
};
