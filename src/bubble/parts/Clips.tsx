/*
 * Connects the voice message, video note and call of a message to the components that play or show
 * them. Each one draws nothing when the content lacks its attachment, so a caller can render it
 * without a check. A long press on them opens the menu through `openMenu`.
 */
import { MessageCall } from '@/calls/history/MessageCall';
import { selectMyUserId } from '@/session/selectors';
import { parseChatKey } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';
import { MessageAudio } from '@/voice/bubbles/MessageAudio';
import { MessageVideoNote } from '@/voice/bubbles/MessageVideoNote';
import type { NoteGrowth } from '@/voice/videoNotes/useNoteGrowth';

import type { BubbleProps } from '../MessageBubble';
import { rowKeyOf } from '../onScreen/registry';

/**
 * The small set of props lets a clip be drawn without all that a bubble needs.
 */
type ClipProps = Pick<BubbleProps, 'message' | 'mine' | 'chatKey' | 'content' | 'openMenu'>;

export function VoiceMessage(props: ClipProps) {
  const { message, mine, chatKey } = props;
  const { audio } = props.content;
  return (
    audio && (
      <MessageAudio
        uri={audio.url}
        durationMs={audio.durationMs}
        waveform={audio.waveform}
        mine={mine}
        chatKey={chatKey}
        messageId={message.id}
        from={message.from}
        clientId={message.clientId}
        onLongPress={props.openMenu}
      />
    )
  );
}

/**
 * `isLastRow` is left out because it already comes from the bubble's props.
 */
type Growing = Omit<NoteGrowth, 'isLastRow'>;

interface VideoNoteProps extends ClipProps, Pick<BubbleProps, 'isLastRow'> {
  /** Only one that stands alone is told how to grow while it plays. */
  growing?: Growing;
}

/**
 * The row key comes from `rowKeyOf`, the same function that names rows for the on-screen registry,
 * so it stays the same when a sent message gets its server id. `growing` is spread last, and
 * without it nothing is added.
 */
export function VideoNote({ growing, ...props }: VideoNoteProps) {
  const { message } = props;
  const { videoNote } = props.content;
  return (
    videoNote && (
      <MessageVideoNote
        uri={videoNote.url}
        posterUrl={videoNote.posterUrl}
        rowKey={rowKeyOf(message)}
        chatKey={props.chatKey}
        messageId={message.id}
        from={message.from}
        clientId={message.clientId}
        isLastRow={props.isLastRow}
        onLongPress={props.openMenu}
        {...growing}
      />
    )
  );
}

export function CallLine({ content: { call }, message, mine, chatKey, openMenu }: BubbleProps) {
  const myId = useAppSelector(selectMyUserId);
  // Without a `chatKey` there is no chat to parse, and the peer id below becomes 0.
  const chat = chatKey && parseChatKey(chatKey);
  // A chat type other than 'group' is passed on as 'user', also when there is no chat. Missing
  // author and own ids become 0 in the same way.
  return (
    call && (
      <MessageCall
        attachment={call}
        peerUserId={chat?.chatId ?? 0}
        chatType={chat?.chatType === 'group' ? 'group' : 'user'}
        authorId={message.from ?? 0}
        myId={myId ?? 0}
        mine={mine}
        onLongPress={openMenu}
      />
    )
  );
}
