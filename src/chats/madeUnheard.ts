import type { ChatsState } from './slice';
import type { Room, TimelineChannel } from './types';

const nameOf = (chat: Room | TimelineChannel) => ('title' in chat ? chat.title : chat.name);

/**
 * A new group or channel whose answer got lost may well have been made: then the chat list has one more of that
 * name. Gives its id, or null.
 */
export const madeUnheard = (
  kind: 'rooms' | 'channels',
  name: string,
  before: ChatsState,
  after: ChatsState,
) => {
  const isNew = (chat: Room | TimelineChannel | undefined) =>
    !!chat && nameOf(chat) === name && !before[kind][chat.id];
  return (before.loaded && Object.values(after[kind]).find(isNew)?.id) || null;
};
