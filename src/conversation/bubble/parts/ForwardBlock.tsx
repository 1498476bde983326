/*
 * Draws a forwarded message inside a quote: its header first, then whichever of media, audio,
 * video note and text it has. These are checked one by one, not as alternatives, so several can
 * stand together in that fixed order.
 */
import { MediaGrid } from '@/media/grid/MediaGrid';
import type { ForwardQuote } from '@/messages/forwards';
import { Text } from '@/ui/text';
import { MessageAudio } from '@/voice/bubbles/MessageAudio';
import { MessageVideoNote } from '@/voice/bubbles/MessageVideoNote';

import { inkOf } from '../ink';
import { ForwardHeader } from './ForwardHeader';
import { Quote } from './Quote';

interface ForwardBlockProps {
  forward: ForwardQuote;
  mine: boolean;
  /**
   * Only the video note gets this key.
   */
  rowKey: string;
  /**
   * Passed to the media grid and the video note, but not to the audio or the text.
   */
  onLongPress?: () => void;
}

/** A forwarded message within the one that carries it. */
export const ForwardBlock = ({ forward, mine, rowKey, onLongPress }: ForwardBlockProps) => {
  // Media and text are tested for emptiness, audio and the video note for presence, so a forward
  // without any of them shows its header alone.
  const { media, audio, videoNote, text } = forward;
  return (
    <Quote mine={mine}>
      <ForwardHeader f={forward} mine={mine} />
      {media.length > 0 && <MediaGrid items={media} onLongPress={onLongPress} />}
      {audio && <MessageAudio {...audio} uri={audio.url} mine={mine} />}
      {videoNote && (
        <MessageVideoNote
          uri={videoNote.url}
          posterUrl={videoNote.posterUrl}
          rowKey={rowKey}
          onLongPress={onLongPress}
        />
      )}
      {text !== '' && (
        <Text variant="caption" color={inkOf(mine).muted}>
          {text}
        </Text>
      )}
    </Quote>
  );
};
