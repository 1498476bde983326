import type { ChatRef } from '@/store/chatKey';

import type { Channel, Chat, Group } from './records';
import { isStory, mayWatch } from './stories';
import type { World } from './world';

export const managesGroup = (group: Group | undefined, userId: number) =>
  group?.owner === userId || !!group?.admins.has(userId);

export const managesChannel = (channel: Channel | undefined, userId: number) => {
  const role = channel?.roles.get(userId);
  return role === 'owner' || role === 'admin';
};

/** What one person may do in a chat; the client reads it as it is. */
export const memberStatus = (world: World, viewer: number, ref: ChatRef) => {
  const { chatId, chatType } = ref;
  if (chatType === 'group') {
    const isMember = !!world.findChat(viewer, ref)?.members.has(viewer);
    const isInCharge = isMember && managesGroup(world.groups.get(chatId), viewer);
    return status(isMember, isInCharge, isInCharge, { isMember });
  }
  if (chatType === 'channel') {
    const channel = world.channels.get(chatId);
    const isInCharge = managesChannel(channel, viewer);
    return status(!!channel?.roles.has(viewer), isInCharge, isInCharge);
  }
  if (chatType === 'external-resource') {
    const post = world.messages.get(chatId);
    if (post && isStory(world, post)) {
      return status(mayWatch(world, viewer, post), post.from === viewer, false);
    }
    const channel = world.channels.get(post?.toChannel ?? 0);
    // Even moderators, who can't touch the posts of others, delete any comment.
    return status(!!channel?.commentsAllowed, !!channel?.roles.has(viewer), false);
  }
  if (chatType === 'bot') {
    const exists = world.bots.has(chatId);
    return status(exists, false, exists);
  }
  const exists = world.hasAccount(chatId);
  const errors = faultsBetween(world, viewer, chatId);
  return status(exists && !errors.length, false, exists, { errors });
};

const faultsBetween = (world: World, viewer: number, other: number) => {
  const blockedBy = world.findChat(viewer, { chatId: other, chatType: 'user' })?.blockedBy;
  const errors: string[] = [];
  if (blockedBy?.has(viewer)) errors.push('BLOCKED_BY_CURRENT_USER');
  if (blockedBy?.has(other)) errors.push('BLOCKED_BY_OPPONENT');
  if (world.people.get(other)?.phoneConfirmed === false) {
    errors.push('OPPONENT_PHONE_NUMBER_NOT_VERIFIED');
  }
  return errors;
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

/**
 * Channels are open to everybody, stories to their audience, and comments to whoever may read the post; anything
 * else only to its members. Without an `id` it is about the whole chat.
 */
export const mayRead = (
  world: World,
  viewer: number,
  { chat, id = 0 }: { chat: Chat; id?: number },
): boolean => {
  if (chat.members.has(viewer)) return true;
  if (chat.type === 'channel') {
    const story = !world.channels.has(chat.id) && world.messages.get(id);
    return world.channels.has(chat.id) || (!!story && mayWatch(world, viewer, story));
  }
  const post = chat.type === 'external-resource' && world.messages.get(chat.id);
  return !!post && mayRead(world, viewer, post);
};
