/** The pinned messages of a chat record; older ones name a single message. */
export const stickyIdsOf = (chat: {
  stickyMessageIds?: unknown;
  stickyMessageId?: number | null;
}): number[] => {
  if (Array.isArray(chat.stickyMessageIds)) return chat.stickyMessageIds;
  return chat.stickyMessageId == null ? [] : [chat.stickyMessageId];
};
