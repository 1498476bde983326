/*
 * Sorts a message into the parts a bubble can draw, before any layout is chosen. Each part is
 * looked up on its own, so several may be present at once; only when all of them are empty does
 * the message get a label in words. bubbleForm takes the result and decides on the look.
 */
import {
  audioAttachment,
  callAttachment,
  mediaAttachments,
  videoNoteAttachment,
} from '@/messages/attachments';
import { decodeEntities } from '@/messages/decodeEntities';
import { forwardQuotes, type ForwardQuote } from '@/messages/forwards';
import { attachmentLabel } from '@/messages/labels';
import { activeReactions } from '@/messages/reactions/given';
import { sharedPostCard, type SharedPostInfo } from '@/messages/sharedPost';
import { firstLink } from '@/messages/text/links';
import type {
  AudioAttachment,
  BoxMedia,
  CallAttachment,
  Message,
  VideoNoteAttachment,
} from '@/messages/types';
import { parseChatKey, type ChatKey } from '@/store/chatKey';

/** What a bubble has to show. */
export interface BubbleContent {
  text: string;
  /** It may get a card. */
  hasLink: boolean;
  isEdited: boolean;
  hasReactions: boolean;
  media: BoxMedia[];
  audio: AudioAttachment | null;
  videoNote: VideoNoteAttachment | null;
  /**
   * Null also when the message has a call but the chat is of a kind that shows none.
   */
  call: CallAttachment | null;
  forwards: ForwardQuote[];
  post: SharedPostInfo | null;
  /** In words, for a message of which nothing else can be drawn. */
  label: string | null;
}

/**
 * Lacks the text, which the caller has to add. Its arrays are shared by all deleted messages, so
 * they must not be changed in place.
 */
const NOTHING = {
  hasLink: false,
  isEdited: false,
  hasReactions: false,
  media: [],
  audio: null,
  videoNote: null,
  call: null,
  forwards: [],
  post: null,
  label: null,
};

/**
 * Without a key the kind of chat is unknown, and calls are left out.
 */
const hasCalls = (key?: ChatKey) =>
  key !== undefined && ['user', 'group'].includes(parseChatKey(key).chatType);

export const bubbleContent = (message: Message, chatKey?: ChatKey): BubbleContent => {
  const { attachments } = message;
  const text = typeof message.text === 'string' ? message.text : '';
  // Returns before any attachment is read, so a deleted message has no label either, even if its
  // text is empty.
  if (message.deletedAt) return { ...NOTHING, text };

  // Entities are decoded only for the link search; the text itself is passed on as it came.
  const content = {
    text,
    hasLink: message.noPreview !== true && firstLink(decodeEntities(text)) !== null,
    isEdited: Boolean(message.updatedAt),
    hasReactions: activeReactions(message.reactions).length > 0,
    media: mediaAttachments(message),
    audio: audioAttachment(message),
    videoNote: videoNoteAttachment(message),
    call: hasCalls(chatKey) ? callAttachment(message) : null,
    forwards: forwardQuotes(attachments),
    post: sharedPostCard(attachments),
  };
  const { media, audio, videoNote, call, forwards, post } = content;
  // Edits, reactions and links don't count here: a message with reactions alone still needs a
  // label.
  const isShown = text || media.length || audio || videoNote || call || forwards.length || post;
  return { ...content, label: isShown ? null : attachmentLabel(attachments) };
};
