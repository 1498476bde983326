import { chatKey, type ChatKey, type ChatRef } from '@/store/chatKey';

import { tellTyping } from '../live/talk';
import { memberStatus } from '../world/rights';
import { timelinePages } from '../world/timeline';
import { unreadSnapshot } from '../world/unread';
import { clientKey, conversationKey, refFor } from '../world/world';
import { exactly, flag, id, listOf, oneOf, optional, record, where } from './check';
import { chatFields, refusal, sessionRequest } from './request';

/** The first page answers the request; the others follow as events, unless the client holds them. */
const FIRST_PAGE = 25;
const FURTHER_PAGE = 200;

const MOST_DELETED_CHATS = 500;

const chatList = listOf(record(chatFields));

const marked = (chats: ChatRef[], keys: Set<ChatKey>) =>
  chats.filter(({ chatId, chatType }) => keys.has(chatKey(chatId, chatType)));

const mark = (keys: Set<ChatKey>, key: ChatKey, on: boolean) =>
  on ? keys.add(key) : keys.delete(key);

const deletableChat = { chatId: id, chatType: oneOf('user', 'bot') };

export const chatRequests = {
  getGroupsAndContacts: sessionRequest(
    {
      withChannels: exactly(true),
      withBots: exactly(true),
      noGroupUsers: exactly(true),
      noGroupMembers: exactly(true),
      noPublic: exactly(0),
      noPrefetch: flag,
    },
    ({ noPrefetch }, { backend: { world }, connection, person }) => {
      const [first, ...further] = timelinePages(world, person.id, FIRST_PAGE, FURTHER_PAGE);
      if (!noPrefetch) {
        for (const page of further) connection.push({ type: 'groupsAndContacts', data: page });
      }
      return first;
    },
  ),

  getUnread: sessionRequest({}, (_, { backend: { world }, person }) =>
    unreadSnapshot(world, person),
  ),

  /** Only ever asks whether the account is served at all. */
  getChats: sessionRequest({ chats: listOf(record({}), 0, 0) }, () => ({
    status: true,
    chats: [],
  })),

  getMutedChats: sessionRequest({ chats: chatList }, ({ chats }, { person }) =>
    marked(chats, person.muted),
  ),

  getPinnedChats: sessionRequest({ chats: chatList }, ({ chats }, { person }) =>
    marked(chats, person.pinned),
  ),

  updateChatMemberSettings: sessionRequest(
    {
      ...chatFields,
      settings: where(
        record({ disableNotifications: optional(flag), pinned: optional(flag) }),
        (settings) =>
          Object.keys(settings).length !== 1 && 'disableNotifications or pinned, one of them',
      ),
    },
    ({ chatId, chatType, settings }, { backend, connection, person }) => {
      const key = chatKey(chatId, chatType);
      const { disableNotifications, pinned } = settings;
      if (disableNotifications !== undefined) mark(person.muted, key, disableNotifications);
      if (pinned !== undefined) mark(person.pinned, key, pinned);
      backend.connections.push(
        person.id,
        { type: 'updateChatMemberSettingsHappened', data: { chatId, chatType, settings } },
        connection,
      );
      return { status: true };
    },
  ),

  getChatMemberStatus: sessionRequest(chatFields, (ref, { backend: { world }, person }) =>
    memberStatus(world, person.id, ref),
  ),

  deleteChat: sessionRequest(
    { ...deletableChat, forBoth: optional(exactly(true)) },
    (ref, { backend, connection, person }) => {
      const chat = backend.world.findChat(person.id, ref);
      const mid = chat?.messages.at(-1)?.id;
      if (!chat || !mid) return refusal('CHAT_NOT_FOUND');
      const forgetting = ref.forBoth ? chat.members : [person.id];
      for (const member of forgetting) {
        chat.deletedUpTo.set(member, mid);
        const owner = backend.world.people.get(member);
        owner?.muted.delete(clientKey(chat, member));
        owner?.pinned.delete(clientKey(chat, member));
        const data = { ...refFor(chat, member), mid };
        backend.connections.push(member, { type: 'chatWasDeleted', data }, connection);
      }
      return { status: true, mid, forBothApplied: ref.forBoth };
    },
  ),

  getDeletedChats: sessionRequest(
    {
      chats: listOf(record(deletableChat), 1, MOST_DELETED_CHATS),
    },
    ({ chats }, { backend: { world }, person }) => ({
      status: true,
      chats: chats.flatMap((ref) => {
        const chat = world.findChat(person.id, ref);
        const mid = chat?.deletedUpTo.get(person.id);
        // Hidden until somebody writes there again.
        return chat && mid ? [{ ...ref, mid, hidden: (chat.messages.at(-1)?.id ?? 0) <= mid }] : [];
      }),
    }),
  ),

  typing: sessionRequest(chatFields, (ref, { backend, person }) => {
    const chat = backend.world.findChat(person.id, ref);
    if (chat) tellTyping(backend, chat, person.id);
  }),

  subscribeChats: sessionRequest(
    {
      data: record({ list: listOf(record({ chatId: id, chatType: oneOf('user', 'group') }), 1) }),
    },
    ({ data }, { connection, person }) => {
      for (const ref of data.list) connection.typingIn.add(conversationKey(person.id, ref));
    },
  ),

  subscribeRoom: sessionRequest(chatFields, (ref, { connection, person }) => {
    connection.rooms.add(conversationKey(person.id, ref));
  }),

  unsubscribeRoom: sessionRequest(
    { chatId: id, chatType: oneOf('channel', 'bot', 'external-resource') },
    (ref, { connection, person }) => {
      connection.rooms.delete(conversationKey(person.id, ref));
    },
  ),
};
