/*
 * Draws a row of stories as grid cells with their reactions and comments counted along the bottom.
 * The reactions come separately from the posts and are matched by the id of the post. Pressing a
 * cell opens that story of its author.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';

import type { ReactionSummary } from '@/messages/types';
import { useOpenStory } from '@/navigation/openFunctions';
import { totalReactions } from '@/stories/counters';
import type { StoryPost } from '@/stories/types';
import { normalizeImageUri } from '@/ui/format/imageUri';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { GridCell, GridRow, PlayBadge } from './GridCell';
import { cellSize } from './rows';

/** By the id of the post. */
export type StoryReactions = ReadonlyMap<number, ReactionSummary>;

/**
 * Only the first attachment counts. A video gives its still image, not its own address; a post
 * with no attachment, or one of another type, gives null, and the cell shows an icon.
 */
const thumbOf = ({ attachments: [first] }: StoryPost) => {
  if (first?.type === 'image') return normalizeImageUri(first.url);
  return first?.type === 'video' ? normalizeImageUri(first.imageUrl) : null;
};

interface StoriesRowProps {
  cells: readonly StoryPost[];
  reactions: StoryReactions;
  width: number;
}

/**
 * The props are compared by identity, so a new map of reactions draws each row again. The play
 * badge goes to the top right because the counters take up the bottom edge.
 */
export const StoriesRow = memo(function StoriesRow({ cells, reactions, width }: StoriesRowProps) {
  const openStory = useOpenStory();
  return (
    <GridRow width={width}>
      {cells.map((post) => (
        <GridCell
          key={post.id}
          thumb={thumbOf(post)}
          size={cellSize(width)}
          label="Открыть историю"
          onPress={() => openStory(post.authorId, post.id)}
        >
          {post.attachments[0]?.type === 'video' && <PlayBadge corner="topRight" />}
          <Counters
            reactions={totalReactions(reactions.get(post.id)?.reactions)}
            comments={post.commentCount}
          />
        </GridCell>
      ))}
    </GridRow>
  );
});

function Counters({ reactions, comments }: { reactions: number; comments: number }) {
  // Stands before the early return because hooks must run in the same order on each render.
  const styles = useThemedStyles(createStyles);
  // Without this an empty dark strip would lie on the picture. With 3 reactions and no comments,
  // only the heart is shown.
  if (!reactions && !comments) return null;
  return (
    <View style={styles.strip}>
      {reactions > 0 && <Counter text={`❤ ${reactions}`} />}
      {comments > 0 && <Counter text={`💬 ${comments}`} />}
    </View>
  );
}

/**
 * The text ignores the system's font scaling, so the counters don't outgrow a small cell.
 */
const Counter = ({ text }: { text: string }) => (
  <Text size={12} weight="medium" color="onMedia" numberOfLines={1} allowFontScaling={false}>
    {text}
  </Text>
);

const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    strip: {
      position: 'absolute',
      left: 0,
      right: 0,
      bottom: 0,
      flexDirection: 'row',
      gap: space.sm,
      paddingHorizontal: space.sm,
      paddingVertical: space.xs,
      backgroundColor: color.scrimControl,
    },
  });
