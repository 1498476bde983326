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
