import { exactly, flag, id, listOf, Malformed, oneOf, optional, record, where } from '../check';
import { chatFields, refusal, sessionRequest } from './request';
import { deleteChatFor } from '../live/deletion';
import { tellPinned } from '../live/pinned';
import { tellTyping } from '../live/talk';
import { stickyFor } from '../world/pages';
import { mayRead, memberStatus } from '../world/rights';
import { timelinePages } from '../world/timeline';
import { unreadSnapshot } from '../world/unread';
import { conversationKey } from '../world/world';

/** The first page answers the request; the others follow as events, unless the client holds them. */
const FIRST_PAGE = 25;
const FURTHER_PAGE = 200;

const MOST_DELETED_CHATS = 500;

const stickyChange = where(
  record({ add: optional(id), remove: optional(id) }),
  ({ add, remove }) => !add === !remove && 'add or remove, one of them',
);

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
    ({ noPrefetch }, { backend: { habits, world }, connection, person }) => {
      const [first, ...further] = timelinePages(world, person.id, {
        first: FIRST_PAGE,
        further: FURTHER_PAGE,
        withRemoved: habits.has('deleted'),
      });
      if (!noPrefetch) {
        for (const page of further) connection.push({ type: 'groupsAndContacts', data: page });
      }
      if (!habits.has('brief')) return first;
      return habits.toldChats.withoutHeld(first, {
        device: `${connection.uuid} ${person.id}`,
        hasList: noPrefetch,
        lastOrderIn: ({ id: chatId, type: chatType }) =>
          world.findChat(person.id, { chatId, chatType })!.newestOrder,
      });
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

  getChat: sessionRequest({ data: record(chatFields) }, ({ data }, { backend, person }) => {
    const chat = backend.world.findChat(person.id, data);
    if (chat && !mayRead(backend.world, person.id, { chat })) return refusal('FORBIDDEN');
    return { status: true, data: { stickyMessageIds: chat ? stickyFor(chat, person.id) : [] } };
  }),

  updateChat: sessionRequest(
    { data: record({ ...chatFields, sticky: stickyChange }) },
    ({ data: { sticky, ...ref } }, { backend, connection, person }) => {
      const chat = backend.world.findChat(person.id, ref);
      if (!chat || !memberStatus(backend.world, person.id, ref).canManageStickyMessages) {
        return refusal('FORBIDDEN');
      }
      const { add, remove } = sticky;
      if (add && backend.world.messages.get(add)?.chat !== chat) return refusal('NOT_FOUND');
      chat.sticky = chat.sticky.filter((messageId) => messageId !== remove);
      if (add && !chat.sticky.includes(add)) chat.sticky.push(add);
      tellPinned(backend, chat, connection);
      return { status: true };
    },
  ),

  deleteChat: sessionRequest(
    { ...deletableChat, forBoth: optional(exactly(true)) },
    ({ forBoth, ...ref }, { backend, connection, person }) => {
      if (forBoth && ref.chatType === 'bot') throw new Malformed('forBoth is not for bots');
      const chat = backend.world.findChat(person.id, ref);
      if (!chat) return refusal('CHAT_NOT_FOUND');
      const mid = deleteChatFor(backend, chat, forBoth ? chat.members : [person.id], connection);
      return { status: true, mid, forBothApplied: forBoth };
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
    if (ref.chatType === 'user' && ref.chatId === person.id) {
      throw new Malformed('chatId is the typist');
    }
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
