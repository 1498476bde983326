/*
 * Builds the callback that opens a chat's menu: pin, mute and, where the type of chat allows it,
 * delete. The first two send their request straight from the button, while deletion hands over to
 * its own chain of sheets. The callback is memoised, so rows that receive it don't change for its
 * sake alone.
 */
import { useCallback } from 'react';

import { isDeletableChatType } from '@/chats/deletion/rules';
import { setChatMuted, setChatPinned } from '@/chats/member/requests';
import { cancelPress } from '@/platform/cancelPress';
import type { ChatType } from '@/store/chatKey';
import { useAppDispatch } from '@/store/hooks';
import { useKeyboardSafeSheet, type ActionSheetButton } from '@/ui/sheet';
import { CANCEL } from '@/ui/sheet/buttons';

import { useDeleteChat } from './useDeleteChat';

/** What a long press on a chat offers. */
export function useRowMenu() {
  const dispatch = useAppDispatch();
  const show = useKeyboardSafeSheet();
  const deleteChat = useDeleteChat();

  return useCallback(
    (chatId: number, chatType: ChatType, muted: boolean, pinned: boolean, title: string) => {
      const buttons: ActionSheetButton[] = [
        {
          text: pinned ? 'Открепить' : 'Закрепить',
          // Works from the flag given when the menu opened, so the button does what its label says
          // even if the mark has changed since.
          onPress: () => void dispatch(setChatPinned(chatId, chatType, !pinned)),
        },
        {
          text: muted ? 'Включить уведомления' : 'Заглушить',
          onPress: () => void dispatch(setChatMuted(chatId, chatType, !muted)),
        },
      ];
      // Also narrows the type to what `deleteChat` accepts.
      if (isDeletableChatType(chatType)) {
        buttons.push({
          text: 'Удалить чат',
          style: 'destructive',
          onPress: () => deleteChat(chatId, chatType, title),
        });
      }
      // The finger is still down, and comes up over the sheet.
      cancelPress();
      show(title, undefined, [...buttons, CANCEL]);
    },
    [dispatch, show, deleteChat],
  );
}
