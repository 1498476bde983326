import type { Backend } from '../backend';
import type { Connection } from './connections';
import { stickyFor } from '../world/pages';
import type { Chat } from '../world/records';
import { refFor } from '../world/world';

/** Each sees the pinned messages that they haven't deleted. */
export const tellPinned = ({ connections }: Backend, chat: Chat, except?: Connection) => {
  for (const connection of connections.audienceOf(chat)) {
    if (connection === except) continue;
    const viewer = connection.person.id;
    const data = { ...refFor(chat, viewer), data: { stickyMessageIds: stickyFor(chat, viewer) } };
    connection.push({ type: 'chatUpdated', data });
  }
};
