/*
 * Draws a card that unfolds while the question about the address book is open. It holds no state:
 * useContactsQuestion supplies the flags and both answers, and ContactsScreen spreads them into
 * the props. The card sits in the header of the contact list, so it scrolls along with the rows.
 */
import { StyleSheet, View } from 'react-native';

import { Icon, IconButton } from '@/ui/controls';
import { Button } from '@/ui/controls/Button';
import { Folding } from '@/ui/layout/Folding';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import type { useContactsQuestion } from './useContactsQuestion';

/**
 * Taken from what the hook returns, so a change there shows up here as a type error instead of
 * drifting apart.
 */
type ContactsPermissionBannerProps = ReturnType<typeof useContactsQuestion>;

/** Asks whether the address book may be sent to the server. */
export function ContactsPermissionBanner(props: ContactsPermissionBannerProps) {
  // While isBusy is set, the cross is disabled and the button shows that it is working, so the
  // question can't be dismissed halfway through an answer.
  const { isAsking, isBusy, allow, close } = props;
  const styles = useThemedStyles(createStyles);
  return (
    <Folding open={isAsking}>
      <View style={styles.card}>
        <View style={styles.heading}>
          <Icon name="users" size={22} color="accent" />
          <Text variant="title" weight="bold" style={styles.title}>
            Найдите знакомых
          </Text>
          <IconButton
            name="x"
            size={20}
            color="textMuted"
            accessibilityLabel="Не сейчас"
            disabled={isBusy}
            onPress={close}
            style={styles.close}
          />
        </View>
        <Text variant="preview" muted>
          Мы отправим на сервер Зелори имена, телефоны и адреса почты из вашей адресной книги —
          чтобы показать, кто из них уже в мессенджере, и рекомендовать вам знакомых.
        </Text>
        <Button label="Продолжить" busy={isBusy} onPress={allow} />
      </View>
    </Folding>
  );
}

/**
 * Stands outside the component so that useThemedStyles gets the same function at every render.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    card: {
      gap: space.md,
      marginHorizontal: space.lg,
      marginTop: space.xs,
      marginBottom: space.md,
      padding: space.lg,
      borderRadius: radius.md,
      backgroundColor: color.accentSoft,
    },
    heading: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
    title: { flex: 1 },
    // The cross itself ends where the text does.
    close: { margin: -10 },
  });
