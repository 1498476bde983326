/*
 * Shows a card about invitations that folds in and out above other content. The hook's visible
 * flag and the hidden prop together decide whether it is open, and the rest of what the hook
 * returns goes to the card. Both ways out call finish, the main button with 'done' and the cross
 * with 'dismissed'; the main button then opens the invites screen as well.
 */
import { StyleSheet, View } from 'react-native';

import { useOpenFromTab } from '@/navigation/openFunctions';
import { IconButton } from '@/ui/controls';
import { Button } from '@/ui/controls/Button';
import { Folding } from '@/ui/layout/Folding';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { useInviteOnboarding } from './useInviteOnboarding';

interface InviteOnboardingCardProps {
  /** Makes room for a while, for example for the results of a search above the keyboard. */
  hidden?: boolean;
}

/** Greets a user who has just registered and leads to their invitations. */
export function InviteOnboardingCard({ hidden = false }: InviteOnboardingCardProps) {
  // Hiding through the prop doesn't call finish, so the card comes back when hidden turns false
  // while visible still holds.
  const { visible, ...onboarding } = useInviteOnboarding();
  return (
    <Folding open={visible && !hidden}>
      <Card {...onboarding} />
    </Folding>
  );
}

/**
 * The props are derived from the hook's return type, so a change there is checked here by the
 * compiler.
 */
function Card({ inviterName, finish }: Omit<ReturnType<typeof useInviteOnboarding>, 'visible'>) {
  const open = useOpenFromTab();
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.card}>
      {inviterName && (
        <Text variant="caption" muted style={styles.besideClose}>
          Вас пригласил(а) {inviterName}
        </Text>
      )}
      <Text variant="title" weight="bold" style={styles.besideClose}>
        У вас 5 приглашений
      </Text>
      <Text variant="preview" muted style={styles.text}>
        Зелори — по приглашениям. Ключи не пополняются — подарите их тем, кого хотите видеть рядом.
      </Text>
      <Button
        label="Мои приглашения"
        icon="gift"
        onPress={() => {
          finish('done');
          open({ kind: 'settings', screen: 'invites' });
        }}
      />
      <IconButton
        name="x"
        size={20}
        color="textMuted"
        accessibilityLabel="Скрыть"
        onPress={() => finish('dismissed')}
        style={styles.close}
      />
    </View>
  );
}

/**
 * The cross is positioned absolutely and takes no room in the layout; without the end padding of
 * besideClose, long lines beside it would run underneath.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    card: {
      gap: space.xs,
      marginHorizontal: space.lg,
      marginTop: space.md,
      marginBottom: space.xs,
      padding: space.lg,
      borderRadius: radius.md,
      backgroundColor: color.accentSoft,
    },
    besideClose: { paddingEnd: 32 },
    text: { marginBottom: space.md },
    close: { position: 'absolute', top: space.xs, end: space.xs },
  });
