import type { ChannelRole } from '@/channels/types';
import type { InlineKeyboard, Mention, Message, TextEntity } from '@/messages/types';
import type { ChatKey, ChatType } from '@/store/chatKey';
import type { StoryAudience } from '@/stories/types';

export interface Person {
  id: number;
  /** E.164, only for those whom one can sign in as. */
  phone?: string;
  name: string;
  lastname: string;
  handle?: string;
  avatar?: string;
  avatarLarge?: string;
  /** Earlier and present ones, newest first. */
  photos: string[];
  about: ProfileFacts;
  /** Unix seconds. */
  joined: number;
  isAdmin: boolean;
  /** Past the invitation gate. */
  admitted: boolean;
  invitedBy?: number;
  phoneConfirmed: boolean;
  needsOnboarding: boolean;
  /** What they wrote to others stays, and still needs an author. */
  deleted: boolean;
  /** Answers messages without anybody signed in. */
  answers: boolean;
  staysOnline: boolean;
  online: boolean;
  /** Unix seconds. */
  lastSeen: number;
  /** The three maps have the keys that this person's client uses. */
  drafts: Map<ChatKey, Draft>;
  muted: Set<ChatKey>;
  pinned: Set<ChatKey>;
}

/** What only the person's own profile editor shows. */
export interface ProfileFacts {
  description?: string;
  career?: string;
  /** "YYYY-MM-DD". */
  birthday?: string;
  isMale?: 't' | 'f';
}

export interface Draft {
  text: string;
  /** Milliseconds, from the clock of the device that wrote it. */
  date: number;
}

export interface Group {
  id: number;
  name: string;
  avatar: string;
  /** The one whom the client calls the group's author. */
  owner: number;
  admins: Set<number>;
  /** Whoever has the code may join. */
  invitation?: string;
  /** Earlier and present ones, newest first. */
  photos: string[];
}

export interface Channel {
  id: number;
  title: string;
  description: string;
  avatar: string;
  handle?: string;
  commentsAllowed: boolean;
  stickyPostId: number | null;
  roles: Map<number, ChannelRole>;
  import?: PostImport;
}

/** Posts that come over from a public channel elsewhere. */
export interface PostImport {
  tgChannel: string;
  phase: 'backfill' | 'follow';
  stopped: boolean;
  imported: number;
  startedBy: number;
  /** When the next post comes over, in milliseconds. */
  nextAt: number;
}

export interface Bot {
  id: number;
  name: string;
  handle: string;
  avatar: string;
  owner: number;
  /** For the program that drives it. */
  token: string;
  /** In groups it gets only what is meant for it. */
  privacy: boolean;
  groups: Set<number>;
  channels: Set<number>;
  about: string;
  description: string;
  commands: { command: string; description: string }[];
}

/** One conversation, whoever looks at it; what a client calls its chat id depends on the viewer. */
export interface Chat {
  key: string;
  type: ChatType;
  /** Of the group, channel, bot or post; a one-to-one chat has none. */
  id: number;
  members: Set<number>;
  /** Oldest first, in the order of both `id` and `order`; deleted ones are gone. */
  messages: StoredMessage[];
  /** Those, for servers that go on listing them. */
  removed: StoredMessage[];
  /** Never falls, so that a client which saw a deleted newest message still has a valid cursor. */
  newestOrder: number;
  /** Up to which message id each member has read. */
  readUpTo: Map<number, number>;
  /** Up to which message id a member has deleted the chat for themselves. */
  deletedUpTo: Map<number, number>;
  /** Ids of messages that a member has reported and that are hidden from them since. */
  hiddenFrom: Map<number, Set<number>>;
  /** Pinned messages, in the order of pinning. */
  sticky: number[];
  /** Who of the two in a one-to-one chat has blocked the other. */
  blockedBy: Set<number>;
}

/** Somebody's stories. */
export interface Wall {
  /** A channel of its own, which is in nobody's list. */
  chat: Chat;
  /** Of each story. */
  audiences: Map<number, StoryAudience>;
  /** Which stories each person has seen. */
  seenBy: Map<number, Set<number>>;
  /** They hear of new stories. */
  followers: Set<number>;
  hiddenFrom: Set<number>;
}

/** What is the same for everybody; `views.ts` adds read marks and own reactions. */
export interface StoredMessage extends Message {
  from: number;
  order: number;
  text: string;
  forward?: number[];
  chat: Chat;
  /** Members whom the text names. */
  mentioned: number[];
  /** Oldest first. */
  reactionsGiven: GivenReaction[];
}

interface GivenReaction {
  userId: number;
  reaction: string;
  /** Unix seconds. */
  ts: number;
}

export interface NewMessage {
  from: number;
  /** Plain; it is encoded for the wire here. */
  text: string;
  date?: number;
  id?: number;
  replyTo?: number;
  mentions?: Mention[];
  entities?: TextEntity[];
  attachments?: Message['attachments'];
  forward?: number[];
  postId?: number;
  noPreview?: boolean;
  updatedAt?: number;
  inlineKeyboard?: InlineKeyboard;
}

export interface MessageEdit {
  text: string;
  mentions?: Mention[];
  /** Left out, they stay as they are; so do the two below. */
  attachments?: Message['attachments'];
  noPreview?: boolean;
  inlineKeyboard?: InlineKeyboard;
}

export interface Invitation {
  code: string;
  owner: number;
  usedBy?: number;
  /** Unix seconds. */
  usedAt?: number;
}

/** An entry of a phone's address book. */
export interface MobileContact {
  recordID: string;
  phoneNumbers: readonly { number: string }[];
  givenName?: string;
  familyName?: string;
  company?: string;
  emailAddresses?: readonly { email: string }[];
}

/** A push reaches a device once both have come: the registration over HTTP, the receiver over the socket. */
export interface PushDevice {
  deviceToken?: string;
  receiver?: number;
}

/**
 * `off`: nobody needs a key. `entry`: one registers freely and needs a key to get in.
 * `registration`: only a key opens an account.
 */
/** With `open` there are invitations, but nobody needs one. */
export type InvitationMode = 'off' | 'open' | 'entry' | 'registration';
