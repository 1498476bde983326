import { asId, asListOf } from '@/lib/readers';

/** The pinned messages of a chat record; older ones name a single message. */
export const stickyIdsOf = (chat: { stickyMessageIds?: unknown; stickyMessageId?: unknown }) => {
  const { stickyMessageIds: ids, stickyMessageId } = chat;
  return asListOf(asId)(Array.isArray(ids) ? ids : [stickyMessageId]) ?? [];
};
