import { botDialogTitle } from '@/bots/botChat';
import { botSubtitle } from '@/bots/botProfile';
import { isSavedChat, SAVED_CHAT_PRESENTATION } from '@/chats/chatLabels';
import type { ChatRef } from '@/store/chatKey';
import type { RootState } from '@/store/types';
import { membersLabel } from '@/ui/format/plural';
import { formatLastSeen } from '@/ui/format/time';

/** How a conversation presents itself. */
export interface ChatIdentity {
  title: string;
  avatar: string | null;
  /** Null while it is still to come. */
  subtitle: string | null;
  online: boolean;
  verified: boolean;
  /** The user's chat with themself. */
  saved: boolean;
}

const faceOf = ({ auth, chats, users }: RootState, { chatId, chatType }: ChatRef) => {
  if (chatType === 'external-resource') return { title: 'Комментарии', avatar: null };
  if (chatType === 'group') {
    const room = chats.rooms[chatId];
    return { title: room?.name || 'Группа', avatar: room?.avatar ?? null };
  }
  if (chatType === 'bot') {
    const bot = chats.bots[chatId];
    return { title: botDialogTitle(bot?.handle, bot?.name), avatar: bot?.avatar ?? null };
  }
  if (isSavedChat(chatType, chatId, auth.userId)) return SAVED_CHAT_PRESENTATION;
  const user = users.entities.get(chatId);
  return { title: user?.name || 'Чат', avatar: user?.avatar ?? null };
};

const subtitleOf = (
  { chats, presence }: RootState,
  { chatId, chatType }: ChatRef,
  typingLabel: string | null,
) => {
  if (chatType === 'bot') return botSubtitle(chats.bots[chatId]?.about);
  if (typingLabel) return typingLabel;
  if (chatType === 'group') {
    const members = chats.memberCounts[chatId] ?? chats.members[chatId]?.length;
    return members === undefined ? null : membersLabel(members);
  }
  if (chatType !== 'user') return '';
  const online = presence.online.get(chatId);
  if (online === undefined) return null;
  return online ? 'в сети' : formatLastSeen(presence.lastSeen.get(chatId));
};

export const chatTitle = (state: RootState, chat: ChatRef) => faceOf(state, chat).title;

export const chatIdentity = (
  state: RootState,
  chat: ChatRef,
  typingLabel: string | null,
): ChatIdentity => {
  const { chatId, chatType } = chat;
  const { title, avatar } = faceOf(state, chat);
  const saved = isSavedChat(chatType, chatId, state.auth.userId);
  return {
    title,
    avatar,
    subtitle: saved ? '' : subtitleOf(state, chat, typingLabel),
    online: chatType === 'user' && !saved && state.presence.online.get(chatId) === true,
    verified: chatType === 'bot' && state.chats.bots[chatId]?.verified === true,
    saved,
  };
};
