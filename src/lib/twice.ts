import type { SessionRequests } from '../../server/requests';

/**
 * What comes of it when the server carries out the same request twice. That decides what happens when no answer
 * comes, and nobody knows whether it was carried out once.
 */
type Twice =
  /** It only asks: whoever needs the answer asks again. */
  | 'asks'
  /**
   * Things stand as after the first time: it is sent again until the server answers. Where others may set something else
   * meanwhile, `sync/untouched` tells how to see that first.
   */
  | 'same'
  /** The same, but the second time there is nothing left to end, and the server says so. That counts as done. */
  | 'ends'
  /**
   * One more group, message or key, or the end of what has come since: whoever sent it has to look up what became of
   * it (`store/making`).
   */
  | 'more'
  /** Only makes sense at its moment. */
  | 'now'
  /** The server doesn't answer. */
  | 'untold';

/** Their names say that they only ask. */
type Question = `${'get' | 'resolve' | 'search'}${Capitalize<string>}`;

/** The latest change to a subject is the one that counts: of one that undoes the other, both name the same. */
interface Change<Fields> {
  twice: 'same' | 'ends' | 'more';
  subjects: (fields: Fields) => string[];
}

const changeOf =
  <Kind extends Change<never>['twice']>(twice: Kind) =>
  <Fields>(subjectsOf: (fields: Fields) => string | string[]) => ({
    twice,
    subjects: (fields: Fields) => [subjectsOf(fields)].flat(),
  });
const same = changeOf('same');
const ends = changeOf('ends');
const more = changeOf('more');

/** For changes that name what they set, and leave the rest as it is. */
const each = (thing: string, fields: object) =>
  Object.entries(fields).flatMap(([name, value]) =>
    value === undefined ? [] : `${name} of ${thing}`,
  );

type Entry<Fields> = Exclude<Twice, 'same' | 'ends'> | Change<Fields>;

