import {
  asCount,
  asId,
  asListOf,
  asMapOf,
  asNumber,
  asOneOf,
  asOpenRecord,
  asText,
  asTime,
  isRecord,
  orNull,
  type Reader,
} from '@/lib/readers';
import { asChatType } from '@/store/chatKey';

import type { Timeline } from './mergeTimeline';
import type { ChatPreview, TimelineItem } from './types';

/** One item without an order would upset the whole list. */
export const asItems: Reader<TimelineItem[]> = asListOf(
  asOpenRecord({ id: asId, type: asChatType, order: asNumber }, 'id', 'type', 'order'),
);

const asLastMessage: Reader<ChatPreview> = asOpenRecord(
  {
    id: asId,
    date: asTime,
    from: orNull(asNumber),
    text: asText,
    media: asMapOf(asCount),
    forward: asCount,
    postId: asId,
    call: asOneOf('audio', 'video'),
  },
  'id',
  'date',
);

/** A message that was deleted may still be listed. */
export const asPreview: Reader<ChatPreview> = (value) =>
  isRecord(value) && value.deletedAt ? undefined : asLastMessage(value);

/** For groups, people, channels and bots alike: a field of one name has one type in all of them. */
const asChat = asOpenRecord({
  id: asId,
  name: asText,
  title: asText,
  avatar: orNull(asText),
  description: asText,
  handle: orNull(asText),
  author: asId,
  unread: asCount,
  message: asPreview,
});

const asPeople = asMapOf(asChat) as Reader<object>;

/** These records are whole: one that names no photo is of a chat without one. */
const asChats = asMapOf((value) => {
  const chat = asChat(value);
  return chat && { avatar: '', ...chat };
}) as Reader<object>;

/** The chat list of a reply or an event, any part of which may be missing. */
export const readTimeline = (body: Readonly<Record<string, unknown>>) =>
  ({
    items: asItems(body.items) ?? [],
    users: asPeople(body.users) ?? {},
    rooms: asChats(body.groups) ?? {},
    channels: asChats(body.channels) ?? {},
    bots: asChats(body.bots),
  }) as Required<Timeline>;

/** The pinned messages of a chat record; older ones name a single message. */
export const stickyIdsOf = (chat: { stickyMessageIds?: unknown; stickyMessageId?: unknown }) => {
  const { stickyMessageIds: ids, stickyMessageId } = chat;
  return asListOf(asId)(Array.isArray(ids) ? ids : [stickyMessageId]) ?? [];
};
