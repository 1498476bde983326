/*
 * Builds the action sheets through which roles are given, changed and taken away. changeRole opens
 * one for somebody on the staff, appoint one for a search hit, and every choice but cancelling
 * ends in give, which sends the request. No staff list is kept here, as setChannelRole brings its
 * own reload.
 */
import { useState } from 'react';

import type { UserSearchHit } from '@/people/types';
import { useAppDispatch } from '@/store/hooks';
import { untilLogout } from '@/store/sameSession';
import { useKeyboardSafeSheet, type ActionSheetButton } from '@/ui/sheet';
import { CANCEL } from '@/ui/sheet/buttons';

import { setChannelRole } from '../requests';
import type { ChannelRole, ChannelRoleEntry } from '../types';

/** What can be done to those on a channel's staff, and to those who could join it. */
export const useRoleMenus = (channelId: number, ownRole: ChannelRole | null) => {
  const dispatch = useAppDispatch();
  const showSheet = useKeyboardSafeSheet();
  const isOwner = ownRole === 'owner';
  // A count, not a flag, because changes may overlap: when the first of two ends, 1 is left and
  // isChanging stays true.
  const [underWay, setUnderWay] = useState(0);

  const give = async (userId: number, role: 'admin' | 'staff' | null) => {
    // Taken before the wait, so that a failure is reported only if the session is still the one
    // that asked.
    const isSameSession = untilLogout();
    setUnderWay((count) => count + 1);
    const { ok } = await dispatch(setChannelRole(channelId, userId, role));
    setUnderWay((count) => count - 1);
    if (!ok && isSameSession()) showSheet('Не удалось изменить роль');
  };

  const changeRole = ({ userId, role }: ChannelRoleEntry, name?: string | null) => {
    // The role to switch to. Only an owner is offered it below; an admin can just remove somebody.
    const other: ActionSheetButton =
      role === 'staff'
        ? { text: 'Сделать администратором', onPress: () => void give(userId, 'admin') }
        : { text: 'Сделать модератором', onPress: () => void give(userId, 'staff') };
    showSheet(name || 'Участник', undefined, [
      ...(isOwner ? [other] : []),
      {
        text: 'Убрать из администрации',
        style: 'destructive',
        onPress: () => void give(userId, null),
      },
      CANCEL,
    ]);
  };

  const appoint = ({ id, display_name: name }: UserSearchHit, onChosen: () => void) => {
    // Gives back the handler for one role. onChosen runs right after the request is started,
    // without waiting for its outcome, and not at all on cancelling.
    const choose = (role: 'admin' | 'staff') => () => {
      void give(id, role);
      onChosen();
    };
    const admin: ActionSheetButton = {
      text: 'Администратор',
      description:
        'Управляет постами, комментариями и модераторами. Не может назначать админов и удалять канал.',
      onPress: choose('admin'),
    };
    const moderator: ActionSheetButton = {
      text: 'Модератор',
      description:
        'Публикует посты и удаляет любые комментарии. Настройки канала и роли недоступны.',
      onPress: choose('staff'),
    };
    showSheet(name, 'Назначить роль', [...(isOwner ? [admin] : []), moderator, CANCEL]);
  };

  return { changeRole, appoint, isChanging: underWay > 0 };
};
