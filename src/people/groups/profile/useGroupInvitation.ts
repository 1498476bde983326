/*
 * Fetches a group's invitation link and offers to share, copy, renew or revoke it. The returned
 * function starts open, which leads to the sheet of showLink; renewing leads back to that sheet
 * with the new code. These requests take time, so their results are shown only if the user is
 * still at the place where they were started.
 */
import { markPlace } from '@/navigation/place';
import { inviteLink, shareGroupInvite } from '@/people/sharing/links';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { useActionSheet } from '@/ui/sheet';
import { CANCEL } from '@/ui/sheet/buttons';
import { useCopyToast } from '@/ui/useCopyToast';

import { createRoomInvite, getRoomInvite, revokeRoomInvite } from '../requests';

/** Shows the link that lets others join, and what can be done with it. */
export const useGroupInvitation = (roomId: number) => {
  const dispatch = useAppDispatch();
  const showSheet = useActionSheet();
  const copy = useCopyToast();
  const name = useAppSelector(({ chats }) => chats.rooms[roomId]?.name);

  const showLink = (code: string | null | undefined) => {
    // Null and undefined both end here: by now either means that no link could be had.
    if (!code) {
      showSheet(
        'Не получилось',
        'Не удалось получить ссылку-приглашение. Проверьте связь и попробуйте ещё раз.',
      );
      return;
    }
    const link = inviteLink(code);
    showSheet('Ссылка-приглашение', link, [
      { text: 'Поделиться', onPress: () => void share(code) },
      { text: 'Скопировать ссылку', onPress: () => void copy(link, 'Ссылка скопирована') },
      { text: 'Обновить ссылку', onPress: () => void renew(code) },
      { text: 'Отозвать ссылку', style: 'destructive', onPress: () => void revoke() },
      CANCEL,
    ]);
  };

  const open = async () => {
    // Marked before the first wait; taken later, it would mark the place the user has moved on to.
    const isStillHere = markPlace();
    let code = await dispatch(getRoomInvite(roomId));
    // The group has no link yet. When that couldn't be learnt, a new one might end one that is in use.
    if (code === null && isStillHere()) code = await dispatch(createRoomInvite(roomId));
    // Checked again, because creating the link may have taken a while too.
    if (isStillHere()) showLink(code);
  };

  const renew = async (known: string) => {
    const isStillHere = markPlace();
    // Passes the code that is being replaced, which tells this call from the one in open, where
    // there is none.
    const code = await dispatch(createRoomInvite(roomId, known));
    if (isStillHere()) showLink(code);
  };

  const revoke = async () => {
    const isStillHere = markPlace();
    const { ok } = await dispatch(revokeRoomInvite(roomId));
    // The link may well be revoked by now; only the message about it is dropped.
    if (!isStillHere()) return;
    if (ok) {
      showSheet(
        'Ссылка отозвана',
        'Прежняя ссылка больше не работает. Новую можно создать в любой момент.',
      );
    } else showSheet('Не получилось', 'Не удалось отозвать ссылку.');
  };

  const share = async (code: string) => {
    // The name may be missing from the store, so a general word stands in. Outcomes other than an
    // error need no message.
    const outcome = await shareGroupInvite(code, name || 'группа');
    if (outcome === 'error') showSheet('Не удалось поделиться');
  };

  return () => void open();
};
