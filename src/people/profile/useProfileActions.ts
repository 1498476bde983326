/*
 * Builds the action tiles on another person's profile and the menu behind the last tile. Whether
 * the chat is muted and whether the person is blocked are read from the store, both under the key
 * of the one-to-one chat, so the labels follow the store and no local state is kept. Sharing and
 * copying the link come from the caller, as do the person and the `embedded` flag that decides how
 * the chat is opened.
 */
import { useRouter } from 'expo-router';

import { startCall } from '@/calls/control/startCall';
import { blockUser, setChatMuted, unblockUser } from '@/chats/member/requests';
import { selectChatMember } from '@/chats/member/selectors';
import { useReturnToChat } from '@/navigation/useReturnToChat';
import { chatKey } from '@/store/chatKey';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import type { ActionTileItem } from '@/ui/controls';
import { useActionSheet } from '@/ui/sheet';
import { CANCEL, confirmButtons } from '@/ui/sheet/buttons';

interface Options {
  userId: number;
  embedded: boolean;
  share: () => void;
  copyLink: () => void;
}

/** What can be done with somebody else. */
export const useProfileActions = (options: Options): ActionTileItem[] => {
  const { userId, embedded } = options;
  const dispatch = useAppDispatch();
  // A one-to-one chat has the other person's id as its chat id, with the type 'user'.
  const key = chatKey(userId, 'user');
  // A chat without an entry counts as not muted, so the tile offers to turn notifications off
  // until the store says otherwise.
  const isMuted = useAppSelector(({ chatMember }) => !!chatMember.muted[key]);
  const openChat = useReturnToChat(embedded);
  const openMenu = useMoreMenu(options);
  return [
    {
      icon: 'message-circle',
      label: 'чат',
      accessibilityLabel: 'Открыть чат',
      onPress: () => openChat({ chatId: userId, chatType: 'user' }),
    },
    {
      icon: 'phone',
      label: 'звонок',
      accessibilityLabel: 'Позвонить',
      onPress: () => void dispatch(startCall(userId, 'audio')),
    },
    {
      icon: 'video',
      label: 'видео',
      accessibilityLabel: 'Видеозвонок',
      onPress: () => void dispatch(startCall(userId, 'video')),
    },
    {
      icon: isMuted ? 'bell-off' : 'bell',
      label: 'звук',
      accessibilityLabel: isMuted ? 'Включить уведомления' : 'Отключить уведомления',
      // Sends the opposite of what the tile shows: with `isMuted` true it asks for false.
      onPress: () => void dispatch(setChatMuted(userId, 'user', !isMuted)),
    },
    { icon: 'more-horizontal', label: 'ещё', accessibilityLabel: 'Ещё', onPress: openMenu },
  ];
};

/**
 * The hooks run with each render of the caller, and only the function returned opens the sheet.
 * Its entries are those of the latest render, so a sheet opened after blocking offers to unblock.
 */
const useMoreMenu = ({ userId, share, copyLink }: Options) => {
  const router = useRouter();
  const dispatch = useAppDispatch();
  const showSheet = useActionSheet();
  // Undefined while the chat's member data isn't there; the menu then offers to block.
  const isBlocked = useAppSelector((state) =>
    selectChatMember(chatKey(userId, 'user'))(state)?.errors?.includes('BLOCKED_BY_CURRENT_USER'),
  );
  // Opens a second sheet, and the block is dispatched from its confirming button alone. Unblocking
  // goes out at once.
  const askToBlock = () =>
    showSheet(
      'Заблокировать пользователя?',
      'Вы перестанете получать сообщения друг от друга. Разблокировать можно в любой момент.',
      confirmButtons('Заблокировать', () => void dispatch(blockUser(userId))),
    );
  // `kind` and `userId` are the parameters that `reportOn` reads; the id travels as text and is
  // parsed there again.
  const report = () =>
    router.push({ pathname: '/(app)/report', params: { kind: 'user', userId: String(userId) } });

  return () =>
    showSheet(undefined, undefined, [
      { text: 'Поделиться', icon: 'share-2', onPress: share },
      { text: 'Скопировать ссылку', icon: 'link', onPress: copyLink },
      { text: 'Пожаловаться', icon: 'flag', onPress: report },
      isBlocked
        ? {
            text: 'Разблокировать',
            icon: 'user-check',
            onPress: () => void dispatch(unblockUser(userId)),
          }
        : { text: 'Заблокировать', icon: 'slash', style: 'destructive', onPress: askToBlock },
      CANCEL,
    ]);
};
