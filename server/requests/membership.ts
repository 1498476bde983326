/** What people set for themselves in their chats, and what they may do there. */
import { chatKey, type ChatKey, type ChatRef } from '@/store/chatKey';

import { flag, id, listOf, oneOf, optional, record, where } from '../check';
import { chatFields, refusal, sessionRequest } from './request';
import { setBlocked } from '../live/blocking';
import { memberStatus } from '../world/rights';
import { unreadSnapshot } from '../world/unread';

/** Comment threads can be neither muted nor pinned. */
const listedChat = record({ chatId: id, chatType: oneOf('user', 'group', 'channel', 'bot') });

const chatList = listOf(listedChat, 1);

const marked = (chats: ChatRef[], keys: Set<ChatKey>) =>
  chats.filter(({ chatId, chatType }) => keys.has(chatKey(chatId, chatType)));

const mark = (keys: Set<ChatKey>, key: ChatKey, on: boolean) =>
  on ? keys.add(key) : keys.delete(key);

const oneSetting = where(
  record({ disableNotifications: optional(flag), pinned: optional(flag) }),
  (settings) => Object.keys(settings).length !== 1 && 'disableNotifications or pinned, one of them',
);

const blocking = (blocked: boolean) =>
  sessionRequest({ userId: id }, ({ userId }, { backend, person }) =>
    setBlocked(backend, person.id, userId, blocked) ? { status: true } : refusal('NOT_FOUND'),
  );

export const membershipRequests = {
  getMutedChats: sessionRequest({ chats: chatList }, ({ chats }, { person }) =>
    marked(chats, person.muted),
  ),

  getPinnedChats: sessionRequest({ chats: chatList }, ({ chats }, { person }) =>
    marked(chats, person.pinned),
  ),

  updateChatMemberSettings: sessionRequest(
    { ...chatFields, settings: oneSetting },
    ({ chatId, chatType, settings }, { backend, connection, person }) => {
      const { connections, world } = backend;
      const key = chatKey(chatId, chatType);
      const { disableNotifications, pinned } = settings;
      if (pinned !== undefined) mark(person.pinned, key, pinned);
      const data = { chatId, chatType, settings };
      connections.push(person.id, { type: 'updateChatMemberSettingsHappened', data }, connection);
      if (disableNotifications !== undefined) {
        mark(person.muted, key, disableNotifications);
        // Muted chats don't count among the unread ones.
        connections.push(person.id, { type: 'unread', data: unreadSnapshot(world, person) });
      }
      return { status: true };
    },
  ),

  getChatMemberSettings: sessionRequest(chatFields, ({ chatId, chatType }, { person }) => ({
    disableNotifications: person.muted.has(chatKey(chatId, chatType)),
  })),

  getChatMemberStatus: sessionRequest(chatFields, (ref, { backend: { world }, person }) =>
    memberStatus(world, person.id, ref),
  ),

  blockUser: blocking(true),
  unBlockUser: blocking(false),
};
