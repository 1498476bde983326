import type { Attachment } from '@/messages/types';

import type { Backend } from '../backend';
import { tellSticky } from './channels';
import type { Connection } from './connections';
import { tellPinned } from './pinned';
import { resolveMedia, tell, tellCommentCount, tellUnread } from './talk';
import { goneCard } from '../world/forwards';
import type { Chat, StoredMessage } from '../world/records';
import { timelineOf } from '../world/timeline';
import { clientKey, refFor } from '../world/world';

/** Gone for these members up to the newest message, whose id it gives back. */
export const deleteChatFor = (
  { world, connections }: Backend,
  chat: Chat,
  members: Iterable<number>,
  device: Connection,
) => {
  const mid = chat.messages.at(-1)?.id;
  for (const member of members) {
    if (mid) chat.deletedUpTo.set(member, mid);
    const key = clientKey(chat, member);
    const person = world.people.get(member);
    person?.muted.delete(key);
    person?.pinned.delete(key);
    person?.drafts.delete(key);
    const data = { ...refFor(chat, member), mid };
    connections.push(member, { type: 'chatWasDeleted', data }, device);
  }
  return mid;
};

export const deleteMessage = (backend: Backend, message: StoredMessage) => {
  const { world } = backend;
  const { chat, id } = message;
  const wasNewest = chat.messages.at(-1) === message;
  world.remove(message);
  tell(backend, chat, 'messageWasDeleted', { messageId: id });
  if (wasNewest) tellPlace(backend, chat);
  if (chat.sticky.includes(id)) {
    chat.sticky = chat.sticky.filter((pinned) => pinned !== id);
    tellPinned(backend, chat);
  }
  if (chat.type === 'external-resource') tellCommentCount(backend, chat);
  if (chat.type === 'channel') withdrawCards(backend, id);
  const channel = chat.type === 'channel' && world.channels.get(chat.id);
  if (!channel) return;
  // Clients only count unread posts, so they can't tell by themselves that one of those went.
  tellUnread(backend, message, chat.members, { unread: false });
  if (channel.stickyPostId === id) {
    channel.stickyPostId = null;
    tellSticky(backend, channel, chat);
  }
};

/** Where a deleted post or story was shared, nobody finds it any more. */
const withdrawCards = (backend: Backend, postId: number) => {
  const isOfPost = (item: Attachment) => item.type === 'post' && item.post.id === postId;
  for (const message of backend.world.messages.values()) {
    const { attachments = [] } = message;
    if (!attachments.some(isOfPost)) continue;
    const left = attachments.map((item) => (isOfPost(item) ? goneCard(postId) : item));
    resolveMedia(backend, message, left);
  }
};

/** Gone for one member, who has reported it; the device that did so learns it from its answer. */
export const hideMessage = (
  backend: Backend,
  { chat, id }: StoredMessage,
  userId: number,
  device: Connection,
) => {
  const hidden = chat.hiddenFrom.get(userId) ?? new Set();
  chat.hiddenFrom.set(userId, hidden.add(id));
  const data = { ...refFor(chat, userId), messageId: id };
  backend.connections.push(userId, { type: 'messageWasDeleted', data }, device);
  if (chat.messages.at(-1)?.id === id) tellPlace(backend, chat, [userId]);
};

/** Without its newest message, a chat moves down to where the one before puts it. */
const tellPlace = (
  { world, connections }: Backend,
  chat: Chat,
  members: Iterable<number> = chat.members,
) => {
  for (const member of members) {
    const { items } = timelineOf(world, member, [chat]);
    if (items.length) connections.push(member, { type: 'sorts', data: items });
  }
};
