import type { SessionRequests } from '../../server/requests';

/**
 * What comes of it when the server carries out the same request twice. That decides what happens when no answer
 * comes, and nobody knows whether it was carried out once.
 */
type Twice =
  /** It only asks: whoever needs the answer asks again. */
  | 'asks'
  /** Things stand as after the first time: it is sent again until the server answers. */
  | 'same'
  /** The same, but the second time there is nothing left to end, and the server says so. That counts as done. */
  | 'ends'
  /** One more group, message or key: whoever sent it has to look up what became of it (`store/making`). */
  | 'more'
  /** Only makes sense at its moment. */
  | 'now'
  /** The server doesn't answer. */
  | 'untold';

/** Their names say that they only ask. */
type Question = `${'get' | 'resolve' | 'search'}${Capitalize<string>}`;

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

  addBotToChannel: 'same',
  addBotToGroup: 'same',
  addExternalResourceById: 'same',
  addPushReceiver: 'same',
  addUserToRoom: 'same',
  blockUser: 'same',
  changeRoomAvatar: 'same',
  completeOnboarding: 'same',
  // The earlier code stops working, and so does a bot's earlier token: what counts is the last answer.
  createRoomInvite: 'same',
  deleteRoomAvatar: 'same',
  editChannel: 'same',
  editScheduledMessage: 'same',
  joinRoomByInvite: 'same',
  messageEdit: 'same',
  messageReport: 'same',
  renameRoom: 'same',
  reportChat: 'same',
  reportPost: 'same',
  reportUser: 'same',
  revokeOtherSessions: 'same',
  revokeRoomInvite: 'same',
  rotateBotToken: 'same',
  saveMobileContacts: 'same',
  setBotAvatar: 'same',
  setBotDescription: 'same',
  setBotHandle: 'same',
  setBotName: 'same',
  setBotPrivacy: 'same',
  setChannelHandle: 'same',
  setChannelRole: 'same',
  setChannelSticky: 'same',
  setChatReaction: 'same',
  setProfile: 'same',
  setRoomRole: 'same',
  setStoryAuthorHidden: 'same',
  setStoryNotify: 'same',
  setUsername: 'same',
  stopChannelImport: 'same',
  subscribeChannel: 'same',
  transferChannelOwnership: 'same',
  unBlockUser: 'same',
  unsubscribeChannel: 'same',
  updateChat: 'same',
  updateChatMemberSettings: 'same',

  cancelScheduledMessage: 'ends',
  deleteBot: 'ends',
  deleteChannel: 'ends',
  deleteChannelPost: 'ends',
  deleteChat: 'ends',
  deleteProfilePhoto: 'ends',
  deleteRoom: 'ends',
  deleteUserFromRoom: 'ends',
  leaveRoom: 'ends',
  messageDelete: 'ends',
  removeBotFromChannel: 'ends',
  removeBotFromGroup: 'ends',
  removePushReceiver: 'ends',
  revokeSession: 'ends',

  createBot: 'more',
  createChannel: 'more',
  createRoom: 'more',
  generateInviteKeys: 'more',
  message: 'more',
  publishStory: 'more',
  // It may take a reaction away again.
  setMessageReaction: 'more',
  startChannelImport: 'more',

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
} as const satisfies Record<Exclude<keyof SessionRequests, Question>, Twice>;

export const twice = (type: string): Twice | undefined =>
  /^(get|resolve|search)[A-Z]/.test(type) ? 'asks' : (TWICE as Record<string, Twice>)[type];

type Table = typeof TWICE;

/** Every request that changes something on the server for longer than a moment, and is answered. */
export type ChangingType = {
  [Type in keyof Table]: Table[Type] extends 'same' | 'ends' | 'more' ? Type : never;
}[keyof Table];
