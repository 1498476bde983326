/*
 * Leads the owner through handing a channel over: a sheet with the candidates, a confirmation,
 * then the request and a sheet about its outcome. Roles and names are read from the store when
 * they are needed, not taken from a render, because they may arrive while the steps are under way.
 * Someone who leaves before the list is there, or logs out before the transfer is answered, sees
 * nothing more of it.
 */
import { markPlace } from '@/navigation/place';
import { getUsers } from '@/people/requests';
import { selectMyUserId } from '@/session/selectors';
import { useAppDispatch, useAppStore } from '@/store/hooks';
import { untilLogout } from '@/store/sameSession';
import { useActionSheet } from '@/ui/sheet';
import { CANCEL, confirmButtons } from '@/ui/sheet/buttons';

import { loadChannelRoles, transferChannelOwnership } from '../requests';
import { selectChannelRoles } from '../selectors';

/** Lets the owner hand the channel over to somebody of its staff. */
export const useHandover = (channelId: number, openSettings: () => void) => {
  const dispatch = useAppDispatch();
  const { getState } = useAppStore();
  const showSheet = useActionSheet();
  // Undefined for a user who isn't in the store; both sheets then put other words in place of the
  // name.
  const nameOf = (userId: number) => getState().users.entities.get(userId)?.name;

  const tellFailure = () =>
    showSheet('Не получилось', 'Не удалось передать владение. Попробуйте ещё раз.');

  /** A channel has an owner at least; with nobody on it the list isn't known yet. */
  const staff = async () => {
    // Reads the store anew on each call, so the same function sees the roles that the request
    // below brings.
    const select = () => selectChannelRoles(channelId)(getState());
    if (select().length) return select();
    await dispatch(loadChannelRoles(channelId));
    // Has to wait for the roles, which supply the ids. Roles that were in the store already skip
    // this step, so names may be missing then.
    await dispatch(getUsers(select().map(({ userId }) => userId)));
    return select();
  };

  const handOver = async (userId: number) => {
    // The outcome is told even if the user has gone to another screen, as the transfer can't be
    // taken back by them.
    const isSameSession = untilLogout();
    const { ok } = await dispatch(transferChannelOwnership(channelId, userId));
    if (!isSameSession()) return;
    if (ok) showSheet('Владение передано', 'Теперь вы админ канала и можете выйти.');
    else tellFailure();
  };

  const confirm = (userId: number) =>
    showSheet(
      'Передать владение каналом?',
      `Канал перейдёт к «${nameOf(userId) || 'этому человеку'}». Отменить это сможет только он.`,
      confirmButtons('Передать', () => void handOver(userId)),
    );

  const choose = async () => {
    // Set before loading, so that the list doesn't pop up over a screen opened meanwhile.
    const isStillHere = markPlace();
    const everybody = await staff();
    if (!isStillHere()) return;
    // Still empty after loading means that the roles couldn't be learnt, which differs from a
    // staff with nobody but the owner.
    if (!everybody.length) {
      tellFailure();
      return;
    }
    const ownId = selectMyUserId(getState());
    // With owner 1 and admins 2 and 3, user 1 may choose between 2 and 3.
    const heirs = everybody.filter(({ userId, role }) => role !== 'owner' && userId !== ownId);
    if (heirs.length) {
      showSheet(
        'Передать владение',
        'Новый владелец сможет менять и удалить канал. Вы останетесь админом и сможете выйти.',
        [
          ...heirs.map(({ userId }) => ({
            text: nameOf(userId) || `Пользователь ${userId}`,
            // Only opens the confirmation; the request is sent from there.
            onPress: () => confirm(userId),
          })),
          CANCEL,
        ],
      );
    } else {
      showSheet(
        'Некому передать канал',
        'Владение передаётся тому, кто уже в администрации. Назначьте админа в «Настройках канала» — или удалите канал, если он больше не нужен.',
        [{ text: 'Настройки канала', icon: 'settings', onPress: openSettings }, CANCEL],
      );
    }
  };

  return () => void choose();
};
