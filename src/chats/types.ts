import type { ChatType } from '@/store/chatKey';

export interface TimelineItem {
  id: number;
  type: ChatType;
  /** On the scale of Unix seconds; the highest stands first. */
  order: number;
}

/** How many media of each kind a message holds. */
export interface MediaCounts {
  image?: number;
  video?: number;
  audio?: number;
  videoNote?: number;
}

/** The last message of a chat, as its row shows it. */
export interface ChatPreview {
  id: number;
  date: number;
  from?: number | null;
  text?: string;
  media?: MediaCounts;
  forward?: number;
  postId?: number;
  /** Of the call that the message tells of. */
  call?: 'audio' | 'video';
  /** Only where the server still lists it. */
  deletedAt?: unknown;
}

export interface Room {
  id: number;
  name: string;
  avatar?: string;
  /** The owner's user id. */
  author?: number;
  message?: ChatPreview | null;
}

/** The owner is the room's `author` and needs no entry. */
export interface RoomRoleEntry {
  userId: number;
  role: string;
}

/** A channel as the chat list carries it; roles and settings live in the channels slice. */
export interface TimelineChannel {
  id: number;
  title: string;
  avatar?: string | null;
  description?: string;
  unread?: number;
  message?: ChatPreview | null;
}

export interface BotCommand {
  command: string;
  description: string;
}

export interface Bot {
  name?: string | null;
  handle?: string | null;
  avatar?: string | null;
  description?: string | null;
  about?: string | null;
  verified?: boolean;
  commands?: BotCommand[];
  startPayload?: string;
}

export interface TimelineBot {
  id: number;
  name: string;
  avatar?: string | null;
  handle: string | null;
  message?: ChatPreview | null;
}
