/*
 * Draws the counters that go with a story: comments for everybody, and reactions in one form for
 * the author and another for the rest. Each takes its number from storyCounters by way of countOf
 * and hands it to Chip, which is a HoldButton, so the story also waits while a counter is pressed.
 * The reaction chips disappear at zero, whereas the comments chip stays, being a way to the
 * comments even when there are none.
 */
import { StyleSheet } from 'react-native';

import { reactionOf } from '@/messages/reactions/available';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { HEART_REACTION, isHeartFilled, storyCounters } from '../counters';
import { HoldButton } from './HoldButton';
import type { StoryViewerProps } from './StoryViewer';

interface ChipProps {
  label: string;
  text: string;
  isHighlighted?: boolean;
  onPress: () => void;
}

const Chip = ({ label, text, isHighlighted = false, onPress }: ChipProps) => (
  <HoldButton
    accessibilityLabel={label}
    onPress={onPress}
    style={({ pressed }) => [
      styles.chip,
      isHighlighted && styles.highlighted,
      pressed && styles.pressed,
    ]}
  >
    <Text variant="caption" weight="medium" color="onMedia" numberOfLines={1}>
      {text}
    </Text>
  </HoldButton>
);

type Counted = Pick<StoryViewerProps, 'reactions' | 'myReaction' | 'commentCount'>;

/**
 * A kind that storyCounters leaves out counts as 0, so callers need no case of their own for it.
 */
const countOf = (kind: 'reactions' | 'comments', story: Counted) =>
  storyCounters(story.reactions, story.myReaction, story.commentCount).find(
    (counter) => counter.kind === kind,
  )?.count ?? 0;

export function CommentsChip({
  onOpenComments,
  ...story
}: Counted & Pick<StoryViewerProps, 'onOpenComments'>) {
  // With 0 the label and the text drop the number; with 3 the text is "💬 3".
  const count = countOf('comments', story);
  return (
    <Chip
      label={count ? `Комментарии: ${count}` : 'Комментарии'}
      text={count ? `💬 ${count}` : '💬'}
      onPress={onOpenComments}
    />
  );
}

/** For the story's author. */
export function ReactorsChip({
  onOpenReactions,
  ...story
}: Counted & Pick<StoryViewerProps, 'onOpenReactions'>) {
  const total = countOf('reactions', story);
  // Without onOpenReactions a press would have nothing to do, so the chip is left out even when
  // there are reactions.
  if (!total || !onOpenReactions) return null;
  return (
    <Chip
      label={`Реакции: ${total}. Кто отреагировал`}
      text={`❤ ${total}`}
      onPress={onOpenReactions}
    />
  );
}

/** For everybody else: it takes back whatever reaction they gave. */
export function ReactionsChip({ onReact, ...story }: Counted & Pick<StoryViewerProps, 'onReact'>) {
  const total = countOf('reactions', story);
  if (!total) return null;
  // Decides both the look and the press: when true, the press sends null, otherwise
  // HEART_REACTION.
  const isMine = isHeartFilled(story.myReaction);
  return (
    <Chip
      label={isMine ? `Убрать реакцию, всего ${total}` : `Реакции: ${total}`}
      text={`${reactionOf(story.myReaction)?.emoji ?? '❤'} ${total}`}
      isHighlighted={isMine}
      onPress={() => onReact(isMine ? null : HEART_REACTION)}
    />
  );
}

const styles = StyleSheet.create({
  chip: {
    height: 40,
    minWidth: 40,
    paddingHorizontal: theme.space.sm,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.color.onAccentSoft,
  },
  highlighted: { backgroundColor: theme.color.accent },
  pressed: { opacity: 0.6 },
});
