import { messageButtons, type MessageCommands } from '@/bubble/menu/messageButtons';
import { openForwarding, openReport } from '@/bubble/menu/openScreens';
import type { MenuContent } from '@/bubble/menu/useMenus';
import { useReacting } from '@/bubble/menu/useReacting';
import { isSavedChat } from '@/chats/chatLabels';
import { selectChatMember } from '@/chats/member/selectors';
import { setSticky } from '@/chats/requests';
import { forwardMessages } from '@/messages/outbox/forwardMessages';
import { isPersisted } from '@/messages/rights';
import { openUrl } from '@/messages/text/openUrl';
import type { Message } from '@/messages/types';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { useAppStore } from '@/store/hooks';
import { useKeyboardSafeSheet } from '@/ui/sheet';

import type { useCopying } from './useCopying';
import type { Writing } from '../writing/useWriting';

interface MenuTools {
  writing: Writing;
  copying: ReturnType<typeof useCopying>;
  /** Begins to select messages with this one. */
  select: (messageId: number) => void;
}

/** What the menu of a message holds at the moment. `remove` has to ask first. */
export const useMenuContent = (chat: ChatRef, { writing, copying, select }: MenuTools) => {
  const { dispatch, getState } = useAppStore();
  const show = useKeyboardSafeSheet();
  const { reactionsTo } = useReacting();
  const { chatId, chatType } = chat;
  const key = chatKey(chatId, chatType);

  const keep = (message: Message, ownId: number) => {
    const options = { noDraft: true, sourceKey: key };
    void dispatch(forwardMessages(ownId, 'user', [message], options));
    show('Добавлено в Избранное');
  };

  return (message: Message, remove: () => void, link?: string): MenuContent | null => {
    if (message.system || !isPersisted(message)) return null;
    const state = getState();
    const ownId = state.auth.userId;
    const member = selectChatMember(key)(state);
    const rights = {
      ownId,
      isPinned: !!state.chats.sticky[key]?.includes(message.id),
      mayPin: member?.canManageStickyMessages,
      mayDeleteOthers: member?.canDeleteMessages,
    };
    const isSupport = chatType === 'bot' && chatId === state.support.botId;
    const mayKeep = ownId !== null && !isSavedChat(chatType, chatId, ownId);
    const commands: MessageCommands = {
      openLink: (address) => void openUrl(address),
      copyLink: copying.copyLink,
      reply: () => writing.startReply(message),
      edit: () => writing.startEdit(message),
      copy: () => copying.copyMessages([message]),
      copyImage: copying.copyImage,
      forward: () => openForwarding(key, [message.id]),
      keep: mayKeep ? () => keep(message, ownId) : undefined,
      select: () => select(message.id),
      pin: (pin) => void dispatch(setSticky(chatId, chatType, message.id, pin)),
      report: isSupport ? undefined : () => openReport(key, message.id),
      remove,
    };
    return {
      buttons: messageButtons(message, rights, commands, link),
      reactions: reactionsTo(message),
    };
  };
};
