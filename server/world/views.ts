/** The records that go out, as one person sees them. */
import type { ReactionSummary } from '@/messages/types';

import type { Channel, Person, StoredMessage } from './records';

export const userRecord = (person: Person) => ({
  id: person.id,
  name: [person.name, person.lastname].filter(Boolean).join(' '),
  avatar: person.avatar ?? null,
  avatarLarge: person.avatarLarge,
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
  const { chat, mentioned, reactionsBy, ...record } = message;
  return { ...record, ...reactionSummary(message, viewer), unread: isUnread(message, viewer) };
};

/** An own message stays unread until somebody else has read it. */
const isUnread = ({ chat, from, id }: StoredMessage, viewer: number) => {
  if (from !== viewer) return (chat.readUpTo.get(viewer) ?? 0) < id;
  if (chat.type === 'bot' || chat.members.size < 2) return false;
  for (const [member, upTo] of chat.readUpTo) if (member !== viewer && upTo >= id) return false;
  return true;
};

const reactionSummary = ({ reactionsBy }: StoredMessage, viewer: number): ReactionSummary => {
  const reactions: Record<string, number> = {};
  for (const given of reactionsBy.values()) {
    for (const reaction of given) reactions[reaction] = (reactions[reaction] ?? 0) + 1;
  }
  const userReactions = reactionsBy.get(viewer) ?? [];
  return { reactions, userReactions, userReaction: userReactions[0] ?? null };
};
