/*
 * Wraps a handler for requests about one channel, so that it runs only when the channel exists,
 * the person has a chat for it and the rank is high enough. The handler then gets the session with
 * the channel and chat added.
 */
import { id, type Fields, type Values } from '../check';
import { refusal, sessionRequest, type RequestType, type Session } from './request';
import type { Channel, Chat } from '../world/records';
import { managesChannel } from '../world/rights';

type Rank = 'reader' | 'staff' | 'manager' | 'owner';

interface Place extends Session {
  channel: Channel;
  chat: Chat;
}

/**
 * Being a reader needs no role, because the chat has been looked up before. For staff any role
 * will do, for the owner only that one, and managers are left to managesChannel.
 */
const hasRank = (rank: Rank, channel: Channel, userId: number) => {
  if (rank === 'manager') return managesChannel(channel, userId);
  const role = channel.roles.get(userId);
  return rank === 'reader' || (rank === 'staff' ? !!role : role === 'owner');
};

/** For those who hold the rank; `act` may leave the reply out when there is nothing to tell. */
export const channelRequest = <V extends object>(
  rank: Rank,
  fields: Fields<V>,
  act: (fields: Values<V> & { channelId: number }, place: Place) => unknown,
) =>
  sessionRequest<object>({ ...fields, channelId: id }, (sent, session) => {
    const values = sent as Values<V> & { channelId: number };
    const { channelId } = values;
    const { world } = session.backend;
    const channel = world.channels.get(channelId);
    const chat = world.findChat(session.person.id, { chatId: channelId, chatType: 'channel' });
    // Comes before the rank check, which needs the channel. Someone without a chat for it gets the
    // same answer as for a channel that does not exist.
    if (!channel || !chat) return refusal('CHANNEL_NOT_FOUND');
    if (!hasRank(rank, channel, session.person.id)) return refusal('FORBIDDEN');
    // A handler that returns null or undefined gives the plain success; a refusal or any other
    // value goes out unchanged.
    return act(values, { ...session, channel, chat }) ?? { status: true };
  }) as RequestType<Session, Values<V> & { channelId: number }>;
