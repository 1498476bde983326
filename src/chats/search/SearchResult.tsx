/*
 * Draws what the search list is made of: a row for a result and a title for a section. A result's
 * kind and handle decide its second line, and a tap hands its id and type to `onSelect`. Both
 * components are memoized, so a parent that renders again with equal props doesn't draw them
 * again.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';

import { botSearchSubtitle } from '@/bots/labels';
import { RESULT_PICTURE, ResultRow } from '@/people/search/ResultRow';
import type { ChatType } from '@/store/chatKey';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { ChatAvatar } from '../ChatAvatar';
import type { ChatSearchItem } from './searchRows';

/**
 * The order of the checks matters: a channel shows its label even with a handle, while a person's
 * handle wins over the label. An empty handle counts as none, and a `chat` without one gets null.
 */
const subtitleOf = ({ kind, handle }: ChatSearchItem) => {
  if (kind === 'channel') return 'Канал';
  if (kind === 'bot') return botSearchSubtitle(handle);
  if (handle) return `@${handle}`;
  return kind === 'person' ? 'Пользователь' : null;
};

interface SearchResultProps extends ChatSearchItem {
  /**
   * Has to stay the same function between renders, as `memo` compares it too.
   */
  onSelect: (id: number, chatType: ChatType) => void;
}

/** Takes the item's fields one by one: with every answer the items are made anew, and most are equal. */
export const SearchResult = memo(function SearchResult({ onSelect, ...item }: SearchResultProps) {
  const { id, type, title, avatar, saved } = item;
  return (
    <ResultRow
      picture={
        <ChatAvatar
          chatType={type}
          title={title}
          avatar={avatar}
          saved={saved}
          size={RESULT_PICTURE}
        />
      }
      title={title}
      subtitle={subtitleOf(item)}
      onPress={() => onSelect(id, type)}
    />
  );
});

export const SectionHeader = memo(function SectionHeader({ title }: { title: string }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.header}>
      <Text role="heading" size={13} weight="semibold" muted>
        {title}
      </Text>
    </View>
  );
});

const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    header: {
      paddingHorizontal: space.lg,
      paddingVertical: space.sm,
      backgroundColor: color.surface,
    },
  });
