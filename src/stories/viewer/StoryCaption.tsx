/*
 * Shows a story's text folded to two lines and opens or folds it at a press, asking for a pause
 * while it is open. The state is local, so the owner must key the caption by story for the next
 * one to start folded.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { usePauseWhile } from './pauses';

/** A longer one says that there is more of it. In UTF-16 units. */
const STORY_CAPTION_FOLD_LENGTH = 90;

interface StoryCaptionProps {
  text: string;
  /** On a plate of its own, since the card has no shade. */
  isOnCard: boolean;
}

export function StoryCaption({ text, isOnCard }: StoryCaptionProps) {
  const [isExpanded, setExpanded] = useState(false);
  usePauseWhile(isExpanded);
  // The length stands in for a count of the lines: a text of 90 units gets no hint, one of 91
  // does, and an open one never does.
  const hasMore = !isExpanded && text.length > STORY_CAPTION_FOLD_LENGTH;
  return (
    <Pressable
      role="button"
      accessibilityLabel={isExpanded ? 'Свернуть подпись' : 'Показать больше'}
      onPress={() => setExpanded(!isExpanded)}
      style={[styles.caption, isOnCard && styles.plate]}
    >
      <Text color="onMedia" numberOfLines={isExpanded ? undefined : 2}>
        {text}
      </Text>
      {hasMore && (
        <Text variant="caption" weight="medium" color="onMediaMuted">
          Показать больше
        </Text>
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  caption: { gap: theme.space.xs },
  plate: {
    paddingHorizontal: theme.space.lg,
    paddingVertical: theme.space.sm,
    borderRadius: theme.radius.pill,
    backgroundColor: theme.color.scrimControl,
  },
});
