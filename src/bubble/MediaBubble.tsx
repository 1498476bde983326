import { StyleSheet, View } from 'react-native';

import { config } from '@/lib/config';
import { mediaAlbumWidth } from '@/media/grid/arrangeMedia';
import { MediaGrid } from '@/media/grid/MediaGrid';
import { theme } from '@/ui/theme';

import { bubbleForm } from './bubbleForm';
import { BUBBLE_PADDING, BubbleFrame, wordsWidth } from './BubbleFrame';
import { bubbleRowInsets } from './mediaBubbleLayout';
import type { BubbleProps } from './MessageBubble';
import { BubbleFoot } from './parts/BubbleFoot';
import { BubbleHead } from './parts/BubbleHead';
import { MetaPill } from './parts/Meta';
import { useMessageMedia } from './parts/useMessageMedia';

/** Photos and videos from edge to edge, with what belongs to them above and below. */
export function MediaBubble(bubble: BubbleProps) {
  const { content, around } = bubble;
  const { media } = bubble.form;
  const { columnWidth, avatar } = bubble;
  const room = columnWidth && columnWidth - bubbleRowInsets(theme, avatar !== undefined);
  const grid = useMessageMedia(bubble, media, room);
  const { singleBox, groupBox } = grid;
  const form = groupBox ? bubbleForm(content, around, groupBox) : bubble.form;
  const props = { ...bubble, form };

  const lastHeight = (groupBox ? groupBox.cells.at(-1) : singleBox)?.height ?? Infinity;
  const isBesidePlay = media.at(-1)?.type === 'video' && lastHeight < ROOM_FOR_PLAY_AND_TIME;

  const hasWords = form.topSection || form.bottomSection;
  const width = Math.max(
    singleBox?.width ?? (groupBox ? Math.round(groupBox.width) : mediaAlbumWidth(media.length)),
    // Nobody can read them under a picture as wide as a word.
    hasWords ? config.mediaLayout.minWidth : 0,
  );
  return (
    <BubbleFrame {...props} look="flush" width={width} style={styles.bubble}>
      {form.topSection && (
        <View style={styles.section}>
          <BubbleHead {...props} />
        </View>
      )}
      <View>
        <MediaGrid {...grid} flush singleBox={singleBox && { ...singleBox, width }} />
        {form.overlayMeta && (
          <MetaPill
            {...props}
            edited={content.isEdited}
            isTight={isBesidePlay}
            style={styles.corner}
          />
        )}
      </View>
      {form.bottomSection && (
        <View style={styles.section}>
          <BubbleFoot {...props} />
        </View>
      )}
    </BubbleFrame>
  );
}

/** In lower videos a large time would lie over the play button. */
const ROOM_FOR_PLAY_AND_TIME = 116;

/** Photos and videos among a bubble's words. */
export function InlineMedia(props: BubbleProps) {
  const { columnWidth, avatar, content } = props;
  const room = columnWidth && wordsWidth(columnWidth, avatar !== undefined);
  return <MediaGrid {...useMessageMedia(props, content.media, room)} />;
}

const { space } = theme;

const styles = StyleSheet.create({
  // Its border comes on top of the width: how thick that is, a browser on a dense screen decides.
  bubble: { boxSizing: 'content-box' },
  section: {
    paddingHorizontal: BUBBLE_PADDING.horizontal,
    paddingVertical: BUBBLE_PADDING.vertical,
    gap: space.xs,
  },
  corner: { position: 'absolute', right: space.xs, bottom: space.xs },
});
