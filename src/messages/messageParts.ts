import { splitIntoMediaGroups } from '@/media/uploads/rules';
import type { UploadItem } from '@/media/uploads/types';
import type { ChatType } from '@/store/chatKey';

import { type MessagePart, splitMessage } from './splitMessage';

/**
 * The messages that one send takes. The first group of media carries the beginning of the text, the
 * other groups follow without any, then comes the rest of the text. Comments are never cut.
 */
export const messageParts = (
  chatType: ChatType,
  { text, mentions, entities }: MessagePart,
  uploads: readonly UploadItem[],
): (MessagePart & { uploads: UploadItem[] })[] => {
  const [first, ...rest] =
    chatType === 'external-resource'
      ? [{ text, mentions, entities }]
      : splitMessage(text, mentions, entities);
  const [media = [], ...moreMedia] = splitIntoMediaGroups(uploads);
  return [
    { ...first, uploads: media },
    ...moreMedia.map((group) => ({ text: '', uploads: group })),
    ...rest.map((part) => ({ ...part, uploads: [] })),
  ];
};
