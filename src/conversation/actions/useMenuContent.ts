import { router } from 'expo-router';

import { isSavedChat } from '@/chats/chatLabels';
import { selectChatMember } from '@/chats/member/selectors';
import { setSticky } from '@/chats/requests';
import { forwardMessages } from '@/messages/outbox/forwardMessages';
import {
  canAddReaction,
  canReactTo,
  REACTIONS,
  type ReactionKey,
} from '@/messages/reactions/available';
import { ownReactions } from '@/messages/reactions/given';
import { setMessageReaction } from '@/messages/reactions/requests';
import { openUrl } from '@/messages/text/openUrl';
import type { Message } from '@/messages/types';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { useAppDispatch, useAppStore } from '@/store/hooks';
import type { RootState } from '@/store/types';
import { useKeyboardSafeSheet, type SheetReactions } from '@/ui/sheet';

import { messageButtons, type MessageRights } from './messageButtons';
import type { useCopying } from './useCopying';
import type { Writing } from '../writing/useWriting';

interface MenuTools {
  writing: Writing;
  copying: ReturnType<typeof useCopying>;
  /** Begins to select messages with this one. */
  select: (messageId: number) => void;
}

const rightsTo = (state: RootState, chat: ChatRef, messageId: number): MessageRights => {
  const { chatId, chatType } = chat;
  const key = chatKey(chatId, chatType);
  const ownId = state.auth.userId;
  const member = selectChatMember(key)(state);
  return {
    ownId,
    isSavedChat: isSavedChat(chatType, chatId, ownId),
    isSupportChat: chatType === 'bot' && chatId === state.support.botId,
    isPinned: !!state.chats.sticky[key]?.includes(messageId),
    mayPin: member?.canManageStickyMessages,
    mayDeleteOthers: member?.canDeleteMessages,
  };
};

/** What the menu of a message holds at the moment. `remove` has to ask first. */
export const useMenuContent = (chat: ChatRef, { writing, copying, select }: MenuTools) => {
  const store = useAppStore();
  const dispatch = useAppDispatch();
  const show = useKeyboardSafeSheet();
  const { chatId, chatType } = chat;
  const key = chatKey(chatId, chatType);

  const save = (message: Message, ownId: number) => {
    const options = { noDraft: true, sourceKey: key };
    void dispatch(forwardMessages(ownId, 'user', [message], options));
    show('Добавлено в Избранное');
  };

  const reactionsTo = (message: Message, ownId: number | null): SheetReactions | undefined => {
    if (!canReactTo(message, ownId)) return undefined;
    const active = ownReactions(message);
    return {
      items: REACTIONS,
      active,
      limitReached: !canAddReaction(active),
      onReact: (key) => void dispatch(setMessageReaction(message.id, key as ReactionKey, 'toggle')),
    };
  };

  return (message: Message, remove: () => void, link?: string) => {
    const rights = rightsTo(store.getState(), chat, message.id);
    const { ownId } = rights;
    const messageId = String(message.id);
    const commands = {
      openLink: (address: string) => void openUrl(address),
      copyLink: copying.copyLink,
      reply: () => writing.startReply(message),
      edit: () => writing.startEdit(message),
      copy: () => copying.copyMessages([message]),
      copyImage: copying.copyImage,
      forward: () =>
        router.push({ pathname: '/(app)/forward', params: { ids: messageId, from: key } }),
      save: () => ownId !== null && save(message, ownId),
      select: () => select(message.id),
      pin: (pin: boolean) => void dispatch(setSticky(chatId, chatType, message.id, pin)),
      report: () =>
        router.push({
          pathname: '/(app)/report',
          params: { kind: 'message', chatKey: key, messageId },
        }),
      remove,
    };
    return {
      buttons: messageButtons(message, rights, commands, link),
      reactions: reactionsTo(message, ownId),
    };
  };
};
