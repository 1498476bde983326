/*
 * Decides whether the signed-in user sees the invitation card, and finds the name to show on it.
 * Once there is a connection, an effect reads the user's cached status, asks for the config, puts
 * up the card, and then looks for the inviter, whose name arrives through the store. The card can
 * therefore be visible before the name is known. It carries the id of its user, so it stays hidden
 * from whoever signs in next.
 */
import { useEffect, useState } from 'react';

import { keepTrying } from '@/lib/keepTrying';
import { cacheStorage } from '@/lib/storage';
import { warnBg } from '@/lib/warnBg';
import { getUsers } from '@/people/requests';
import { askForInviteKeys, getInviteConfig } from '@/session/invitations/requests';
import {
  inviteOnboardingKey,
  type InviteOnboardingStatus,
  parseInviteOnboardingStatus,
  shouldShowInviteOnboarding,
} from '@/session/invitations/rules';
import { selectMyUserId } from '@/session/selectors';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

interface Card {
  userId: number;
  invitedBy?: number;
  /**
   * Marks a closed card instead of removing it: a load that runs again after a reconnect keeps the
   * card of the same user, and so keeps it closed.
   */
  isOver?: true;
}

/** Whether the invitations still have to be explained to a new user, and who invited them. */
export const useInviteOnboarding = () => {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(selectMyUserId);
  // The chats are shown from the cache before anything can be asked.
  const isConnected = useAppSelector(selectIsConnected);
  const [card, setCard] = useState<Card | null>(null);
  const inviterName = useAppSelector(
    ({ users }) => users.entities.get(card?.invitedBy ?? 0)?.name || null,
  );

  useEffect(() => {
    if (userId === null || !isConnected) return;
    // `isWanted` is asked after each wait, so an answer that comes too late changes nothing. The
    // result is true when there is nothing more to ask, and otherwise the answer's own `decided`.
    const load = async (isWanted: () => boolean) => {
      const status = parseInviteOnboardingStatus(
        await cacheStorage.get(inviteOnboardingKey(userId)),
      );
      if (!isWanted() || status !== 'pending') return true;
      const { enabled: inviteEnabled, decided } = await getInviteConfig();
      if (!isWanted() || !shouldShowInviteOnboarding({ status, inviteEnabled })) return decided;
      setCard((shown) => (shown?.userId === userId ? shown : { userId }));
      const keys = await askForInviteKeys();
      const invitedBy = keys.answer?.invitedBy;
      if (!isWanted() || !invitedBy) return keys.decided;
      // Built on the card as it is now, so an `isOver` set during the request survives.
      setCard((shown) => shown && { ...shown, invitedBy });
      void dispatch(getUsers([invitedBy]));
      return true;
    };
    return keepTrying((isWanted) =>
      load(isWanted).catch((error) => {
        warnBg('inviteOnboarding.load', error);
        return true;
      }),
    );
  }, [dispatch, userId, isConnected]);

  return {
    visible: card !== null && card.userId === userId && !card.isOver,
    inviterName,
    finish(status: Exclude<InviteOnboardingStatus, 'pending'>) {
      if (!card) return;
      // Hidden before the status is stored, so a failed write is only reported and doesn't bring
      // the card back. It is saved under the card's own user.
      setCard({ ...card, isOver: true });
      cacheStorage
        .set(inviteOnboardingKey(card.userId), status)
        .catch((error) => warnBg('inviteOnboarding.save', error));
    },
  };
};
