import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { captureError } from '@/lib/clientLog';
import { warnBg } from '@/lib/warnBg';
import { deviceContactsSupported, getContactsPermission } from '@/platform/addressBook';
import { useAppDispatch } from '@/store/hooks';
import { Icon, IconButton } from '@/ui/controls';
import { Button } from '@/ui/controls/Button';
import { Folding } from '@/ui/layout/Folding';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { shouldShowContactsBanner } from './prompt';
import { allowContactsUpload } from './sync';
import {
  clearContactsConsentDismissal,
  dismissContactsConsent,
  hasContactsUploadConsent,
  wasContactsConsentDismissed,
} from './syncState';

interface ContactsPermissionBannerProps {
  /** Makes room for the results of a search above the keyboard. */
  hidden?: boolean;
  onSynced?: () => void;
}

/** Asks whether the address book may be sent to the server. */
export function ContactsPermissionBanner({ hidden, onSynced }: ContactsPermissionBannerProps) {
  const dispatch = useAppDispatch();
  const styles = useThemedStyles(createStyles);
  const [isAsking, setAsking] = useState(false);
  const [isBusy, setBusy] = useState(false);

  useEffect(() => {
    let isMounted = true;
    isQuestionOpen().then(
      (isOpen) => isMounted && setAsking(isOpen),
      noted('ContactsPermissionBanner'),
    );
    return () => {
      isMounted = false;
    };
  }, []);

  const allow = async () => {
    setBusy(true);
    try {
      if (await dispatch(allowContactsUpload())) onSynced?.();
    } catch (error) {
      noted('ContactsPermissionBanner.allow')(error);
    }
    setAsking(false);
  };
  const close = () => {
    setAsking(false);
    dismissContactsConsent().catch((error: unknown) => warnBg('contacts.dismiss', error));
  };

  return (
    <Folding open={isAsking && !hidden}>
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

const noted = (tag: string) => (error: unknown) => {
  warnBg(tag, error);
  captureError(error, 'contacts');
};

const isQuestionOpen = async () => {
  const permission = await getContactsPermission();
  const hasConsent = await hasContactsUploadConsent();
  // Whoever allowed it in the system's settings has thought better of it.
  if (permission === 'granted' && !hasConsent) await clearContactsConsentDismissal();
  const dismissed = await wasContactsConsentDismissed();
  return shouldShowContactsBanner(hasConsent, {
    supported: deviceContactsSupported,
    permission,
    dismissed,
  });
};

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