const TWICE = {
  callHistory: 'asks',
  callP2pSignal: 'asks',
  callStart: 'asks',
  callState: 'asks',
  checkHandle: 'asks',
  globalUserSearch: 'asks',
  groupUsers: 'asks',
  markStoryViewed: 'asks',
  sync: 'asks',

  addBotToChannel: same(({ botId, channelId }) => `bot ${botId} in channel ${channelId}`),
  addBotToGroup: same(({ botId, roomId }) => `bot ${botId} in group ${roomId}`),
  addExternalResourceById: same(({ id }) => `thread ${id}`),
  addPushReceiver: same(({ userId }) => `pushes of ${userId}`),
  addUserToRoom: same(({ userId, roomId }) => `member ${userId} of group ${roomId}`),
  blockUser: same(({ userId }) => `block of ${userId}`),
  changeRoomAvatar: same(({ roomId }) => `photo of group ${roomId}`),
  completeOnboarding: same(() => 'onboarding'),
  deleteRoomAvatar: same(({ roomId }) => `photo of group ${roomId}`),
  editChannel: same(({ channelId, ...fields }) => each(`channel ${channelId}`, fields)),
  editScheduledMessage: same(({ scheduledId, ...fields }) => each(`plan ${scheduledId}`, fields)),
  joinRoomByInvite: same(({ code }) => `invitation ${code}`),
  messageEdit: same(({ messageId }) => `message ${messageId}`),
  messageReport: same(({ messageId }) => `report of message ${messageId}`),
  renameRoom: same(({ roomId }) => `name of group ${roomId}`),
  reportChat: same(({ chatId, chatType }) => `report of ${chatType} ${chatId}`),
  reportPost: same(({ postId }) => `report of post ${postId}`),
  reportUser: same(({ userId }) => `report of ${userId}`),
  revokeRoomInvite: same(({ roomId }) => `link of group ${roomId}`),
  // The earlier one stops working: what counts is the last answer.
  rotateBotToken: same(({ botId }) => `token of bot ${botId}`),
  saveMobileContacts: same(() => 'address book'),
  setBotAvatar: same(({ botId }) => `photo of bot ${botId}`),
  setBotDescription: same(({ botId, ...fields }) => each(`bot ${botId}`, fields)),
  setBotHandle: same(({ botId }) => `handle of bot ${botId}`),
  setBotName: same(({ botId }) => `name of bot ${botId}`),
  setBotPrivacy: same(({ botId }) => `privacy of bot ${botId}`),
  setChannelHandle: same(({ channelId }) => `handle of channel ${channelId}`),
  setChannelRole: same(({ channelId, userId }) => `role of ${userId} in channel ${channelId}`),
  setChannelSticky: same(({ channelId }) => `pin of channel ${channelId}`),
  setChatReaction: same(({ chatId }) => `reaction to ${chatId}`),
  setProfile: same((fields) => each('profile', fields)),
  setRoomRole: same(({ roomId, userId }) => `role of ${userId} in group ${roomId}`),
  setStoryAuthorHidden: same(({ userId }) => `hiding of ${userId}`),
  setStoryNotify: same(({ userId }) => `notices of ${userId}`),
  setUsername: same(() => 'handle'),
  stopChannelImport: same(({ channelId }) => `import into channel ${channelId}`),
  subscribeChannel: same(({ channelId }) => `subscription to ${channelId}`),
  transferChannelOwnership: same(({ channelId }) => `owner of channel ${channelId}`),
  unBlockUser: same(({ userId }) => `block of ${userId}`),
  unsubscribeChannel: same(({ channelId }) => `subscription to ${channelId}`),
  updateChat: same(
    ({ data: { chatId, chatType, sticky } }) =>
      `pin ${Object.values(sticky)} of ${chatType} ${chatId}`,
  ),
  updateChatMemberSettings: same(({ chatId, chatType, settings }) =>
    each(`${chatType} ${chatId}`, settings),
  ),

  cancelScheduledMessage: ends(({ scheduledId }) => `plan ${scheduledId}`),
  deleteBot: ends(({ botId }) => `bot ${botId}`),
  deleteChannel: ends(({ channelId }) => `channel ${channelId}`),
  deleteChannelPost: ends(({ postId }) => `post ${postId}`),
  deleteProfilePhoto: ends(({ url }) => `photo ${url}`),
  deleteRoom: ends(({ roomId }) => `group ${roomId}`),
  deleteUserFromRoom: ends(({ userId, roomId }) => `member ${userId} of group ${roomId}`),
  leaveRoom: ends(({ roomId }) => `membership of group ${roomId}`),
  messageDelete: ends(({ messageId }) => `end of message ${messageId}`),
  removeBotFromChannel: ends(({ botId, channelId }) => `bot ${botId} in channel ${channelId}`),
  removeBotFromGroup: ends(({ botId, roomId }) => `bot ${botId} in group ${roomId}`),
  removePushReceiver: ends(({ userId }) => `pushes of ${userId}`),
  revokeSession: ends(({ uuid }) => `device ${uuid}`),

  createBot: 'more',
  createChannel: 'more',
  createRoom: 'more',
  createRoomInvite: more(({ roomId }) => `link of group ${roomId}`),
  // These two end all that is there when they come.
  deleteChat: 'more',
  revokeOtherSessions: 'more',
  generateInviteKeys: 'more',
  message: 'more',
  publishStory: 'more',
  // It may take a reaction away again.
  setMessageReaction: 'more',
  startChannelImport: more(({ channelId }) => `import into channel ${channelId}`),

  botCallback: 'now',
  callAccept: 'now',
  callAskUnmute: 'now',
  callDecline: 'now',
  callHangup: 'now',
  callMuteParticipant: 'now',
  callRemoveParticipant: 'now',
  callSetMedia: 'now',
  callSetModerator: 'now',
  callSpotlight: 'now',
  // The screen that follows has its own words for every end.
  deleteAccount: 'now',

  callHeartbeat: 'untold',
  callRinging: 'untold',
  readChat: 'untold',
  saveDraft: 'untold',
  subscribeChats: 'untold',
  subscribeOnline: 'untold',
  subscribeRoom: 'untold',
  typing: 'untold',
  unsubscribeRoom: 'untold',
} as const satisfies {
  [Type in Exclude<keyof SessionRequests, Question>]: Entry<SessionRequests[Type]>;
};

const entryOf = (type: string) => (TWICE as Record<string, Entry<never> | undefined>)[type];

export const twice = (type: string): Twice | undefined => {
  const entry = /^(get|resolve|search)[A-Z]/.test(type) ? 'asks' : entryOf(type);
  return typeof entry === 'object' ? entry.twice : entry;
};

/** What a request changes, each thing by itself. */
export const subjectsOf = ({ type, ...fields }: Readonly<Record<string, unknown>>) => {
  const entry = entryOf(String(type));
  return typeof entry === 'object' ? entry.subjects(fields as never) : [];
};

type Table = typeof TWICE;
type Kind<Value> = Value extends { twice: infer Name } ? Name : Value;

/** Every request that changes something on the server for longer than a moment, and is answered. */
export type ChangingType = {
  [Type in keyof Table]: Kind<Table[Type]> extends 'same' | 'ends' | 'more' ? Type : never;
}[keyof Table];
