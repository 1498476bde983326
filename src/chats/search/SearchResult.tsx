import { memo } from 'react';
import { StyleSheet, View } from 'react-native';

import { botSearchSubtitle } from '@/bots/labels';
import { Pressable } from '@/platform/Pressable';
import type { ChatType } from '@/store/chatKey';
import { Text, useTypeScale } from '@/ui/text';
import { useThemedStyles, type ThemeTokens, type TypeScale } from '@/ui/theme';

import { ChatAvatar } from '../ChatAvatar';
import type { ChatSearchItem } from './searchRows';

const PICTURE = 44;
const PADDING = 10;
const GAP = 3;

/** That of two lines, also where there is only one. */
const heightOf = ({ title, preview }: TypeScale) =>
  2 * PADDING + Math.max(PICTURE, Math.round((title + preview) * 1.25) + GAP);

const subtitleOf = ({ kind, handle }: ChatSearchItem) => {
  if (kind === 'channel') return 'Канал';
  if (kind === 'bot') return botSearchSubtitle(handle);
  if (handle) return `@${handle}`;
  return kind === 'person' ? 'Пользователь' : null;
};

interface SearchResultProps extends ChatSearchItem {
  onSelect: (id: number, chatType: ChatType) => void;
}

/** Takes the item's fields one by one: with every answer the items are made anew, and most are equal. */
export const SearchResult = memo(function SearchResult({ onSelect, ...item }: SearchResultProps) {
  const styles = useThemedStyles(createStyles);
  const line = useTypeScale();
  const { id, type, title, avatar, saved } = item;
  const subtitle = subtitleOf(item);
  return (
    <Pressable
      role="button"
      onPress={() => onSelect(id, type)}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <ChatAvatar chatType={type} title={title} avatar={avatar} saved={saved} size={PICTURE} />
      <View style={[styles.texts, { minHeight: heightOf(line) }]}>
        <Text variant="title" weight="bold" numberOfLines={1}>
          {title}
        </Text>
        {subtitle && (
          <Text variant="preview" muted numberOfLines={1}>
            {subtitle}
          </Text>
        )}
      </View>
    </Pressable>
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
    // The texts begin where those of the chat list do, whose pictures are a little smaller.
    row: { flexDirection: 'row', alignItems: 'center', gap: space.sm, paddingStart: space.lg },
    pressed: { backgroundColor: color.overlay },
    texts: {
      flex: 1,
      justifyContent: 'center',
      gap: GAP,
      paddingVertical: PADDING,
      paddingEnd: space.lg,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: color.border,
    },
    header: {
      paddingHorizontal: space.lg,
      paddingVertical: space.sm,
      backgroundColor: color.surface,
    },
  });
