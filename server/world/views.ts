/** The records that go out, as one person sees them. */
import { reactionSummary } from './reactions';
import type { Channel, Person, StoredMessage } from './records';

export const userRecord = (person: Person) => ({
  id: person.id,
  name: [person.name, person.lastname].filter(Boolean).join(' '),
  avatar: person.avatar ?? null,
  // Told even when there is none: the client keeps what a record leaves out.
  avatarLarge: person.avatarLarge ?? '',
  handle: person.handle ?? null,
});

export const channelRecord = (channel: Channel, viewer: number) => ({
  id: channel.id,
  title: channel.title,
  description: channel.description,
  avatar: channel.avatar,
  commentsAllowed: channel.commentsAllowed,
  stickyPostId: channel.stickyPostId,
  role: channel.roles.get(viewer) ?? null,
  handle: channel.handle,
});

export const messageRecord = (message: StoredMessage, viewer: number) => {
  const { chat, mentioned, reactionsGiven, ...record } = message;
  return { ...record, ...reactionSummary(message, viewer), unread: isUnread(message, viewer) };
};

/** An own message stays unread until somebody else has read it. */
const isUnread = ({ chat, from, id }: StoredMessage, viewer: number) => {
  if (from !== viewer) return (chat.readUpTo.get(viewer) ?? 0) < id;
  if (chat.type === 'bot' || chat.members.size < 2) return false;
  for (const [member, upTo] of chat.readUpTo) if (member !== viewer && upTo >= id) return false;
  return true;
};
