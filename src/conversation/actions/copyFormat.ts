import { quotedPreviewText } from '@/messages/labels';
import type { Message } from '@/messages/types';
import { formatCopyTimestamp } from '@/ui/format/time';

const formatMessageForCopy = (message: Message, author: string) => {
  const header = [author, formatCopyTimestamp(message.date)].filter(Boolean).join(', ');
  return `${header}\n${quotedPreviewText(message)}`;
};

const byTime = (a: Message, b: Message) => (a.date || 0) - (b.date || 0) || a.id - b.id;

/** A single message is copied as its text alone, several say who wrote them and when. */
export const formatMessagesForCopy = (
  messages: readonly Message[],
  authorOf: (message: Message) => string,
) => {
  if (messages.length === 1) return quotedPreviewText(messages[0]);
  return [...messages]
    .sort(byTime)
    .map((message) => formatMessageForCopy(message, authorOf(message)))
    .join('\n\n');
};
