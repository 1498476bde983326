/** The pinned messages of a chat record; older ones name a single message. */
export const stickyIdsOf = (chat: {
  stickyMessageIds?: unknown;
  stickyMessageId?: unknown;
}): number[] => {
  const { stickyMessageIds: ids, stickyMessageId } = chat;
  return (Array.isArray(ids) ? ids : [stickyMessageId]).filter((id) => typeof id === 'number');
};
