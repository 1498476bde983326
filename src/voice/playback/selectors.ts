/*
 * Derives from the store what plays after a message and whose name the player shows. The next clip
 * is searched for in the loaded chat, in the order of its ids, and built from the message's
 * attachment. The author's name is worked out from the channel, the stored message, the users and
 * finally the clip itself.
 */
import { selectChannelById, selectChannelInfo } from '@/channels/selectors';
import { audioAttachment, videoNoteAttachment } from '@/messages/attachments';
import { selectLoadedChat } from '@/messages/selectors';
import type { Message } from '@/messages/types';
import { type ChatKey, parseChatKey } from '@/store/chatKey';
import { createAppSelector } from '@/store/createAppSelector';
import type { RootState } from '@/store/types';

import type { Clip } from './clip';

/**
 * Audio wins if a message has both kinds of attachment, and null means there is nothing to play.
 * Only a video note carries a poster.
 */
const clipOf = (chatKey: ChatKey, message: Message) => {
  const file = audioAttachment(message) ?? videoNoteAttachment(message);
  if (!file) return null;
  const { type: kind, url: uri, durationMs } = file;
  const from = message.from ?? null;
  const clip = { kind, uri, durationMs, chatKey, messageId: message.id, from };
  return file.type === 'videoNote' ? { ...clip, posterUrl: file.posterUrl } : clip;
};

/** What plays when the clip of this message is over. */
export const selectNextClip = (chatKey: ChatKey, messageId: number) =>
  createAppSelector([selectLoadedChat(chatKey)], ({ ids, entities }): ReturnType<typeof clipOf> => {
    const place = ids.indexOf(messageId);
    // Without this check, an unknown message would give -1 and the search would start at the first
    // message of the chat.
    if (place < 0) return null;
    for (let i = place + 1; i < ids.length; i++) {
      const message = entities.get(ids[i])!;
      const clip = message.deletedAt ? null : clipOf(chatKey, message);
      if (clip) return clip;
    }
    return null;
  });

export const selectNextPlayableAfter = (chatKey: ChatKey, messageId: number) =>
  createAppSelector(
    [selectNextClip(chatKey, messageId)],
    (clip) => clip && { messageId: clip.messageId, kind: clip.kind },
  );

/**
 * The stored message knows its author best; the clip's own `from` serves when the message isn't
 * there or names nobody.
 */
const authorOf = ({ messages }: RootState, { chatKey, messageId, from }: Clip) => {
  const chat = chatKey && messages.byChat.get(chatKey);
  const message = messageId === undefined ? undefined : chat?.entities.get(messageId);
  return message?.from ?? from;
};

/** Whom the player names for a clip. */
export const selectNowPlayingAuthor = (state: RootState, clip: Clip) => {
  const chat = clip.chatKey && parseChatKey(clip.chatKey);
  if (chat?.chatType === 'channel') {
    const { chatId } = chat;
    const channel = selectChannelById(chatId)(state) ?? selectChannelInfo(chatId)(state);
    // An empty title counts as none here, whereas the `??` above keeps a listed channel even if
    // its title is empty.
    return channel?.title || 'Канал';
  }
  const author = authorOf(state, clip);
  // The null check keeps an unknown author from matching a user id that is missing as well.
  if (author != null && author === state.auth.userId) return 'Вы';
  const nameOf = (userId?: number | null) =>
    userId != null && state.users.entities.get(userId)?.name;
  const { authorName } = clip;
  // An empty name falls through to the next source. The other side of a private chat is a late
  // resort, because a clip there may come from someone else.
  return (
    nameOf(author) ||
    authorName ||
    (chat?.chatType === 'user' && nameOf(chat.chatId)) ||
    'Пользователь'
  );
};
