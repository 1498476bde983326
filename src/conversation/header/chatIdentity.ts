/*
 * Works out from the store's state how a chat presents itself: its title, subtitle and flags. The
 * functions keep nothing between calls: the typing label has to be passed in, and each full
 * identity is a new object.
 */
import { botSubtitle } from '@/bots/labels';
import { type ChatFace, selectChatFace, UNNAMED_CHAT } from '@/chats/chatFace';
import type { ChatRef } from '@/store/chatKey';
import type { RootState } from '@/store/types';
import { membersLabel } from '@/ui/format/plural';
import { formatLastSeen } from '@/ui/format/time';

/** How a conversation presents itself. */
interface ChatIdentity extends ChatFace {
  title: string;
  /** Null while it is still to come. */
  subtitle: string | null;
  online: boolean;
  verified: boolean;
}

/**
 * The order matters: a bot keeps its own label even when a typing label is given, and elsewhere
 * that label hides the member count or the presence. An empty string means there is nothing to
 * tell, null that the presence isn't known yet.
 */
const subtitleOf = (
  { chats, presence }: RootState,
  { chatId, chatType }: ChatRef,
  typingLabel: string | null,
) => {
  if (chatType === 'bot') return botSubtitle(chats.bots[chatId]?.about);
  if (typingLabel) return typingLabel;
  if (chatType === 'group') {
    // `??` lets a count of 0 stand; the loaded members are counted only when no count is stored.
    const members = chats.memberCounts[chatId] ?? chats.members[chatId]?.length;
    return members === undefined ? '' : membersLabel(members);
  }
  if (chatType !== 'user') return '';
  const online = presence.online.get(chatId);
  if (online === undefined) return null;
  return online ? 'в сети' : formatLastSeen(presence.lastSeen.get(chatId));
};

const titleOf = ({ title }: ChatFace, { chatType }: ChatRef) =>
  title || (chatType === 'user' ? 'Чат' : UNNAMED_CHAT[chatType]);

export const chatTitle = (state: RootState, chat: ChatRef) =>
  titleOf(selectChatFace(state, chat), chat);

export const chatIdentity = (
  state: RootState,
  chat: ChatRef,
  typingLabel: string | null,
): ChatIdentity => {
  const { chatId, chatType } = chat;
  const face = selectChatFace(state, chat);
  const { saved } = face;
  // The face is spread first, so that the title with its fallback replaces the face's own.
  return {
    ...face,
    title: titleOf(face, chat),
    subtitle: saved ? '' : subtitleOf(state, chat, typingLabel),
    online: chatType === 'user' && !saved && state.presence.online.get(chatId) === true,
    verified: chatType === 'bot' && state.chats.bots[chatId]?.verified === true,
  };
};
