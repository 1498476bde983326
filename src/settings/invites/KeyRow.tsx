/*
 * Shows one invitation key with its state. While the key is free, the row offers buttons to share
 * and to copy; once used, it is struck through and carries a check mark and a caption instead. The
 * name in that caption is read from the store, where the loading of the keys requests it
 * separately.
 */
import { StyleSheet, View } from 'react-native';

import type { InviteKey } from '@/session/invitations/requests';
import { formatInviteCode } from '@/session/invitations/rules';
import { useAppSelector } from '@/store/hooks';
import { Icon, IconButton } from '@/ui/controls';
import { formatDateSeparator } from '@/ui/format/time';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

interface KeyRowProps {
  item: InviteKey;
  divided: boolean;
  /** Its link has just been copied. */
  copied: boolean;
  /**
   * Both callbacks take the code, so the list can give the same two functions to all rows.
   */
  onCopy: (code: string) => void;
  onShare: (code: string) => void;
}

/** A free key can be given away; a used one tells who came with it, and when. */
export function KeyRow({ item, divided, copied, onCopy, onShare }: KeyRowProps) {
  const styles = useThemedStyles(createStyles);
  const { code, used } = item;
  // The name may not be in the store yet. The selector then gives `undefined`, and the row renders
  // again when the name arrives. A key without a user looks up id 0, which the loader of names
  // leaves out as well.
  const usedBy = useAppSelector(({ users }) => users.entities.get(item.usedBy ?? 0)?.name);
  // Built for free keys too but shown only for used ones. `filter(Boolean)` removes a missing
  // name, so the caption goes straight from the first word to the date.
  const use = ['Использован', usedBy, formatDateSeparator(item.usedAt)];
  return (
    <View style={styles.row}>
      <View style={[styles.content, divided && styles.divided]}>
        <View style={styles.texts}>
          <Text weight="semibold" muted={used} style={[styles.code, used && styles.struck]}>
            {formatInviteCode(code)}
          </Text>
          <Text variant="caption" muted>
            {used ? use.filter(Boolean).join(' · ') : 'Не использован'}
          </Text>
        </View>
        {used ? (
          <View style={styles.mark}>
            <Icon name="check-circle" size={20} color="textMuted" />
          </View>
        ) : (
          <>
            <IconButton
              name="share-2"
              size={20}
              color="accent"
              accessibilityLabel="Поделиться ключом"
              onPress={() => onShare(code)}
            />
            <IconButton
              name={copied ? 'check' : 'copy'}
              size={20}
              color="accent"
              accessibilityLabel="Скопировать ключ"
              onPress={() => onCopy(code)}
            />
          </>
        )}
      </View>
    </View>
  );
}

/**
 * The hairline is on `content`, which starts after the row's padding, so the dividers are inset at
 * the start.
 */
const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    row: { paddingStart: space.lg },
    content: {
      minHeight: 64,
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.sm,
      paddingVertical: space.sm,
      paddingEnd: space.sm,
    },
    divided: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: color.border },
    texts: { flex: 1, gap: 2 },
    code: { letterSpacing: 1 },
    struck: { textDecorationLine: 'line-through' },
    // As wide as a button, so that the marks stand beneath the buttons of other rows.
    mark: { width: 40, alignItems: 'center' },
  });
