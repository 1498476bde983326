/*
 * Gives back a function that opens the sheet of actions for a channel. The buttons are put
 * together on opening, from the role and subscription known at the latest render; those that don't
 * apply are false and get filtered out. Handing over and resigning lead to further sheets before
 * anything is sent, whereas unsubscribing takes effect at once.
 */
import { useRouter } from 'expo-router';

import { useOpenEditor } from '@/navigation/openFunctions';
import { markPlace } from '@/navigation/place';
import { useLinkTo } from '@/people/sharing/useLinkTo';
import { selectMyUserId } from '@/session/selectors';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { untilLogout } from '@/store/sameSession';
import { useActionSheet, type ActionSheetButton } from '@/ui/sheet';
import { CANCEL, confirmButtons } from '@/ui/sheet/buttons';

import { channelLink } from '../postLinks';
import { leaveChannelStaff, subscribeChannel } from '../requests';
import type { useChannel } from '../useChannel';
import { useHandover } from './useHandover';

/** What can be done about a channel, which depends on the user's role there. */
export const useChannelMenu = (
  channelId: number,
  known: ReturnType<typeof useChannel>,
  goBack: () => void,
) => {
  const { channel, role, isOwner, isAdmin, isReader, isSubscribed } = known;
  const dispatch = useAppDispatch();
  const router = useRouter();
  const showSheet = useActionSheet();
  const openEditor = useOpenEditor();
  // Also given to the handover, which offers the settings when there is nobody to hand the channel
  // to.
  const openSettings = () => openEditor({ screen: 'editChannel', channelId });
  const handOver = useHandover(channelId, openSettings);
  const askToResign = useResignation(channelId, goBack);
  // The fallback is built from the id alone, so there is a link even for a channel without a
  // handle.
  const { share } = useLinkTo({
    kind: 'channel',
    id: channelId,
    handle: channel?.handle,
    name: channel?.title || 'Канал',
    fallback: channelLink(channelId),
  });
  // The id is turned into a string because route parameters travel as text.
  const report = () =>
    router.push({
      pathname: '/(app)/report',
      params: { kind: 'chat', chatId: String(channelId), chatType: 'channel' },
    });

  return () => {
    // For a subscribed reader with no role this leaves share, unsubscribe, report and cancel. The
    // owner gets no button to resign and has to hand the channel over first.
    const buttons: (ActionSheetButton | false)[] = [
      { text: 'Поделиться', icon: 'share-2', onPress: () => void share() },
      isAdmin && { text: 'Настройки канала', icon: 'settings', onPress: openSettings },
      isOwner && { text: 'Передать владение', icon: 'user-check', onPress: handOver },
      role !== null &&
        !isOwner && {
          text: 'Сложить права и покинуть канал',
          icon: 'log-out',
          style: 'destructive',
          onPress: askToResign,
        },
      isReader &&
        isSubscribed && {
          text: 'Отписаться',
          icon: 'bell-off',
          style: 'destructive',
          onPress: () => void dispatch(subscribeChannel(channelId, false)),
        },
      !isAdmin && { text: 'Пожаловаться', icon: 'flag', onPress: report },
      CANCEL,
    ];
    // The sheet has neither title nor message, only buttons.
    showSheet(
      undefined,
      undefined,
      buttons.filter((button) => button !== false),
    );
  };
};

/** For all staff but the owner. */
const useResignation = (channelId: number, goBack: () => void) => {
  const dispatch = useAppDispatch();
  const showSheet = useActionSheet();
  const userId = useAppSelector(selectMyUserId);

  const resign = async () => {
    if (userId === null) return;
    // Both marks are set before the request, since they have to tell what changed while it was
    // under way.
    const isStillHere = markPlace();
    const isSameSession = untilLogout();
    const { ok } = await dispatch(leaveChannelStaff(channelId, userId));
    // Someone who has moved on during the request mustn't be taken back from where they are now.
    if (ok && isStillHere()) goBack();
    // A failure is told wherever the user has gone, but not after a logout, when it would concern
    // somebody else's session.
    if (!ok && isSameSession()) {
      showSheet('Не получилось', 'Не удалось сложить права. Проверьте связь и попробуйте ещё раз.');
    }
  };

  // Nothing is sent until the second sheet is confirmed.
  return () =>
    showSheet(
      'Сложить права и покинуть канал?',
      'Вы перестанете быть в администрации канала, и он исчезнет из вашего списка. Вернуть права может владелец.',
      confirmButtons('Сложить и выйти', () => void resign()),
    );
};
