import { between, exactly, filledText, id, listOf, nullable, text, textUpTo } from '../check';
import { groupRequest, type GroupPlace } from './groupRequest';
import { chatFields, refusal, sessionRequest } from './request';
import { addMember, deleteGroup, removeMember } from '../live/groups';
import { tellRights } from '../live/rights';
import { withPhoto } from '../world/photos';
import { managesGroup, mayRead } from '../world/rights';
import { newLinkCode } from '../world/sharing';
import { userRecord } from '../world/views';

const LONGEST_NAME = 128;
const MEMBERS_PAGE = 100;

const tellPhoto = ({ backend, group, chat }: GroupPlace) => {
  const { id, avatar } = group;
  backend.connections.tell(
    chat,
    avatar
      ? { type: 'changeRoomAvatarHappened', data: { room: { id, avatar } } }
      : { type: 'deleteRoomAvatarHappened', data: { room: { id } } },
  );
};

export const groupRequests = {
  createRoom: sessionRequest(
    { name: textUpTo(LONGEST_NAME), users: listOf(id), avatar: text },
    ({ name, users, avatar }, { backend, person }) => {
      const { world } = backend;
      const roomId = world.newId();
      const photos = avatar ? [avatar] : [];
      const group = {
        id: roomId,
        name,
        avatar,
        photos,
        owner: person.id,
        admins: new Set<number>(),
      };
      world.groups.set(roomId, group);
      const members = [person.id, ...users.filter((userId) => world.hasAccount(userId))];
      const chat = world.addChat(person.id, { chatId: roomId, chatType: 'group' }, members);
      for (const member of chat.members) tellRights(backend, chat, member);
      return { status: true, room: { id: roomId } };
    },
  ),

  groupUsers: groupRequest(
    'member',
    { offset: between(0, Infinity), limit: exactly(MEMBERS_PAGE) },
    ({ offset, limit }, { backend: { world }, connection, chat }) => {
      const members = [...chat.members];
      const page = members.slice(offset, offset + limit).flatMap((member) => {
        const person = world.people.get(member);
        return person ? [userRecord(person)] : [];
      });
      connection.push({
        type: 'groupUsers',
        data: page,
        roomId: chat.id,
        total: members.length,
        hasMore: members.length > offset + limit,
      });
    },
  ),

  getChatMemberCount: sessionRequest(chatFields, (ref, { backend: { world }, person }) => {
    const chat = world.findChat(person.id, ref);
    return chat && mayRead(world, person.id, { chat }) ? chat.members.size : refusal('NOT_FOUND');
  }),

  addUserToRoom: groupRequest('manager', { userId: id }, ({ userId }, { backend, chat }) => {
    if (!backend.world.hasAccount(userId)) return refusal('NOT_FOUND');
    addMember(backend, chat, userId);
  }),

  deleteUserFromRoom: groupRequest(
    'manager',
    { userId: id },
    ({ userId }, { backend, person, group, chat }) => {
      // Only the owner is above the admins.
      if (group.owner !== person.id && managesGroup(group, userId)) return refusal('FORBIDDEN');
      removeMember(backend, chat, userId);
    },
  ),

  leaveRoom: groupRequest('member', {}, (_, { backend, person, chat }) =>
    removeMember(backend, chat, person.id),
  ),

  deleteRoom: groupRequest('owner', {}, (_, { backend, chat }) => deleteGroup(backend, chat)),

  renameRoom: groupRequest(
    'manager',
    { name: textUpTo(LONGEST_NAME) },
    ({ name }, { backend, group, chat }) => {
      group.name = name;
      const room = { id: group.id, name };
      backend.connections.tell(chat, { type: 'renameRoomHappened', data: { room } });
    },
  ),

  changeRoomAvatar: groupRequest('manager', { avatar: filledText }, ({ avatar }, place) => {
    place.group.avatar = avatar;
    place.group.photos = withPhoto(place.group.photos, avatar);
    tellPhoto(place);
  }),

  deleteRoomAvatar: groupRequest('manager', {}, (_, place) => {
    place.group.avatar = '';
    tellPhoto(place);
  }),

  getRoomRoles: groupRequest('member', {}, (_, { group }) => ({
    status: true,
    roles: [...group.admins].map((userId) => ({ userId, role: 'admin' })),
  })),

  setRoomRole: groupRequest(
    'owner',
    { userId: id, role: nullable(exactly('admin')) },
    ({ userId, role }, { backend, group, chat }) => {
      if (userId === group.owner) return refusal('CANNOT_MODIFY_OWNER');
      if (!chat.members.has(userId)) return refusal('NOT_A_MEMBER');
      if (role) group.admins.add(userId);
      else group.admins.delete(userId);
      tellRights(backend, chat, userId, chat.members);
    },
  ),

  getRoomInvite: groupRequest('manager', {}, (_, { group }) => ({
    status: true,
    code: group.invitation,
  })),

  createRoomInvite: groupRequest('manager', {}, (_, { group }) => {
    group.invitation = newLinkCode();
    return { status: true, code: group.invitation };
  }),

  revokeRoomInvite: groupRequest('manager', {}, (_, { group }) => {
    group.invitation = undefined;
  }),

  joinRoomByInvite: sessionRequest({ code: filledText }, ({ code }, { backend, person }) => {
    const { world } = backend;
    const group = world.groupByInvitation(code);
    const chat = group && world.findChat(person.id, { chatId: group.id, chatType: 'group' });
    if (!chat) return refusal('INVALID_INVITE');
    const alreadyMember = chat.members.has(person.id);
    addMember(backend, chat, person.id);
    return { status: true, roomId: chat.id, alreadyMember };
  }),
};
