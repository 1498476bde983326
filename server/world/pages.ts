import type { Chat, StoredMessage } from './records';
import { isSilentCallLine } from '../../src/notifications/banner/rules';

/** Where the first message with a greater id, or order, would stand. */
const positionAfter = (messages: StoredMessage[], value: number, field: 'id' | 'order' = 'id') => {
  let low = 0;
  let high = messages.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (messages[middle][field] > value) high = middle;
    else low = middle + 1;
  }
  return low;
};

const firstVisible = (chat: Chat, viewer: number) =>
  positionAfter(chat.messages, chat.deletedUpTo.get(viewer) ?? 0);

/** Whether the viewer still sees a message that comes after those they have deleted. */
const isShown = ({ hiddenFrom }: Chat, viewer: number) => {
  const hidden = hiddenFrom.get(viewer);
  return ({ id }: { id: number }) => !hidden?.has(id);
};

/** The chat's pinned messages, without those that the viewer has deleted. */
export const stickyFor = (chat: Chat, viewer: number) =>
  chat.sticky.filter(
    (id) => id > (chat.deletedUpTo.get(viewer) ?? 0) && isShown(chat, viewer)({ id }),
  );

/** The page that ends before the message `before`, or the newest one when that is 0. */
export const historyPage = (chat: Chat, viewer: number, before: number, limit: number) => {
  const end = before ? positionAfter(chat.messages, before - 1) : chat.messages.length;
  const hidden = chat.hiddenFrom.get(viewer)?.size ?? 0;
  const start = Math.max(firstVisible(chat, viewer), end - limit - hidden);
  return chat.messages.slice(start, end).filter(isShown(chat, viewer)).slice(-limit);
};

export const messagesAfter = (chat: Chat, viewer: number, order: number, limit: number) => {
  const start = Math.max(firstVisible(chat, viewer), positionAfter(chat.messages, order, 'order'));
  return {
    messages: chat.messages.slice(start, start + limit).filter(isShown(chat, viewer)),
    hasMore: chat.messages.length > start + limit,
  };
};

/** As a server lists them that only marks them. */
export const removedBetween = (chat: Chat, viewer: number, after: number, upTo: number) =>
  chat.removed
    .filter(({ id }) => id > (chat.deletedUpTo.get(viewer) ?? 0))
    .filter(({ order }) => order > after && order <= upTo)
    .map((message) => ({ ...message, text: '', attachments: undefined, deletedAt: message.date }));

export const unreadIn = (chat: Chat, viewer: number) =>
  chat.messages
    .slice(
      Math.max(
        firstVisible(chat, viewer),
        positionAfter(chat.messages, chat.readUpTo.get(viewer) ?? 0),
      ),
    )
    .filter(({ from, attachments }) => from !== viewer && !isSilentCallLine(attachments))
    .filter(isShown(chat, viewer));
