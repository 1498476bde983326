import type { OutgoingMedia } from '@/media/uploads/types';
import type { Attachment } from '@/messages/types';

/** A post on its author's wall. */
export interface StoryPost {
  /** Also the chat id of its comments. */
  id: number;
  authorId: number;
  /** Empty when it has no caption. */
  text: string;
  /** Only the first one is shown: a photo or a video. */
  attachments: Attachment[];
  /** Unix seconds. */
  created: number;
  /** 0 when it never was. */
  edited: number;
  commentCount: number;
}

export interface Wall {
  posts: StoryPost[];
  /** The user is told of this author's new stories. */
  notify: boolean;
}

/** Somebody with stories of the last day. */
export interface StoryAuthor {
  userId: number;
  hasUnseen: boolean;
  count: number;
}

/** Those who have the author among their contacts, or only those whom the author has added. */
export type StoryAudience = 'everyone' | 'contacts';

export type StoryMediaItem =
  | Extract<OutgoingMedia, { type: 'image' }>
  | { type: 'video'; videoId: number; posterPublicId?: string };

export interface StoryPublishRequest {
  /** Trimmed; missing when there is no caption. */
  text?: string;
  /** Always one. */
  media: StoryMediaItem[];
  audience: StoryAudience;
}
