/*
 * Shows whom to mention while there is a mention query at the caret. The query comes from the
 * editor and, with the chat, gives the suggestions; a press on one puts it into the text through
 * the same editor. The search and the member load belong to the inner component, so they run only
 * while there is a query.
 */
import { StyleSheet, View } from 'react-native';

import { ScrollView } from '@/platform/lists/ScrollView';
import { Pressable } from '@/platform/Pressable';
import type { ChatRef } from '@/store/chatKey';
import { FrostedSurface, Icon, type IconName, Avatar } from '@/ui/controls';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { displayNameOf, handleOf, queryIn, type MentionSuggestion } from './suggestions';
import { useMentionSuggestions } from './useMentionSuggestions';
import { useComposed, type Editor } from '../text/editor';
import { insertMention } from '../text/tools';

/**
 * A kind without an entry, such as user, gives undefined despite the type, and the row then shows
 * an avatar.
 */
const ICONS: Record<string, IconName> = { channel: 'radio', bot: 'cpu', group: 'users' };

interface MentionListProps {
  editor: Editor;
  /**
   * Only a group adds members to the list; for another chat or none, suggestions come from the
   * handle search.
   */
  chat?: ChatRef;
  onTyping?: () => void;
}

/** Whom the user may be about to mention. */
export function MentionList(props: MentionListProps) {
  // An empty query is not the same as none: it still opens the list, so the check below is against
  // null.
  const query = useComposed(props.editor, (composed) => queryIn(composed)?.query ?? null);
  return query === null ? null : <Suggestions {...props} query={query} />;
}

function Suggestions({ editor, chat, onTyping, query }: MentionListProps & { query: string }) {
  const styles = useThemedStyles(createStyles);
  const suggestions = useMentionSuggestions(query, chat);
  if (!suggestions.length) return null;

  const choose = (suggestion: MentionSuggestion) => {
    // Typing is reported only when insertMention returns something truthy.
    if (insertMention(editor, suggestion)) onTyping?.();
  };
  // Members are keyed by user id and hits by kind and handle, so a row keeps its identity when the
  // query changes the order.
  return (
    <FrostedSurface intensity={75} style={styles.box}>
      <ScrollView
        style={styles.list}
        keyboardShouldPersistTaps="always"
        showsVerticalScrollIndicator={false}
      >
        {suggestions.map((suggestion) => (
          <Suggestion
            key={
              suggestion.type === 'member'
                ? `member:${suggestion.userId}`
                : `${suggestion.hit.kind}:${suggestion.hit.handle}`
            }
            suggestion={suggestion}
            onPress={() => choose(suggestion)}
          />
        ))}
      </ScrollView>
    </FrostedSurface>
  );
}

interface SuggestionProps {
  suggestion: MentionSuggestion;
  onPress: () => void;
}

function Suggestion({ suggestion, onPress }: SuggestionProps) {
  const styles = useThemedStyles(createStyles);
  const name = displayNameOf(suggestion);
  const handle = handleOf(suggestion);
  const icon = suggestion.type === 'handle' ? ICONS[suggestion.hit.kind] : undefined;
  return (
    <Pressable
      role="button"
      accessibilityLabel={`Упомянуть ${handle ? `@${handle}` : name}`}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      {icon ? (
        <View style={styles.disc}>
          <Icon name={icon} size={18} color="textMuted" />
        </View>
      ) : (
        <Avatar uri={suggestion.avatar} name={name} size={32} />
      )}
      <View style={styles.texts}>
        <Text variant="preview" weight="semibold" numberOfLines={1}>
          {name}
        </Text>
        {!!handle && (
          <Text variant="caption" muted numberOfLines={1}>
            @{handle}
          </Text>
        )}
      </View>
    </Pressable>
  );
}

/**
 * Rows are at least 48 high, so at most four and a half fit into 216 before the list scrolls. The
 * disc is as wide as the avatar, 32, which keeps the names in line.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    box: {
      borderRadius: radius.md,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: color.border,
    },
    list: { maxHeight: 216 },
    row: {
      minHeight: 48,
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.md,
      paddingHorizontal: space.md,
      paddingVertical: space.xs,
    },
    pressed: { backgroundColor: color.overlay },
    disc: {
      width: 32,
      height: 32,
      borderRadius: 16,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: color.accentSoft,
    },
    texts: { flex: 1, minWidth: 0 },
  });
