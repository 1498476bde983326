import { botDialogTitle } from '@/bots/botChat';
import {
  groupPreviewAuthor,
  isSavedChat,
  type PreviewAuthor,
  SAVED_CHAT_PRESENTATION,
} from '@/chats/chatLabels';
import type { TimelineItem } from '@/chats/types';
import { previewLabel } from '@/messages/labels';
import { chatKey, type ChatKey, type ChatType } from '@/store/chatKey';
import type { RootState } from '@/store/types';

/** A chat as lists show it. */
export interface ChatListRow {
  key: ChatKey;
  chatId: number;
  chatType: ChatType;
  isGroup: boolean;
  isChannel: boolean;
  isBot: boolean;
  /** The user's chat with themself. */
  saved: boolean;
  title: string;
  avatar?: string | null;
  /** The last message, empty when there is none. */
  preview: string;
  draftText: string | null;
  /** Only in groups. */
  previewAuthor: PreviewAuthor | null;
  /** Unix seconds. */
  previewDate: number | null;
  unreadCount: number;
  hasMentions: boolean;
  muted: boolean;
  pinned: boolean;
}

/** All that rows are made of. */
export const rowSources = ({ auth, chats, users, unread, chatMember, drafts }: RootState) => ({
  ownId: auth.userId,
  items: chats.items,
  rooms: chats.rooms,
  channels: chats.channels,
  bots: chats.bots,
  previews: chats.previews,
  users: users.entities,
  unread: unread.byChat,
  mentions: unread.refsByChat,
  unreadPosts: unread.channels,
  muted: chatMember.muted,
  pinned: chatMember.pinned,
  drafts: drafts.byChat,
});

export type RowSources = ReturnType<typeof rowSources>;

const faceOf = (
  { id, type }: TimelineItem,
  { ownId, channels, rooms, bots, users }: RowSources,
) => {
  if (type === 'channel') {
    return { title: channels[id]?.title ?? 'Канал', avatar: channels[id]?.avatar };
  }
  if (type === 'group') return { title: rooms[id]?.name ?? 'Группа', avatar: rooms[id]?.avatar };
  if (type === 'bot') {
    const bot = bots[id];
    return { title: botDialogTitle(bot?.handle, bot?.name), avatar: bot?.avatar ?? null };
  }
  if (isSavedChat(type, id, ownId)) return SAVED_CHAT_PRESENTATION;
  const user = users.get(id);
  return { title: user?.name ?? 'Пользователь', avatar: user?.avatar };
};

export const chatRow = (item: TimelineItem, sources: RowSources): ChatListRow => {
  const { id, type } = item;
  const { ownId, previews, users, unread, mentions, unreadPosts, muted, pinned, drafts } = sources;
  const key = chatKey(id, type);
  const isGroup = type === 'group';
  const isChannel = type === 'channel';
  const preview = previews.get(key);
  return {
    key,
    chatId: id,
    chatType: type,
    isGroup,
    isChannel,
    isBot: type === 'bot',
    saved: false,
    ...faceOf(item, sources),
    preview: previewLabel(preview),
    draftText: drafts[key]?.text ?? null,
    previewAuthor: isGroup ? groupPreviewAuthor(preview?.from, ownId, users) : null,
    previewDate: preview?.date ?? null,
    unreadCount: isChannel ? (unreadPosts[key] ?? 0) : (unread.get(key)?.length ?? 0),
    hasMentions: !isChannel && !!mentions[key]?.length,
    muted: !!muted[key],
    pinned: !!pinned[key],
  };
};
