import type { ChatRef } from '@/store/chatKey';

import type { OutgoingMessage } from '../requests/messageFields';

export interface ScheduledMessage extends ChatRef {
  id: number;
  from: number;
  /** Unix seconds, like `createdAt`. */
  scheduleDate: number;
  createdAt: number;
  message: OutgoingMessage;
}

const MOST_IN_CHAT = 100;

/** Messages that wait for their time. */
export class ScheduledMessages {
  private readonly items = new Map<number, ScheduledMessage>();
  private lastId = 0;

  add(facts: Omit<ScheduledMessage, 'id'>) {
    const item = { ...facts, id: ++this.lastId };
    this.items.set(item.id, item);
    return item;
  }

  /** Only the author's own. */
  find(id: number, author: number) {
    const item = this.items.get(id);
    return item?.from === author ? item : undefined;
  }

  of(author: number, chat?: Partial<ChatRef>) {
    return [...this.items.values()].filter(
      ({ from, chatId, chatType }) =>
        from === author &&
        (!chat?.chatId || (chat.chatId === chatId && chat.chatType === chatType)),
    );
  }

  remove(id: number) {
    this.items.delete(id);
  }

  /** Takes out all whose time has come, first things first. */
  takeDue(until: number) {
    const due = [...this.items.values()].filter(({ scheduleDate }) => scheduleDate <= until);
    for (const { id } of due) this.items.delete(id);
    return due.sort((a, b) => a.scheduleDate - b.scheduleDate || a.id - b.id);
  }

  isFull(author: number, chat: ChatRef) {
    return this.of(author, chat).length >= MOST_IN_CHAT;
  }
}

export const scheduledRecord = (item: ScheduledMessage) => {
  const { id, chatId, chatType, scheduleDate, createdAt, message } = item;
  const { silent = false, text } = message;
  return { id, chatId, chatType, scheduleDate, createdAt, silent, text: text || null };
};
