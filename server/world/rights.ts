import type { ChatRef } from '@/store/chatKey';

import type { StoredMessage } from './records';
import type { World } from './world';

/** What one person may do in a chat; the client reads it as it is. */
export const memberStatus = (world: World, viewer: number, ref: ChatRef) => {
  const { chatId, chatType } = ref;
  if (chatType === 'group') {
    const isMember = !!world.findChat(viewer, ref)?.members.has(viewer);
    const isOwner = world.groups.get(chatId)?.owner === viewer;
    return status(isMember, isOwner, isOwner, { isMember });
  }
  if (chatType === 'channel') {
    const role = world.channels.get(chatId)?.roles.get(viewer);
    const isInCharge = role === 'owner' || role === 'admin';
    return status(role !== undefined, isInCharge, isInCharge);
  }
  if (chatType === 'external-resource') {
    const channelId = world.messages.get(chatId)?.toChannel ?? 0;
    return status(!!world.channels.get(channelId)?.commentsAllowed, false, false);
  }
  const exists = chatType === 'bot' ? world.bots.has(chatId) : world.people.has(chatId);
  return status(exists, false, exists);
};

const status = (
  canSendMessages: boolean,
  canDeleteMessages: boolean,
  canManageStickyMessages: boolean,
  more: object = {},
) => ({
  canSendMessages,
  canDeleteMessages,
  canManageStickyMessages,
  errors: [] as string[],
  ...more,
});

/** Channels and comments are open to everybody; anything else only to its members. */
export const mayRead = (viewer: number, { chat }: Pick<StoredMessage, 'chat'>) =>
  chat.members.has(viewer) || chat.type === 'channel' || chat.type === 'external-resource';
