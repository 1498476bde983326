/*
 * Builds the tiles under a group's header and the menu behind the last of them. The tiles come
 * from useGroupTiles, the menu from useMoreMenu according to the user's role, and useEndOfGroup
 * adds the two ways out, both of which ask for confirmation first. Requests go through the store;
 * the only state read here is whether the group is muted.
 */
import { useRouter } from 'expo-router';

import { setChatMuted } from '@/chats/member/requests';
import { useLeaveAll } from '@/navigation/useLeave';
import { chatKey } from '@/store/chatKey';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import type { ActionTileItem } from '@/ui/controls';
import { useActionSheet, type ActionSheetButton } from '@/ui/sheet';
import { CANCEL, confirmButtons } from '@/ui/sheet/buttons';

import { deleteRoom, leaveRoom } from '../requests';
import type { GroupRole } from '../rights';
import { useGroupInvitation } from './useGroupInvitation';

interface Options {
  roomId: number;
  role: GroupRole | null;
  embedded: boolean;
}

export const useGroupTiles = (options: Options): ActionTileItem[] => {
  const { roomId } = options;
  const dispatch = useAppDispatch();
  // Muted chats are kept by a key of id and type, so the type has to be the same here as in the
  // request below. No entry means not muted.
  const isMuted = useAppSelector(({ chatMember }) => !!chatMember.muted[chatKey(roomId, 'group')]);
  const openMenu = useMoreMenu(options);
  return [
    {
      icon: isMuted ? 'bell-off' : 'bell',
      label: 'звук',
      active: isMuted,
      accessibilityLabel: isMuted ? 'Включить уведомления' : 'Отключить уведомления',
      // Sends the wanted state, not a toggle: the opposite of what the tile showed when it was
      // drawn.
      onPress: () => void dispatch(setChatMuted(roomId, 'group', !isMuted)),
    },
    {
      icon: 'search',
      label: 'поиск',
      disabled: true,
      accessibilityLabel: 'Поиск (недоступен)',
    },
    { icon: 'more-horizontal', label: 'ещё', accessibilityLabel: 'Ещё', onPress: openMenu },
  ];
};

const useMoreMenu = ({ roomId, role, embedded }: Options) => {
  const router = useRouter();
  const showSheet = useActionSheet();
  const invite = useGroupInvitation(roomId);
  const end = useEndOfGroup(roomId, embedded);
  const report = () =>
    router.push({
      pathname: '/(app)/report',
      params: { kind: 'chat', chatId: String(roomId), chatType: 'group' },
    });

  return () => {
    // Conditions that fail leave false in the list. The owner gets invite, leave and delete; an
    // admin invite, report and leave; anybody else report and leave. Cancel ends all of them.
    const buttons: (ActionSheetButton | false)[] = [
      role !== null && { text: 'Пригласить по ссылке', icon: 'link', onPress: invite },
      role !== 'owner' && { text: 'Пожаловаться на группу', icon: 'flag', onPress: report },
      { text: 'Покинуть группу', icon: 'log-out', style: 'destructive', onPress: end.leave },
      role === 'owner' && {
        text: 'Удалить группу',
        icon: 'trash-2',
        style: 'destructive',
        onPress: end.remove,
      },
      CANCEL,
    ];
    // Takes out the false entries, which the sheet must not get as buttons.
    showSheet(
      undefined,
      undefined,
      buttons.filter((button) => button !== false),
    );
  };
};

/** The group is gone for this user, and with it every screen that may show something of it. */
const useEndOfGroup = (roomId: number, embedded: boolean) => {
  const dispatch = useAppDispatch();
  const leaveAll = useLeaveAll(embedded);
  const showSheet = useActionSheet();

  // Gives the function that runs on confirmation, not at the tap on the menu. It doesn't wait for
  // the answer before closing the screens. The type lets leaving and deleting share it, as long as
  // both requests take just the room's id.
  const end = (request: typeof leaveRoom) => () => {
    void dispatch(request(roomId));
    leaveAll();
  };
  return {
    leave: () =>
      showSheet(
        'Покинуть группу?',
        'Вы перестанете получать сообщения этой группы.',
        confirmButtons('Покинуть', end(leaveRoom)),
      ),
    remove: () =>
      showSheet(
        'Удалить группу?',
        'Группа будет удалена у всех участников. Это действие необратимо.',
        confirmButtons('Удалить группу', end(deleteRoom)),
      ),
  };
};
