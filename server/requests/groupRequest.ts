import { id, type Fields, type Values } from '../check';
import { refusal, sessionRequest, type RequestType, type Session } from './request';
import type { Chat, Group } from '../world/records';
import { managesGroup } from '../world/rights';

type Rank = 'member' | 'manager' | 'owner';

export interface GroupPlace extends Session {
  group: Group;
  chat: Chat;
}

const hasRank = (rank: Rank, { group, chat, person }: GroupPlace) => {
  if (!chat.members.has(person.id)) return false;
  if (rank === 'manager') return managesGroup(group, person.id);
  return rank === 'member' || group.owner === person.id;
};

/** For those of the group who hold the rank; `act` may leave the reply out when there is nothing to tell. */
export const groupRequest = <V extends object>(
  rank: Rank,
  fields: Fields<V>,
  act: (fields: Values<V> & { roomId: number }, place: GroupPlace) => unknown,
) =>
  sessionRequest<object>({ ...fields, roomId: id }, (sent, session) => {
    const values = sent as Values<V> & { roomId: number };
    const { roomId } = values;
    const { world } = session.backend;
    const group = world.groups.get(roomId);
    const chat = world.findChat(session.person.id, { chatId: roomId, chatType: 'group' });
    if (!group || !chat) return refusal('ROOM_NOT_FOUND');
    const place = { ...session, group, chat };
    if (!hasRank(rank, place)) return refusal('FORBIDDEN');
    return act(values, place) ?? { status: true };
  }) as RequestType<Session, Values<V> & { roomId: number }>;
