/*
 * Makes the row that lists show for a chat. `rowSources` gathers the parts of the state that rows
 * depend on, and `chatRow` joins them for one item under its chat key. Neither keeps anything
 * between calls, so the same item and sources give an equal but new row. `changedChats` compares
 * two sets of these sources to tell which rows may differ.
 */
import { type ChatFace, chatFace, faceSources, UNNAMED_CHAT } from '@/chats/chatFace';
import { groupPreviewAuthor, type PreviewAuthor } from '@/chats/chatLabels';
import { previewLabel } from '@/chats/previewLabel';
import type { TimelineItem } from '@/chats/types';
import { chatKey, type ChatKey, type ChatType } from '@/store/chatKey';
import type { RootState } from '@/store/types';

/** A chat as lists show it. */
export interface ChatListRow extends ChatFace {
  /**
   * Tells chats apart where `chatId` can't, since a user and a group may both have id 1.
   */
  key: ChatKey;
  chatId: number;
  chatType: ChatType;
  isGroup: boolean;
  isChannel: boolean;
  isBot: boolean;
  title: string;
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
export const rowSources = (state: RootState) => {
  const { chats, unread, chatMember, drafts } = state;
  return {
    ...faceSources(state),
    items: chats.items,
    previews: chats.previews,
    unread: unread.byChat,
    mentions: unread.refsByChat,
    unreadPosts: unread.channels,
    muted: chatMember.muted,
    pinned: chatMember.pinned,
    drafts: drafts.byChat,
  };
};

export type RowSources = ReturnType<typeof rowSources>;

export const chatRow = (item: TimelineItem, sources: RowSources): ChatListRow => {
  const { id, type } = item;
  const { ownId, previews, users, unread, mentions, unreadPosts, muted, pinned, drafts } = sources;
  const key = chatKey(id, type);
  const isGroup = type === 'group';
  const isChannel = type === 'channel';
  const preview = previews.get(key);
  const face = chatFace({ chatId: id, chatType: type }, sources);
  // The title has to come after the spread face to replace its missing one; an empty title stays
  // as it is. Channels take their unread count as a number from `unreadPosts`, other chats from
  // the length of their list, so three unread messages give 3. Chats without an entry get 0, false
  // or null.
  return {
    key,
    chatId: id,
    chatType: type,
    isGroup,
    isChannel,
    isBot: type === 'bot',
    ...face,
    title: face.title ?? UNNAMED_CHAT[type],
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
