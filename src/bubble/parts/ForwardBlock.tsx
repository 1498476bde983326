/*
 * Draws one forwarded message inside a quote: its header, then media, voice, video note and text,
 * as far as it has them. Media and clips open the menu on a long press, while the text uses the
 * bubble's own `onLongPress`.
 */
import { MediaGrid } from '@/media/grid/MediaGrid';
import type { ForwardQuote } from '@/messages/forwards';
import { DecodedText } from '@/messages/text/MessageText';
import { useTypeScale } from '@/ui/text';
import { useTheme } from '@/ui/theme';
import { MessageAudio } from '@/voice/bubbles/MessageAudio';
import { MessageVideoNote } from '@/voice/bubbles/MessageVideoNote';

import { inkOf } from '../ink';
import type { BubbleProps } from '../MessageBubble';
import { ForwardHeader } from './ForwardHeader';
import { Quote } from './Quote';

interface ForwardBlockProps extends Pick<BubbleProps, 'mine' | 'onLongPress' | 'openMenu'> {
  /** For its photos and videos. */
  maxWidth?: number;
  forward: ForwardQuote;
  /**
   * The key of the carrying message's row. Several forwards in one message share it.
   */
  rowKey: string;
}

/** A forwarded message within the one that carries it. */
export function ForwardBlock(props: ForwardBlockProps) {
  const { forward, rowKey, mine, maxWidth, onLongPress, openMenu } = props;
  const { media, audio, videoNote, text, channel } = forward;
  // A channel's title goes before the sender's name, and the name is used only when the title is
  // null or undefined. `from` stays the user's id even for a channel.
  const author = { from: forward.userId, authorName: channel?.title ?? forward.name };
  const { color } = useTheme();
  const { caption } = useTypeScale();
  const ink = inkOf(mine);
  // The audio's fields are spread first, so that `uri` and the author set after them win over
  // fields of the same name.
  return (
    <Quote mine={mine}>
      <ForwardHeader f={forward} mine={mine} />
      {media.length > 0 && <MediaGrid items={media} maxWidth={maxWidth} onLongPress={openMenu} />}
      {audio && (
        <MessageAudio {...audio} uri={audio.url} {...author} mine={mine} onLongPress={openMenu} />
      )}
      {videoNote && (
        <MessageVideoNote
          uri={videoNote.url}
          posterUrl={videoNote.posterUrl}
          rowKey={rowKey}
          {...author}
          onLongPress={openMenu}
        />
      )}
      {text !== '' && (
        <DecodedText
          text={text}
          style={{ fontSize: caption, color: color[ink.muted] }}
          linkColor={color[ink.link]}
          onLongPress={onLongPress}
        />
      )}
    </Quote>
  );
}
