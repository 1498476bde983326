/*
 * Decides what a tap on a group member does: open the profile, or show a sheet that also has the
 * actions the user is entitled to. Roles are read from the store at the moment of the tap, so a
 * change since the last render counts, and the screen needn't be drawn again for it. The actions
 * send their requests through the store.
 */
import { useOpenProfile } from '@/navigation/openFunctions';
import { selectMyUserId } from '@/session/selectors';
import { useAppDispatch, useAppStore } from '@/store/hooks';
import { untilLogout } from '@/store/sameSession';
import { useActionSheet, type ActionSheetButton } from '@/ui/sheet';
import { CANCEL } from '@/ui/sheet/buttons';

import { removeUserFromRoom, setRoomRole } from '../requests';
import { rightsOver, selectGroupRole, type GroupRole } from '../rights';

/**
 * Texts for the codes a failed change of role may bring. A code that isn't listed is shown as it
 * is.
 */
const ROOM_ROLE_ERROR = new Map([
  ['FORBIDDEN', 'Недостаточно прав'],
  ['CANNOT_MODIFY_OWNER', 'Нельзя менять роль владельца'],
  ['NOT_A_MEMBER', 'Пользователь не в группе'],
  ['ROOM_NOT_FOUND', 'Группа не найдена'],
  ['INVALID_ROLE', 'Недопустимая роль'],
  ['UNAUTHORIZED', 'Требуется авторизация'],
  ['INTERNAL', 'Внутренняя ошибка сервера'],
  ['NETWORK', 'Нет связи с сервером'],
]);

/** What a tap on a member offers; where that is only their profile, it opens at once. */
export const useMemberMenu = (roomId: number) => {
  const dispatch = useAppDispatch();
  const { getState } = useAppStore();
  const openProfile = useOpenProfile();
  const showSheet = useActionSheet();

  const applyRole = async (userId: number, role: 'admin' | null) => {
    // Taken before the request, so that a failure arriving after a logout isn't shown to whoever
    // uses the app next.
    const isSameSession = untilLogout();
    const { ok, code } = await dispatch(setRoomRole(roomId, userId, role));
    if (!ok && isSameSession()) {
      showSheet('Не удалось изменить роль', ROOM_ROLE_ERROR.get(code) ?? code);
    }
  };

  const actionsFor = (userId: number, role: GroupRole | null): ActionSheetButton[] => {
    // Weighs the user's own role against that of the member; both are needed, and null stands for
    // a plain member.
    const may = rightsOver(selectGroupRole(roomId, selectMyUserId(getState()))(getState()), role);
    // The member's role picks only the wording and direction of this button. Whether it appears at
    // all is settled by the rights below.
    const roleAction: ActionSheetButton = role
      ? { text: 'Снять администратора', onPress: () => void applyRole(userId, null) }
      : { text: 'Назначить администратором', onPress: () => void applyRole(userId, 'admin') };
    const removal: ActionSheetButton = {
      text: 'Удалить из группы',
      style: 'destructive',
      onPress: () => void dispatch(removeUserFromRoom(roomId, userId)),
    };
    // Empty when neither right is given, which makes the caller skip the sheet.
    return [...(may.changeRole ? [roleAction] : []), ...(may.remove ? [removal] : [])];
  };

  return (userId: number) => {
    const state = getState();
    const actions = actionsFor(userId, selectGroupRole(roomId, userId)(state));
    if (!actions.length) {
      openProfile(userId);
      return;
    }
    // The person may not be loaded yet, so the title has a fallback.
    showSheet(state.users.entities.get(userId)?.name || 'Участник', undefined, [
      { text: 'Профиль', onPress: () => openProfile(userId) },
      ...actions,
      CANCEL,
    ]);
  };
};
