import type { CallAttachment } from '@/messages/types';
import { Text } from '@/ui/text';

interface MessageCallProps {
  attachment: CallAttachment;
  peerUserId: number;
  chatType: 'user' | 'group';
  authorId: number;
  myId: number;
  mine: boolean;
}

/** The line that a call leaves in its chat. */
export const MessageCall = ({ attachment, mine }: MessageCallProps) => (
  <Text variant="preview" color={mine ? 'onBubbleMine' : 'ink'}>
    {attachment.media === 'video' ? '📹 Видеозвонок' : '📞 Аудиозвонок'}
  </Text>
);
