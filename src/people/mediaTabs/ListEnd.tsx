/*
 * Shows what stands at the end of a media list or in place of an empty one: a spinner, a button
 * for older messages, or a note that there is nothing.
 */
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/controls/Button';
import { LateSpinner } from '@/ui/controls/LateSpinner';
import { EmptyNote } from '@/ui/layout/EmptyNote';
import { theme } from '@/ui/theme';

import type { ChatMediaCategory } from './tabs';

/**
 * The genitive fits the sentence about recent messages: "голосовых нет". Each category needs an
 * entry, as Nothing reads its words without a fallback.
 */
const WORDS = {
  media: { icon: 'image', none: 'Медиа пока нет', genitive: 'медиа' },
  voice: { icon: 'mic', none: 'Голосовых пока нет', genitive: 'голосовых' },
  links: { icon: 'link', none: 'Ссылок пока нет', genitive: 'ссылок' },
} as const;

interface NothingProps {
  category: ChatMediaCategory;
  isLoading: boolean;
  /** Looks further back, where there may be something. */
  onMore?: () => void;
}

export function Nothing({ category, isLoading, onMore }: NothingProps) {
  const { icon, none, genitive } = WORDS[category];
  // Loading goes first, so neither note appears before the answer is known.
  if (isLoading) return <More isLoading />;
  // Without onMore there is nowhere further to look, and the note can say plainly that there is
  // nothing.
  if (!onMore) return <EmptyNote icon={icon} text={none} />;
  return (
    <EmptyNote
      icon="search"
      text={`В недавних сообщениях ${genitive} нет — можно посмотреть раньше`}
    >
      <Button kind="text" label="Искать раньше" onPress={onMore} />
    </EmptyNote>
  );
}

/** Under the rows. As high with the spinner as with the button, so that the end stays where it is. */
export function More({ isLoading, onPress }: { isLoading: boolean; onPress?: () => void }) {
  // With neither loading nor onPress the space stays, but empty.
  return (
    <View style={styles.more}>
      {isLoading ? (
        <LateSpinner />
      ) : (
        onPress && <Button kind="text" label="Показать ещё" onPress={onPress} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  more: { minHeight: 64, justifyContent: 'center', paddingVertical: theme.space.sm },
});
