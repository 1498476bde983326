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
  clearable,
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

export const asPreview: Reader<ChatPreview> = asOpenRecord(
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

/** For groups, people, channels and bots alike: a field of one name has one type in all of them. */
const asChat = asOpenRecord({
  id: asId,
  name: asText,
  title: asText,
  avatar: clearable(asText),
  description: asText,
  handle: orNull(asText),
  author: asId,
  unread: asCount,
  message: clearable(asPreview),
});

const asChats = asMapOf(asChat) as Reader<object>;

/** The chat list of a reply or an event, any part of which may be missing. */
export const readTimeline = (body: Readonly<Record<string, unknown>>) =>
  ({
    items: asItems(body.items) ?? [],
    users: asChats(body.users) ?? {},
    rooms: asChats(body.groups) ?? {},
    channels: asChats(body.channels) ?? {},
    bots: asChats(body.bots),
  }) as Required<Timeline>;

/** The pinned messages of a chat record; older ones name a single message. */
export const stickyIdsOf = (chat: { stickyMessageIds?: unknown; stickyMessageId?: unknown }) => {
  const { stickyMessageIds: ids, stickyMessageId } = chat;
  return asListOf(asId)(Array.isArray(ids) ? ids : [stickyMessageId]) ?? [];
};
