/*
 * Shows the account's phone number, username and profile link in one card. The number is only
 * displayed, the username row opens its editor, and the link can be copied or shared on the spot.
 * Number and handle come from the auth state in the store, so a change made in the editor appears
 * here once the store has it. The link comes from `useProfileLink`, and without one its row is
 * left out.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { useOpenEditor } from '@/navigation/openFunctions';
import { shareLink } from '@/people/sharing/links';
import { Pressable } from '@/platform/Pressable';
import { formatAsYouType } from '@/session/phoneNumber';
import { selectAuth } from '@/session/selectors';
import { useAppSelector } from '@/store/hooks';
import { Card } from '@/ui/cards';
import { Icon, IconButton } from '@/ui/controls';
import { useKeyboardSafeSheet } from '@/ui/sheet';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';
import { useCopyToast } from '@/ui/useCopyToast';

import { useProfileLink } from './useProfileLink';

/** What belongs to the account and is changed elsewhere, if at all. `name` goes with a shared link. */
export function AccountRows({ name }: { name: string }) {
  const styles = useThemedStyles(createStyles);
  const openEditor = useOpenEditor();
  const { phone, handle } = useAppSelector(selectAuth);
  const link = useProfileLink();
  return (
    <Card>
      <Row label="Номер">
        <Text muted>{phone ? formatAsYouType(phone) : '—'}</Text>
      </Row>
      <Pressable
        role="button"
        accessibilityLabel="Изменить имя пользователя"
        onPress={() => openEditor({ screen: 'editUsername' })}
        style={({ pressed }) => pressed && styles.pressed}
      >
        <Row label="Имя пользователя" divided>
          <Text muted numberOfLines={1} style={styles.value}>
            {handle ? `@${handle}` : 'Задать'}
          </Text>
          <Icon name="chevron-right" size={18} color="textMuted" />
        </Row>
      </Pressable>
      {link && <LinkRow link={link} name={name} />}
    </Card>
  );
}

interface RowProps {
  label: string;
  divided?: boolean;
  children: ReactNode;
}

/**
 * Puts the label at the start and lets it take the free width, so the children end up at the far
 * edge. It handles no presses; a caller that needs them wraps it, as the username row does.
 */
function Row({ label, divided, children }: RowProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={[styles.row, divided && styles.divided]}>
      <Text style={styles.label}>{label}</Text>
      {children}
    </View>
  );
}

/**
 * Doesn't build on `Row`, because label and link stand one above the other and form a single press
 * target for copying, while sharing has its own button beside them.
 */
function LinkRow({ link, name }: { link: string; name: string }) {
  const styles = useThemedStyles(createStyles);
  const copy = useCopyToast();
  const showSheet = useKeyboardSafeSheet();
  const share = async () => {
    // A name of spaces alone is trimmed to an empty string and replaced by 'Профиль', so the
    // shared link always has a title.
    const result = await shareLink(link, name.trim() || 'Профиль');
    // Only `error` is reported to the user; any other result ends quietly.
    if (result === 'error') showSheet('Не удалось поделиться');
  };
  return (
    <View style={[styles.row, styles.divided]}>
      <Pressable
        role="button"
        accessibilityLabel="Скопировать ссылку на профиль"
        onPress={() => copy(link, 'Ссылка скопирована')}
        style={({ pressed }) => [styles.link, pressed && styles.pressed]}
      >
        <Text>Ссылка</Text>
        <Text variant="preview" color="link" numberOfLines={1}>
          {link}
        </Text>
      </Pressable>
      <IconButton
        name="share-2"
        color="accent"
        accessibilityLabel="Поделиться ссылкой на профиль"
        onPress={share}
      />
    </View>
  );
}

/**
 * `marginStart` rather than padding moves the whole row in, and its top hairline with it.
 * `flexShrink` on the value lets a long username give way, so that the chevron keeps its place.
 */
const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    row: {
      minHeight: 52,
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.sm,
      marginStart: space.lg,
      paddingVertical: space.sm,
      paddingEnd: space.lg,
    },
    divided: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: color.border },
    pressed: { opacity: 0.6 },
    label: { flex: 1 },
    value: { flexShrink: 1 },
    link: { flex: 1, gap: 2 },
  });
