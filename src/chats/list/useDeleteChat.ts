/*
 * Leads the user through deleting a chat by a chain of sheets: for whom, a confirmation, and the
 * outcome. Each sheet is opened from the one before it, with the choice passed along as `forBoth`.
 * Nothing is sent until the confirming button is pressed. The callback keeps its identity until
 * the dispatcher, the sheet function or the user's own id changes.
 */
import { useCallback } from 'react';

import { deleteChat } from '@/chats/deletion/requests';
import type { DeletableChatType } from '@/chats/deletion/rules';
import { deleteChatConfirm, deleteChatDone, deleteChatErrorText } from '@/chats/deletion/texts';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { useKeyboardSafeSheet } from '@/ui/sheet';
import { CANCEL, confirmButtons } from '@/ui/sheet/buttons';

import { isSavedChat } from '../chatLabels';

/** Asks for whom, asks again, deletes the chat and says how that went. */
export function useDeleteChat() {
  const dispatch = useAppDispatch();
  const show = useKeyboardSafeSheet();
  const ownId = useAppSelector(({ auth }) => auth.userId);

  return useCallback(
    (chatId: number, chatType: DeletableChatType, title: string) => {
      const isSaved = isSavedChat(chatType, chatId, ownId);

      const remove = async (forBoth: boolean) => {
        const result = await dispatch(deleteChat(chatId, chatType, forBoth));
        // A refusal ends here with its reason, so the text for a finished deletion is never
        // reached.
        if (!result.ok) return show('Не удалось удалить чат', deleteChatErrorText(result.code));
        // Takes both what was asked for and what the result says was applied to both sides.
        const done = deleteChatDone(forBoth, result.forBothApplied, title);
        show(done.title, done.message);
      };

      const confirm = (forBoth: boolean) => {
        const question = deleteChatConfirm(chatType, forBoth, title, isSaved);
        show(
          question.title,
          question.message,
          confirmButtons('Удалить', () => void remove(forBoth)),
        );
      };

      // A bot or the saved chat has nobody else to delete it for, so the first question is
      // skipped.
      if (chatType === 'bot' || isSaved) return confirm(false);
      show('Удалить чат', undefined, [
        { text: 'Удалить у себя', style: 'destructive', onPress: () => confirm(false) },
        {
          text: `Удалить у меня и у ${title}`,
          style: 'destructive',
          onPress: () => confirm(true),
        },
        CANCEL,
      ]);
    },
    [dispatch, show, ownId],
  );
}
