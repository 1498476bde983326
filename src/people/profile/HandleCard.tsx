/*
 * Shows a user's handle and the link to their profile as two separate lines to press. The card
 * copies nothing itself: each press calls a function from its owner, which also decides whether
 * there is a handle to show.
 */
import { StyleSheet, View } from 'react-native';

import { userLink } from '@/people/sharing/links';
import { Pressable } from '@/platform/Pressable';
import { Card } from '@/ui/cards';
import { Icon } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

interface HandleCardProps {
  /**
   * Comes without its "@": the card puts one before it on the screen, and `userLink` gets the bare
   * handle.
   */
  handle: string;
  copyHandle: () => void;
  copyLink: () => void;
}

/**
 * The grid icon is only decoration. It is hidden from screen readers and takes no presses.
 */
export function HandleCard({ handle, copyHandle, copyLink }: HandleCardProps) {
  return (
    <Card>
      <View style={styles.row}>
        <View style={styles.texts}>
          <Text variant="caption" muted>
            имя пользователя
          </Text>
          <Pressable
            role="button"
            accessibilityLabel="Скопировать имя пользователя"
            onPress={copyHandle}
            style={({ pressed }) => [styles.line, pressed && styles.pressed]}
          >
            <Text color="accent" numberOfLines={1}>
              @{handle}
            </Text>
          </Pressable>
          <Pressable
            role="button"
            accessibilityLabel="Скопировать ссылку на профиль"
            onPress={copyLink}
            style={({ pressed }) => [styles.line, pressed && styles.pressed]}
          >
            <Text variant="caption" muted numberOfLines={1}>
              {userLink(handle)}
            </Text>
          </Pressable>
        </View>
        <View aria-hidden style={styles.code}>
          <Icon name="grid" size={22} color="textMuted" />
        </View>
      </View>
    </Card>
  );
}

const { space } = theme;

/**
 * `flex: 1` gives the texts the room that the icon leaves. Each line is only as wide as its text,
 * so the empty space beside it doesn't copy; `maxWidth` lets a long one be cut off instead of
 * running out of the card.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.md, padding: space.lg },
  texts: { flex: 1 },
  line: { alignSelf: 'flex-start', maxWidth: '100%', paddingVertical: space.xs },
  pressed: { opacity: 0.5 },
  code: { opacity: 0.4 },
});
