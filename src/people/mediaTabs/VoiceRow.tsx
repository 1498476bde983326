/*
 * Shows a voice message from a chat as a list row, with the player on the left and the time of the
 * message on the right.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';

import type { AudioAttachment, Message } from '@/messages/types';
import type { ChatKey } from '@/store/chatKey';
import { formatMessageTime } from '@/ui/format/time';
import { Text } from '@/ui/text';
import { MessageAudio } from '@/voice/bubbles/MessageAudio';

import { ListItem, type ListItemProps } from './ListItem';

/**
 * The audio is passed beside its message, so the caller picks the attachment and this row doesn't
 * search for it.
 */
interface VoiceRowProps extends Omit<ListItemProps, 'children'> {
  message: Message;
  audio: AudioAttachment;
  chatKey: ChatKey;
}

/**
 * The player gets mine as false in each row, so own messages look like those of others here. What
 * remains in place goes on to ListItem.
 */
export const VoiceRow = memo(function VoiceRow(props: VoiceRowProps) {
  const { message, audio, chatKey, ...place } = props;
  return (
    <ListItem {...place}>
      <View style={styles.row}>
        <MessageAudio
          uri={audio.url}
          durationMs={audio.durationMs}
          waveform={audio.waveform}
          mine={false}
          chatKey={chatKey}
          messageId={message.id}
          from={message.from}
        />
        <Text variant="caption" muted>
          {formatMessageTime(message.date)}
        </Text>
      </View>
    </ListItem>
  );
});

// The time stands where it does in a bubble.
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-end', justifyContent: 'space-between' },
});
