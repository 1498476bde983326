import type { Attachment, InlineKeyboard, Mention, TextEntity } from '@/messages/types';

/** The people, chats and texts that the local server starts with, as plain data. */
export interface Content {
  people: PersonContent[];
  groups: GroupContent[];
  channels: ChannelContent[];
  bots: BotContent[];
  conversations: ConversationContent[];
}

export interface PersonContent {
  id: number;
  /** E.164, only for the people whom one can sign in as. */
  phone?: string;
  name: string;
  handle?: string;
  /** Answers a message in a one-to-one chat after a moment, typing first. */
  answers?: boolean;
  /** How many minutes ago they were last seen; 0: online now. */
  seenMinutesAgo: number;
  /** Names of `scenes`. */
  earlierPhotos?: string[];
}

export interface GroupContent {
  id: number;
  name: string;
  owner: number;
  members: number[];
  /** Names of `scenes`. */
  earlierPhotos?: string[];
}

export interface ChannelContent {
  id: number;
  title: string;
  description: string;
  handle?: string;
  owner: number;
  admins?: number[];
  staff?: number[];
  subscribers: number[];
}

export interface BotContent {
  id: number;
  name: string;
  handle: string;
  owner: number;
  about: string;
  description: string;
  commands: { command: string; description: string }[];
}

export type ConversationContent = {
  lines: Line[];
  /** Who has not read how many of the last lines. */
  unread?: { person: number; lines: number }[];
} & (
  | { kind: 'user'; between: [number, number] }
  | { kind: 'saved'; of: number }
  | { kind: 'wall'; of: number }
  | { kind: 'group' | 'channel'; id: number }
  | { kind: 'bot'; id: number; with: number }
);

export interface Line {
  /** A person's id; in a bot's chat the bot's id for its own lines. */
  from: number;
  minutesAgo: number;
  text?: string;
  entities?: TextEntity[];
  mentions?: Mention[];
  /** Made by `photo` and its like. */
  media?: Attachment[];
  /** Counted from the start of the conversation's lines. */
  repliesTo?: number;
  /** Which people gave which reaction. */
  reactions?: { person: number; reaction: string }[];
  edited?: boolean;
  /** Under a bot's message. */
  keyboard?: InlineKeyboard;
}
