/*
 * Shows the user's invitation keys with ways to copy or share their links, and lets an admin
 * generate more. `useInviteKeys` loads the keys and does the minting; `InvitesView` chooses
 * between the list, the failure note and the loading note, and passes the minting part on to
 * `Keys`. Copying and sharing live here, as they need only a key's code. The mark of a copied key
 * is local state that clears itself.
 */
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { captureInviteFunnel } from '@/lib/clientLog';
import { copyText } from '@/lib/copyText';
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { inviteKeyLink, shareLink } from '@/people/sharing/links';
import type { InviteKey } from '@/session/invitations/requests';
import { formatInviteCode } from '@/session/invitations/rules';
import { Card } from '@/ui/cards';
import { Button } from '@/ui/controls/Button';
import { EmptyNote } from '@/ui/layout/EmptyNote';
import { LoadingNote } from '@/ui/layout/LoadingNote';
import { useContentCap } from '@/ui/layout/Screen';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { KeyRow } from './KeyRow';
import { MINT_COUNT, useInviteKeys } from './useInviteKeys';

const COPIED_MARK_MS = 1500;

interface InvitesViewProps {
  embedded?: boolean;
  onBack?: () => void;
}

/** The keys with which the user can invite people, and who came with them. */
export function InvitesView({ embedded = false, onBack }: InvitesViewProps) {
  // What remains in `minting` is spread into `Keys` as it is. A reply takes precedence over
  // `hasFailed`, so a failure is shown only when there are no keys to show.
  const { reply, hasFailed, retry, ...minting } = useInviteKeys();

  useEffect(() => captureInviteFunnel('screen'), []);

  return (
    <PaneOrScreen title="Приглашения" embedded={embedded} onBack={onBack}>
      {reply ? (
        <Keys keys={reply.keys} canMint={reply.isAdmin} {...minting} />
      ) : hasFailed ? (
        <EmptyNote
          isAlone
          icon="gift"
          title="Не удалось загрузить"
          text="Проверьте связь и попробуйте снова."
        >
          <Button label="Повторить" onPress={retry} />
        </EmptyNote>
      ) : (
        <LoadingNote isAlone />
      )}
    </PaneOrScreen>
  );
}

/**
 * Taken from the hook's return type, so a change there reaches these props without a second
 * declaration.
 */
type Minting = Pick<ReturnType<typeof useInviteKeys>, 'mint' | 'isMinting' | 'mintFault'>;

interface KeysProps extends Minting {
  keys: InviteKey[];
  canMint: boolean;
}

function Keys({ keys, canMint, mint, isMinting, mintFault }: KeysProps) {
  const column = useContentCap();
  // One mark for the whole list: copying a second key moves the mark away from the first.
  const [copied, copy] = useCopiedKey();
  const free = keys.filter(({ used }) => !used).length;
  return (
    <ScrollView contentContainerStyle={[column, styles.column]}>
      <Text muted style={styles.introduction}>
        Приглашайте друзей в Зелори. Каждый ключ одноразовый — сработает у одного человека при
        регистрации.
        {free > 0 ? ` Свободных ключей: ${free}.` : ' Все ключи использованы.'}
      </Text>
      <Card>
        {keys.map((key, index) => (
          <KeyRow
            key={key.code}
            item={key}
            divided={index > 0}
            copied={key.code === copied}
            onCopy={copy}
            onShare={share}
          />
        ))}
      </Card>
      {canMint && (
        <View style={styles.minting}>
          <Button
            icon="plus"
            label={`Сгенерировать ещё ${MINT_COUNT}`}
            accessibilityLabel="Сгенерировать ещё ключи"
            busy={isMinting}
            onPress={mint}
          />
          {mintFault && (
            <Text role="alert" variant="preview" color="danger" style={styles.fault}>
              {mintFault}
            </Text>
          )}
        </View>
      )}
    </ScrollView>
  );
}

const share = async (code: string) => {
  const title = `Приглашаю в Зелори. Ключ приглашения: ${formatInviteCode(code)}`;
  const result = await shareLink(inviteKeyLink(code), title);
  // Every result but `error` is logged as a share.
  if (result !== 'error') captureInviteFunnel('share', { via: 'share' });
};

/** The key whose link was copied a moment ago, and how to copy another one's. */
const useCopiedKey = () => {
  // The code is wrapped in an object so that copying the same key again is a change of state. With
  // a bare string React would see an equal value and the timer would run on. Copied at 0 ms and
  // again at 1000 ms, the mark now goes at 2500 ms, not at 1500.
  const [copied, setCopied] = useState<{ code: string } | null>(null);

  useEffect(() => {
    if (!copied) return undefined;
    // The cleanup stops the earlier timer when another key is copied or the view goes, so an old
    // timeout can't clear a newer mark.
    const timer = setTimeout(() => setCopied(null), COPIED_MARK_MS);
    return () => clearTimeout(timer);
  }, [copied]);

  const copy = async (code: string) => {
    // If copying fails, the function ends without a log entry or a mark.
    if (!(await copyText(inviteKeyLink(code)))) return;
    captureInviteFunnel('share', { via: 'copy' });
    setCopied({ code });
  };
  return [copied?.code, copy] as const;
};

const { space } = theme;

const styles = StyleSheet.create({
  column: { gap: space.lg, padding: space.lg },
  introduction: { marginHorizontal: space.sm },
  minting: { gap: space.sm },
  fault: { textAlign: 'center' },
});
