import { StyleSheet, View } from 'react-native';

import { config } from '@/lib/config';
import { MediaGrid, mediaAlbumWidth } from '@/media/grid/MediaGrid';
import { useSingleMediaBox } from '@/media/grid/useSingleMediaBox';
import { theme } from '@/ui/theme';

import { BUBBLE_PADDING, BubbleFrame } from './BubbleFrame';
import { bubbleRowInsets } from './mediaBubbleLayout';
import type { BubbleProps } from './MessageBubble';
import { BubbleFoot } from './parts/BubbleFoot';
import { BubbleHead } from './parts/BubbleHead';
import { MetaPill } from './parts/Meta';

/** Photos and videos from edge to edge, with what belongs to them above and below. */
export function MediaBubble(props: BubbleProps) {
  const { content, form, openMenu } = props;
  const box = useSingleMediaBox(form.media, mediaWidth(props));
  const hasWords = form.topSection || form.bottomSection;
  const width = Math.max(
    box?.width ?? mediaAlbumWidth(form.media.length),
    // Nobody can read them under a picture as wide as a word.
    hasWords ? config.mediaLayout.minWidth : 0,
  );
  return (
    <BubbleFrame {...props} look="flush" width={width + 2 * StyleSheet.hairlineWidth}>
      {form.topSection && (
        <View style={styles.section}>
          <BubbleHead {...props} />
        </View>
      )}
      <View>
        <MediaGrid
          flush
          items={form.media}
          singleBox={box && { ...box, width }}
          onLongPress={openMenu}
        />
        {form.overlayMeta && (
          <MetaPill {...props} edited={content.isEdited} style={styles.corner} />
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

/** Photos and videos among a bubble's words. */
export function InlineMedia(props: BubbleProps) {
  const { media } = props.content;
  const box = useSingleMediaBox(media, mediaWidth(props));
  return <MediaGrid items={media} singleBox={box} onLongPress={props.openMenu} />;
}

const mediaWidth = ({ columnWidth, avatar }: BubbleProps) =>
  columnWidth && columnWidth - bubbleRowInsets(theme, avatar !== undefined);

const { space } = theme;

const styles = StyleSheet.create({
  section: {
    paddingHorizontal: BUBBLE_PADDING.horizontal,
    paddingVertical: BUBBLE_PADDING.vertical,
    gap: space.xs,
  },
  corner: { position: 'absolute', right: space.xs, bottom: space.xs },
});
