/** One server event of each type, and what it changes for Anna. `filledStore` is her phone before it. */
import { callsActions } from '@/calls/slice';
import { channelsActions } from '@/channels/slice';
import { chatsActions } from '@/chats/slice';
import { typingActions } from '@/chats/typing/slice';
import { unreadActions } from '@/chats/unread/slice';
import { scheduledActions } from '@/messages/scheduled/slice';
import { messagesActions } from '@/messages/slice';
import { usersActions } from '@/people/slice';
import { authActions } from '@/session/slice';
import type { ServerEvent } from '@/store/onEvent';
import { createStore } from '@/store/store';
import type { RootState } from '@/store/types';

/**
 * The ids differ across users, group, channel and bot, so a lookup under the wrong kind of key
 * can't find a chat by luck.
 */
export const [ANNA, ILYA, VERA, GROUP, CHANNEL, BOT] = [1, 2, 3, 50, 60, 70];
/**
 * Whole seconds, taken once when the module loads, so the store and the samples share one moment.
 * Fields that hold milliseconds use `NOW * 1000`.
 */
export const NOW = Math.floor(Date.now() / 1000);

/**
 * The id also sets the date, so a higher id is later: 100 gives `NOW - 400` and 101 gives `NOW -
 * 399`.
 */
const said = (id: number, text: string) => ({
  id,
  from: ILYA,
  date: NOW - 500 + id,
  text,
  unread: 1,
});

/** Anna's, with a loaded chat with Ilya, whose last message is unread. */
export const filledStore = () => {
  const store = createStore();
  const { dispatch } = store;
  // `sessionRevoked` expects this very token to survive, and `extendToken` expects another in its
  // place.
  dispatch(authActions.tokenReceived({ jwt: 'token', userId: ANNA }));
  dispatch(
    usersActions.upsertMany([
      { id: ILYA, name: 'Илья' },
      { id: VERA, name: 'Вера' },
    ]),
  );
  // The orders put the group first and Ilya last. `sorts` relies on this when it lifts him to the
  // top, and `groupsAndContacts` counts these four chats plus its new one.
  dispatch(
    chatsActions.addTimeline({
      items: [
        { id: GROUP, type: 'group', order: NOW - 100 },
        { id: CHANNEL, type: 'channel', order: NOW - 200 },
        { id: BOT, type: 'bot', order: NOW - 300 },
        { id: ILYA, type: 'user', order: NOW - 400 },
      ],
      rooms: { [GROUP]: { id: GROUP, name: 'Дача' } },
      channels: { [CHANNEL]: { id: CHANNEL, title: 'Погода' } },
      bots: { [BOT]: { id: BOT, name: 'Почтальон', handle: 'post_bot' } },
      users: { [ILYA]: { message: said(101, 'Ты где?') } },
    }),
  );
  // Vera is left out on purpose of the samples: `chatMemberStatus` and `groupUsers` both expect
  // her to be added after these two.
  dispatch(chatsActions.appendMembers({ roomId: GROUP, userIds: [ANNA, ILYA] }));
  // Channels are held in two slices, the chat list's and this one. `editChannelHappened` reads a
  // field from each, so both need the channel beforehand.
  dispatch(
    channelsActions.setChannels([
      { id: CHANNEL, title: 'Погода', description: '', avatar: '', stickyPostId: null, role: null },
    ]),
  );
  // Two messages are needed: when 101 is deleted, the chat's preview has to fall back to the text
  // of 100.
  const messages = [said(100, 'Привет'), said(101, 'Ты где?')];
  dispatch(messagesActions.historyLoaded({ chatKey: `user:${ILYA}`, messages, hasMore: true }));
  dispatch(unreadActions.setAll({ items: { [ILYA]: [101] }, total: 1 }));
  dispatch(typingActions.setTyping({ chatKey: `user:${ILYA}`, userId: ILYA }));
  // Both scheduled samples name this message by its id 5 alone, so the text in the banner of the
  // sent one has to come from here.
  dispatch(
    scheduledActions.upsertMany([
      { id: 5, chatId: ILYA, chatType: 'user', scheduleDate: NOW, text: 'С днём рождения!' },
    ]),
  );
  return store;
};

/** Anna rings Ilya. */
export const placedCall = callsActions.outgoingStarted({
  callId: 'call',
  seq: 1,
  media: 'audio',
  chatId: ILYA,
  chatType: 'user',
  alreadyActive: false,
  grant: null,
});

