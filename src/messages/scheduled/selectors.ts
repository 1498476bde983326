/*
 * Derives sorted lists of scheduled messages from the items in the store, with ids settling equal
 * send times.
 */
import type { ChatType } from '@/store/chatKey';
import { createAppSelector } from '@/store/createAppSelector';

/** In the order in which they will be sent. */
export const selectScheduledAll = createAppSelector([({ scheduled }) => scheduled.items], (items) =>
  Object.values(items).sort((a, b) => a.scheduleDate - b.scheduleDate || a.id - b.id),
);

/**
 * Each call builds a new selector; keep it to read the same chat repeatedly.
 */
export const selectScheduledForChat = (chatId: number, chatType: ChatType) =>
  createAppSelector([selectScheduledAll], (messages) =>
    messages.filter((message) => message.chatId === chatId && message.chatType === chatType),
  );
