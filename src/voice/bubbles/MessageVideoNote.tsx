import type { GrowthHandlers } from '@/bubble/types';
import { attachmentLabel } from '@/messages/labels';
import type { ChatKey } from '@/store/chatKey';
import { Text } from '@/ui/text';

export interface MessageVideoNoteProps extends Partial<GrowthHandlers> {
  uri: string;
  posterUrl?: string;
  /** Names its row among those on screen. */
  rowKey: string;
  /** Absent with what follows in a forwarded message: its clip is known by the address alone. */
  chatKey?: ChatKey;
  messageId?: number;
  clientId?: string;
  mine?: boolean;
  isLastRow?: boolean;
  onLongPress?: () => void;
  onGrownChange?: (isGrown: boolean) => void;
}

export const MessageVideoNote = ({ uri, mine }: MessageVideoNoteProps) => (
  <Text variant="preview" color={mine ? 'onBubbleMine' : 'ink'}>
    {attachmentLabel([{ type: 'videoNote', url: uri, durationMs: 0 }])}
  </Text>
);
