/*
 * Deals with an opened invite key by the phase of the session. Somebody who is signing in or still
 * lacks an invitation has the key stored and is led on to the matching step. While the phase is
 * unsettled nothing is drawn, and in the remaining phases the key is shown for copying.
 */
import { Stack, useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { copyText } from '@/lib/copyText';
import { setPendingInviteKey } from '@/session/invitations/pendingKey';
import { recordInviteLinkOpened } from '@/session/invitations/requests';
import { formatInviteCode } from '@/session/invitations/rules';
import { isLoginPhase } from '@/session/slice';
import { useAppSelector } from '@/store/hooks';

import { LandingNotice } from './LandingNotice';
import { useLeaveLanding } from './useLeaveLanding';

/** No line ends within it. */
const inOnePiece = (key: string) => key.replace('-', '\u2011');

/** A key lets a new user in: who still waits outside uses it, everybody else can only pass it on. */
export function InviteKeyLanding({ inviteKey }: { inviteKey: string }) {
  const phase = useAppSelector(({ auth }) => auth.phase);
  const isFocused = useIsFocused();
  const { toChats, toSignIn } = useLeaveLanding();
  const [isCopied, setIsCopied] = useState(false);
  // A ref, as it must outlast renders without causing one: coming back to this screen takes the
  // key again but doesn't report it twice.
  const isReported = useRef(false);

  const isSigningIn = isLoginPhase(phase);
  const needsKey = isSigningIn || phase === 'inviteRequired';

  // An effect event reads the latest key and phase without making them triggers of the effect. The
  // key is stored before leaving, so that it is there when the next screen opens.
  const takeKey = useEffectEvent(() => {
    setPendingInviteKey(inviteKey);
    if (isSigningIn && !isReported.current) {
      isReported.current = true;
      recordInviteLinkOpened(inviteKey);
    }
    toSignIn(isSigningIn ? 'phone' : 'invite');
  });
  useEffect(() => {
    // Going from a login phase to `inviteRequired` leaves `needsKey` true, so that change alone
    // doesn't run this again; regaining focus does.
    if (needsKey && isFocused) takeKey();
  }, [needsKey, isFocused]);

  if (needsKey || phase === 'unknown' || phase === 'authenticating') return null;
  const shownKey = formatInviteCode(inviteKey);
  return (
    <>
      <Stack.Screen options={{ title: 'Приглашение' }} />
      <LandingNotice
        icon="gift"
        title="Ключ приглашения"
        caption={`Этот ключ — для нового пользователя. Передайте его тому, кого хотите пригласить: ${inOnePiece(shownKey)}`}
        action={{
          label: 'Скопировать ключ',
          icon: isCopied ? 'check' : 'copy',
          // Copies the key with its ordinary hyphen; only the caption has the non-breaking one.
          // The check mark depends on what `copyText` reports.
          onPress: async () => setIsCopied(await copyText(shownKey)),
        }}
        secondaryAction={{ label: 'К чатам', onPress: toChats }}
      />
    </>
  );
}
