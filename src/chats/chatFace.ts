/*
 * Works out a chat's title and picture from the store. faceSources gathers the parts of the state
 * that are needed, and chatFace tests for the chat with oneself before it looks up a record by
 * type. selectChatFace joins the two for callers that hold the whole state.
 */
import { botDialogTitle } from '@/bots/labels';
import type { UserMap } from '@/people/mergeUsers';
import type { ChatRef, ChatType } from '@/store/chatKey';
import type { RootState } from '@/store/types';

import { isSavedChat, SAVED_CHAT_PRESENTATION } from './chatLabels';

/** What a chat is called and looks like, wherever it appears. */
export interface ChatFace {
  /** Nothing while it isn't known: `UNNAMED_CHAT` stands in for it where there must be one. */
  title?: string | null;
  avatar?: string | null;
  /** The user's chat with themself. */
  saved: boolean;
}

/**
 * The Record over ChatType makes the compiler demand a name for a newly added type.
 */
export const UNNAMED_CHAT: Readonly<Record<ChatType, string>> = {
  user: 'Пользователь',
  group: 'Группа',
  channel: 'Канал',
  bot: 'Бот',
  'external-resource': 'Комментарии',
};

interface FaceSources extends Pick<RootState['chats'], 'rooms' | 'channels' | 'bots'> {
  ownId: number | null;
  users: UserMap;
}

export const faceSources = ({ auth, chats, users }: RootState): FaceSources => ({
  ownId: auth.userId,
  rooms: chats.rooms,
  channels: chats.channels,
  bots: chats.bots,
  users: users.entities,
});

/**
 * A record that isn't loaded leaves its picture undefined instead of throwing. Comments have no
 * record here, so they get neither title nor picture.
 */
const recordOf = ({ chatId, chatType }: ChatRef, { rooms, channels, bots, users }: FaceSources) => {
  switch (chatType) {
    case 'user':
      return { title: users.get(chatId)?.name, avatar: users.get(chatId)?.avatar };
    case 'group':
      return { title: rooms[chatId]?.name, avatar: rooms[chatId]?.avatar };
    case 'channel':
      return { title: channels[chatId]?.title, avatar: channels[chatId]?.avatar };
    case 'bot': {
      const bot = bots[chatId];
      return { title: botDialogTitle(bot?.handle, bot?.name), avatar: bot?.avatar };
    }
    case 'external-resource':
      return {};
  }
};

/**
 * The saved chat yields one shared constant, any other chat a new object on each call, so results
 * have to be compared by their fields and not by reference.
 */
export const chatFace = (chat: ChatRef, sources: FaceSources): ChatFace =>
  isSavedChat(chat.chatType, chat.chatId, sources.ownId)
    ? SAVED_CHAT_PRESENTATION
    : { saved: false, ...recordOf(chat, sources) };

export const selectChatFace = (state: RootState, chat: ChatRef) =>
  chatFace(chat, faceSources(state));