/**
 * A sample is checked by running `shows` on the state after the event and comparing the result
 * with `becomes`.
 */
interface Sample {
  /**
   * The type is left out because the sample's key in `SAMPLES` gives it.
   */
  event: Omit<ServerEvent, 'type'>;
  /** What the event changes, and what it is afterwards. */
  shows: (state: RootState) => unknown;
  /**
   * Besides plain values this may hold a matcher, such as the `expect.objectContaining` of
   * `messageWasReacted`.
   */
  becomes: unknown;
  /** The request that follows. */
  asks?: string;
}

/**
 * Spread into event data to name a chat. The store names the same chat by one string, `user:2`
 * here and `group:50` for the next.
 */
const ilya = { chatId: ILYA, chatType: 'user' };
const group = { chatId: GROUP, chatType: 'group' };
/**
 * The same call as `placedCall`, whose `seq` is 1; the number 2 makes these events follow it. The
 * notices expected below carry this 2 as well.
 */
const fact = { callId: 'call', seq: 2 };

/**
 * Undefined once the chat's messages are gone, which `chatWasDeleted` counts on.
 */
const chatWithIlya = ({ messages }: RootState) => messages.byChat.get(`user:${ILYA}`)?.entities;
/**
 * A chat with nothing unread has no entry at all, so the samples expect undefined and not an empty
 * list.
 */
const unreadOf = ({ unread }: RootState) => unread.byChat.get(`user:${ILYA}`);
/**
 * Null when there is no call. An ended call is still here, with its phase and reason.
 */
const currentCall = ({ calls }: RootState) => calls.current;
const banner = ({ inAppNotify }: RootState) => inAppNotify.current;

/**
 * Keyed by the server's event type. The samples are written for the state of `filledStore`; those
 * that read `currentCall` also need `placedCall` dispatched on it first, or there is no call with
 * the id `call` to change.
 */
