export type TextEntityType =
  | 'bold'
  | 'italic'
  | 'underline'
  | 'strikethrough'
  | 'code'
  | 'spoiler'
  | 'pre'
  | 'blockquote'
  | 'text_url';

/** A formatting range, in UTF-16 units of the decoded text. */
export interface TextEntity {
  type: TextEntityType;
  offset: number;
  length: number;
  url?: string;
}

export interface Mention {
  userId: number;
  offset: number;
  length: number;
}

export interface ReactionSummary {
  reactions?: Record<string, number>;
  userReaction?: string | null;
  userReactions?: string[];
  reactionsOrder?: string[];
}

interface InlineKeyboardButton {
  text: string;
  callbackData: string;
}

export type InlineKeyboard = InlineKeyboardButton[][];

/** The sender's own files, which a message goes on showing once it is sent. Nothing from outside has them. */
interface OwnFile {
  localUri?: string;
}

export interface ImageAttachment extends OwnFile {
  type: 'image';
  url: string;
  width?: number;
  height?: number;
}

interface VideoAttachment extends OwnFile {
  type: 'video';
  localPosterUri?: string;
  /** null while only the server's video id is known. */
  url: string | null;
  id?: number;
  videoId?: number;
  imageUrl?: string;
  width?: number;
  height?: number;
  durationMs?: number;
}

export interface AudioAttachment {
  type: 'audio';
  url: string;
  durationMs: number;
  waveform?: number[];
}

export interface VideoNoteAttachment {
  type: 'videoNote';
  url: string;
  durationMs: number;
  dimension?: number;
  posterUrl?: string;
}

export interface CallAttachment {
  type: 'call';
  media: 'audio' | 'video';
  outcome: string;
  durationMs?: number;
}

export interface ForwardAttachment {
  type: 'forward';
  user?: { id?: number; name?: string };
  message?: {
    text: string;
    date: number;
    from?: number;
    attachments?: Attachment[];
    media?: Attachment[];
  };
  channel?: { id: number; title?: string };
  bot?: { id: number; name?: string };
}

export interface PostAttachment {
  type: 'post';
  post: {
    id: number;
    available: boolean;
    authorId?: number;
    isWall?: boolean;
    text?: string;
    attachments?: Attachment[];
  };
  user?: { name?: string };
}

export type BoxMedia = ImageAttachment | VideoAttachment;

export type Attachment =
  | BoxMedia
  | AudioAttachment
  | VideoNoteAttachment
  | CallAttachment
  | ForwardAttachment
  | PostAttachment;

export interface Message extends ReactionSummary {
  /** Above 0 once the server knows the message; a pending one has a negative temporary id. */
  id: number;
  from?: number | null;
  to?: number;
  toRoom?: number;
  toChannel?: number;
  toBot?: number;
  /** Unix seconds. */
  date: number;
  order?: number;
  /** HTML-entity encoded when it comes from the server; decode it before showing or comparing. */
  text?: string;
  entities?: TextEntity[];
  mentions?: Mention[];
  links?: { offset: number; length: number; url: string }[];
  attachments?: Attachment[];
  imageUrl?: string | null;
  videoId?: number | null;
  media?: { type: string }[];
  forward?: number[] | number | string;
  postId?: number;
  replyTo?: number;
  noPreview?: boolean;
  inlineKeyboard?: InlineKeyboard;
  updatedAt?: number;
  deletedAt?: number;
  unread?: number | boolean;
  system?: boolean;

  /** Made on this device; stays when the server's id replaces the temporary one, so that lists keep the row. */
  clientId?: string;
  pending?: boolean;
  /** Of a pending message that isn't under way yet. Others don't wait for one that waits for its uploads. */
  waitsFor?: 'uploads' | 'turn';
  /**
   * The id of the one before it, until the server's copy comes, which gets a higher one. Others that were sent
   * meanwhile may still be missing.
   */
  follows?: number;
  failed?: boolean;
  /**
   * A copy from the server is recognised by its words. Until the answer names the right one, this keeps the
   * own message in whose place it stands, and the media that it came with.
   */
  standsFor?: { own: Message; attachments?: Attachment[] };
}
