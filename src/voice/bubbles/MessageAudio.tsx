import { attachmentLabel } from '@/messages/labels';
import type { ChatKey } from '@/store/chatKey';
import { Text } from '@/ui/text';

export interface MessageAudioProps {
  uri: string;
  durationMs: number;
  mine: boolean;
  waveform?: number[];
  /** Absent with what follows in a forwarded message: its clip is known by the address alone. */
  chatKey?: ChatKey;
  messageId?: number;
  clientId?: string;
}

export const MessageAudio = ({ uri, durationMs, mine }: MessageAudioProps) => (
  <Text variant="preview" color={mine ? 'onBubbleMine' : 'ink'}>
    {attachmentLabel([{ type: 'audio', url: uri, durationMs }])}
  </Text>
);