export const SAMPLES: Record<string, Sample> = {
  start: {
    event: { data: { userId: ANNA, role: 'user' } },
    shows: ({ auth }) => [auth.phase, auth.role],
    becomes: ['authenticated', 'user'],
  },
  extendToken: {
    event: { token: `head.${btoa(JSON.stringify({ user: ANNA }))}.sign` },
    // Five characters are enough to tell the tokens apart: the old one gives `token`, the new one
    // `head.`, and the encoded middle needn't be repeated.
    shows: ({ auth }) => auth.jwt?.slice(0, 5),
    becomes: 'head.',
    asks: 'setToken',
  },
  sessionRevoked: {
    event: { data: { uuid: 'another device' } },
    // The session that ended belongs to another device, so Anna's token has to stay as it was.
    shows: ({ auth }) => auth.jwt,
    becomes: 'token',
  },
  entryDenied: { event: {}, shows: ({ auth }) => auth.phase, becomes: 'inviteRequired' },
  phoneRequired: { event: {}, shows: ({ auth }) => auth.phase, becomes: 'phoneRequired' },

  message: {
    event: {
      data: {
        ...group,
        message: {
          id: 200,
          from: 4,
          date: NOW,
          order: NOW,
          text: 'Шашлык &amp; баня',
          unread: 1,
          mentions: [{ userId: ANNA, offset: 0, length: 6 }],
          entities: [{ type: 'bold', offset: 0, length: 6 }],
          attachments: [{ type: 'image', url: '//photos/1.jpg', width: 800, height: 600 }],
          media: [{ type: 'image' }],
        },
        users: { 4: { id: 4, name: 'Олег', avatar: null } },
      },
    },
    // One message touches five places: the chat's messages, the list's order, the preview, the
    // unread ids and the banner. The sender, 4, isn't in the store before, so his name comes from
    // the event's `users`. The preview keeps a count for each kind of media, here one image, and
    // `&amp;` stays undecoded in both texts.
    shows: (state) => [
      state.messages.byChat.get(`group:${GROUP}`)?.ids,
      state.chats.items.toArray(1)[0].id,
      state.chats.previews.get(`group:${GROUP}`),
      state.unread.byChat.get(`group:${GROUP}`),
      banner(state),
    ],
    becomes: [
      [200],
      GROUP,
      { id: 200, from: 4, date: NOW, text: 'Шашлык &amp; баня', media: { image: 1 } },
      [200],
      {
        id: 200,
        ...group,
        fromId: 4,
        fromName: 'Олег',
        avatarUrl: null,
        text: 'Шашлык &amp; баня',
      },
    ],
  },
  messageWasEdited: {
    event: { data: { ...ilya, messageId: 101, text: 'Ты где? Жду', updatedAt: NOW } },
    // Message 101 is the chat's last, so the edit has to reach the preview as well as the message.
    shows: (state) => [
      chatWithIlya(state)?.get(101)?.text,
      state.chats.previews.get(`user:${ILYA}`)?.text,
    ],
    becomes: ['Ты где? Жду', 'Ты где? Жду'],
  },
  messageWasDeleted: {
    event: { data: { ...ilya, messageId: 101 } },
    // Three things follow from losing the last message: 100 alone is left, the unread entry goes
    // with its only id, and the preview shows the text of 100.
    shows: (state) => [
      chatWithIlya(state)?.keys(),
      unreadOf(state),
      state.chats.previews.get(`user:${ILYA}`)?.text,
    ],
    becomes: [[100], undefined, 'Привет'],
  },
  messageWasReacted: {
    event: { data: { messageId: 101, reactions: { like: 2 }, reactionsOrder: ['like'] } },
    // The event names no chat, only the message, yet the change must land in Ilya's chat. The
    // matcher leaves the message's other fields out of the comparison.
    shows: (state) => chatWithIlya(state)?.get(101),
    becomes: expect.objectContaining({ reactions: { like: 2 }, reactionsOrder: ['like'] }),
  },
  messageAttachmentHappened: {
    event: { data: { messageId: 101, attachments: [{ type: 'video', url: '//videos/1.mp4' }] } },
    shows: (state) => chatWithIlya(state)?.get(101)?.attachments,
    becomes: [{ type: 'video', url: '//videos/1.mp4' }],
  },
  readmark: {
    event: { data: [100, 101] },
    // The data is a bare list of message ids without a chat. Message 101 goes from unread 1 to 0
    // and the chat's unread entry disappears.
    shows: (state) => [chatWithIlya(state)?.get(101)?.unread, unreadOf(state)],
    becomes: [0, undefined],
  },
  draft: {
    event: { data: { ...ilya, text: 'Еду', date: NOW * 1000 } },
    // A draft's date is in milliseconds, unlike a message's, and is stored as it came.
    shows: ({ drafts }) => drafts.byChat[`user:${ILYA}`],
    becomes: { text: 'Еду', date: NOW * 1000 },
  },
  scheduledMessageSent: {
    event: { data: { ...ilya, scheduledId: 5 } },
    // The sent message leaves the list and a banner tells of it. The banner's id is the scheduled
    // id negated, 5 to -5, which keeps it apart from the positive ids of messages.
    shows: (state) => [state.scheduled.items, banner(state)],
    becomes: [
      {},
      {
        id: -5,
        ...ilya,
        fromName: 'Отложенное сообщение отправлено',
        avatarUrl: null,
        text: 'С днём рождения!',
        icon: 'clock',
      },
    ],
  },
  scheduledMessageFailed: {
    event: { data: { ...ilya, scheduledId: 5, reason: 'SEND_REFUSED' } },
    // The reason's code has to reach the user as a sentence, not as `SEND_REFUSED`.
    shows: (state) => [state.scheduled.items, banner(state)?.text],
    becomes: [{}, 'Больше нет прав писать в этот чат — сообщение снято'],
  },

  unread: {
    event: { data: { total: 2, items: { [VERA]: [7, 8] }, channelsUnread: { [CHANNEL]: 3 } } },
    // The counts are replaced, not merged: Ilya's unread 101 is gone because the event doesn't
    // list him. Bare ids become chat keys, 3 to `user:3` and 60 to `channel:60`.
    shows: ({ unread }) => [unread.byChat.entries(), unread.channels],
    becomes: [[[`user:${VERA}`, [7, 8]]], { [`channel:${CHANNEL}`]: 3 }],
  },
  unreadUpdate: {
    event: {
      data: {
        messages: [
          { ...ilya, id: 101, unread: false },
          { ...ilya, id: 102, unread: true, hasRef: true },
        ],
      },
    },
    // Here the change is merged message by message: 101 is taken out and 102 put in, so `[101]`
    // becomes `[102]`. `hasRef` also enters 102 among the chat's refs.
    shows: (state) => [unreadOf(state), state.unread.refsByChat[`user:${ILYA}`]],
    becomes: [[102], [102]],
  },
  sorts: {
    event: { data: [{ id: ILYA, type: 'user', order: NOW }] },
    // Ilya's order rises from `NOW - 400`, the lowest, to `NOW`, above the group's `NOW - 100`.
    shows: ({ chats }) => chats.items.toArray(1)[0].id,
    becomes: ILYA,
  },
  groupsAndContacts: {
    event: {
      data: {
        items: [{ id: 51, type: 'group', order: NOW }],
        groups: {
          51: {
            id: 51,
            name: 'Гараж',
            message: { id: 300, date: NOW, from: VERA, text: 'Ключ у меня' },
          },
        },
        users: { [VERA]: { id: VERA, name: 'Вера П.' } },
        channels: { [CHANNEL]: { id: CHANNEL, title: 'Погода', unread: 2 } },
        bots: {},
      },
    },
    // The four chats stay and group 51 makes five. The same event renames Vera, already known, and
    // carries the channel's unread count into the unread slice.
    shows: ({ chats, users, unread }) => [
      chats.items.size,
      chats.rooms[51]?.name,
      chats.previews.get('group:51')?.text,
      users.entities.get(VERA)?.name,
      unread.channels[`channel:${CHANNEL}`],
    ],
    becomes: [5, 'Гараж', 'Ключ у меня', 'Вера П.', 2],
  },
  chatUpdated: {
    event: { data: { ...group, data: { stickyMessageIds: [12, 11] } } },
    shows: ({ chats }) => chats.sticky[`group:${GROUP}`],
    becomes: [12, 11],
  },
  chatWasDeleted: {
    event: { data: { ...ilya, mid: 101 } },
    shows: (state) => [state.chats.items.get(`user:${ILYA}`), chatWithIlya(state)],
    becomes: [undefined, undefined],
  },
  chatMemberStatus: {
    event: { data: { ...group, userId: VERA, status: { isMember: true } } },
    // The event brings no total, so the count is asked for separately.
    shows: ({ chats }) => chats.members[GROUP],
    becomes: [ANNA, ILYA, VERA],
    asks: 'getChatMemberCount',
  },
  updateChatMemberSettingsHappened: {
    event: { data: { ...group, settings: { disableNotifications: true, pinned: true } } },
    // `disableNotifications` is stored under the name `muted`; both flags are kept by chat key.
    shows: ({ chatMember }) => [chatMember.muted, chatMember.pinned],
    becomes: [{ [`group:${GROUP}`]: true }, { [`group:${GROUP}`]: true }],
  },
  typing: {
    event: { userId: VERA, chatId: ANNA, chatType: 'user' },
    // In a private chat `chatId` is the receiver, Anna, so the typing belongs under the sender's
    // key, `user:3`. `Object.keys` gives strings, hence the id as text.
    shows: ({ typing }) => Object.keys(typing.byChat[`user:${VERA}`] ?? {}),
    becomes: [`${VERA}`],
  },

  online: {
    event: { data: { userId: ILYA, status: 1, lastSeen: NOW } },
    shows: ({ presence }) => [presence.online.get(ILYA), presence.lastSeen.get(ILYA)],
    becomes: [true, NOW],
  },
  blockUserHappened: {
    event: { data: { userId: ILYA } },
    // Both sides are null, so the state plays no part: what counts is the request that follows.
    // The next two samples work the same way.
    shows: () => null,
    becomes: null,
    asks: 'getChatMemberStatus',
  },
  unBlockUserHappened: {
    event: { data: { userId: ILYA } },
    shows: () => null,
    becomes: null,
    asks: 'getChatMemberStatus',
  },
  changeUserProfileHappened: {
    event: { data: { user: { id: ILYA } } },
    shows: () => null,
    becomes: null,
    asks: 'getUsers',
  },
  groupUsers: {
    event: { data: [{ id: VERA, name: 'Вера' }], roomId: GROUP, total: 3, hasMore: false },
    // `roomId`, `total` and `hasMore` stand beside `data`, not in it. The page holds Vera alone
    // and is added to the members already loaded.
    shows: ({ chats }) => [
      chats.members[GROUP],
      chats.memberCounts[GROUP],
      chats.membersHasMore[GROUP],
    ],
    becomes: [[ANNA, ILYA, VERA], 3, false],
  },
  renameRoomHappened: {
    event: { data: { room: { id: GROUP, name: 'Дача у озера' } } },
    shows: ({ chats }) => chats.rooms[GROUP]?.name,
    becomes: 'Дача у озера',
  },
  changeRoomAvatarHappened: {
    event: { data: { room: { id: GROUP, avatar: '//photos/2.jpg' } } },
    shows: ({ chats }) => chats.rooms[GROUP]?.avatar,
    becomes: '//photos/2.jpg',
  },
  deleteRoomAvatarHappened: {
    event: { data: { room: { id: GROUP } } },
    // The event's room has no avatar, and the store has to hold an empty string for it, not
    // undefined as before.
    shows: ({ chats }) => chats.rooms[GROUP]?.avatar,
    becomes: '',
  },

  editChannelHappened: {
    event: {
      data: {
        channel: {
          id: CHANNEL,
          title: 'Погода и мы',
          description: 'Каждое утро',
          avatar: '',
          commentsAllowed: false,
        },
      },
    },
    shows: ({ chats, channels }) => [
      chats.channels[CHANNEL]?.title,
      channels.channels[0].commentsAllowed,
    ],
    becomes: ['Погода и мы', false],
  },
  channelCommentCount: {
    event: { data: { postId: 9, commentCount: 4 } },
    shows: ({ channels }) => channels.commentCountByPost,
    becomes: { 9: 4 },
  },
  channelSticky: {
    event: { data: { channelId: CHANNEL, stickyPostId: 9 } },
    // The field is null beforehand, so 9 can only come from the event.
    shows: ({ channels }) => channels.channels[0].stickyPostId,
    becomes: 9,
  },

  callIncoming: {
    event: {
      data: {
        ...fact,
        callId: 'ring',
        media: 'video',
        from: { userId: VERA, name: 'Вера', avatar: null },
        chatId: VERA,
        chatType: 'user',
        createdAt: NOW * 1000,
        expiresAt: NOW * 1000 + 30_000,
      },
    },
    // The line is busy; without a call the phone would ring.
    shows: (state) => currentCall(state)?.callId,
    becomes: 'call',
  },
  callRinging: {
    event: { data: fact },
    shows: (state) => currentCall(state)?.peerRinging,
    becomes: true,
  },
  callAccepted: {
    event: { data: { ...fact, by: { userId: ILYA, deviceUuid: 'his' } } },
    shows: (state) => currentCall(state)?.phase,
    becomes: 'active',
  },
  callEnded: {
    event: { data: { ...fact, reason: 'declined' } },
    // An ended call stays current with its reason, whereas being removed from a call, as in
    // `callParticipantRemoved`, leaves null.
    shows: (state) => [currentCall(state)?.phase, currentCall(state)?.endReason],
    becomes: ['ended', 'declined'],
  },
  callP2pSignal: {
    event: { data: { callId: 'call', toDeviceUuid: 'another', payload: { v: 1, n: 1 } } },
    // The signal is meant for another device, so the call must stay in the phase it had.
    shows: (state) => currentCall(state)?.phase,
    becomes: 'outgoing',
  },
  callActive: {
    event: {
      data: { ...group, callId: 'party', media: 'audio', participants: [VERA, 9], createdAt: 1 },
    },
    // This is a call in the group, not Anna's own, so it is kept by chat and not as the current
    // one. User 9 is unknown to the store.
    shows: ({ calls }) => calls.activeByChat[`group:${GROUP}`]?.participants,
    becomes: [VERA, 9],
    asks: 'getUsers',
  },
  callSpotlight: {
    event: { data: { ...fact, userId: ILYA } },
    shows: (state) => currentCall(state)?.spotlightUserId,
    becomes: ILYA,
  },
  callMediaChanged: {
    event: { data: { ...fact, media: 'video' } },
    shows: (state) => currentCall(state)?.media,
    becomes: 'video',
  },
  callModeratorChanged: {
    event: { data: { ...fact, userId: ILYA, moderator: true } },
    shows: (state) => currentCall(state)?.moderatorIds,
    becomes: [ILYA],
  },
  callParticipantRemoved: {
    event: { data: { ...fact, userId: ANNA, by: { userId: ILYA } } },
    shows: currentCall,
    becomes: null,
  },
  callParticipantMuted: {
    event: { data: { ...fact, userId: ANNA, by: { userId: ILYA } } },
    // `byUserId` is who muted her, taken from `by`, not the event's `userId`, which is Anna
    // herself.
    shows: (state) => currentCall(state)?.notice,
    becomes: { kind: 'muted', byUserId: ILYA, seq: 2 },
  },
  callUnmuteRequested: {
    event: { data: { ...fact, by: { userId: ILYA } } },
    shows: (state) => currentCall(state)?.notice,
    becomes: { kind: 'unmuteRequested', byUserId: ILYA, seq: 2 },
  },
};
