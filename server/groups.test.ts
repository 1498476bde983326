/*
 * Checks what each role may do in a group, who is told when membership changes, and how a long
 * member list is paged. Requests go through connected clients, and their answers are compared with
 * the events that the others receive. Steps within a test build on each other: roles, invites and
 * members left by one request decide the outcome of the next.
 */
import { serveTests } from './testServer';

const ANNA = 1;
const ILYA = 2;
const VERA = 3;
const PETR = 4;
const GROUP = 50;

/**
 * The same group under two names: requests that manage it take `roomId`, chat requests and
 * membership events take `chatId` with `chatType`.
 */
const room = { roomId: GROUP };
const chat = { chatId: GROUP, chatType: 'group' };

const context = serveTests({
  people: [
    { id: ANNA, name: 'Анна Соколова', seenMinutesAgo: 5 },
    { id: ILYA, name: 'Илья Громов', seenMinutesAgo: 60 },
    { id: VERA, name: 'Вера', seenMinutesAgo: 60 },
    { id: PETR, name: 'Пётр Алёшин', seenMinutesAgo: 60 },
  ],
  groups: [{ id: GROUP, name: 'Дача', owner: ANNA, members: [ANNA, ILYA, VERA] }],
  channels: [],
  bots: [],
  conversations: [],
});

const connectAll = (...people: number[]) => Promise.all(people.map(context.connect));
const refused = (code: string) => ({ status: false, errors: [code] });

test('owner, admins and members may do what their role allows', async () => {
  const [anna, ilya, vera, petr] = await connectAll(ANNA, ILYA, VERA, PETR);
  const appoint = (userId: number) => ({ ...room, userId, role: 'admin' });

  // Three refusals before the one that works: a member can't appoint, the owner can't be given
  // another role, and an outsider can't be given any.
  expect(await ilya.ask('setRoomRole', appoint(ILYA))).toEqual(refused('FORBIDDEN'));
  expect(await anna.ask('setRoomRole', appoint(ANNA))).toEqual(refused('CANNOT_MODIFY_OWNER'));
  expect(await anna.ask('setRoomRole', appoint(PETR))).toEqual(refused('NOT_A_MEMBER'));
  await anna.ask('setRoomRole', appoint(ILYA));
  expect(await vera.ask('getRoomRoles', room)).toMatchObject({
    roles: [{ userId: ILYA, role: 'admin' }],
  });

  for (const [type, fields] of [
    ['renameRoom', { name: 'Дача и баня' }],
    ['changeRoomAvatar', { avatar: '/media/new.png' }],
    ['addUserToRoom', { userId: PETR }],
    ['createRoomInvite', {}],
  ] as const) {
    // Vera tries first, while nothing has changed yet; then Ilya shows that the very same request
    // is valid for an admin.
    expect(await vera.ask(type, { ...room, ...fields })).toEqual(refused('FORBIDDEN'));
    expect(await ilya.ask(type, { ...room, ...fields })).toMatchObject({ status: true });
  }
  const renamed = { id: GROUP, name: 'Дача и баня' };
  expect((await vera.next('renameRoomHappened')).data).toEqual({ room: renamed });
  const repainted = { id: GROUP, avatar: '/media/new.png' };
  expect((await vera.next('changeRoomAvatarHappened')).data).toEqual({ room: repainted });

  const remove = (userId: number) => ilya.ask('deleteUserFromRoom', { ...room, userId });
  // An admin may remove a member but neither the owner nor the group itself.
  expect(await remove(ANNA)).toEqual(refused('FORBIDDEN'));
  expect(await remove(VERA)).toEqual({ status: true });
  expect(await ilya.ask('deleteRoom', room)).toEqual(refused('FORBIDDEN'));
  // Three members again: Petr was added in the loop above and Vera has been removed.
  expect(await petr.ask('getChatMemberCount', chat)).toBe(3);
  // To Vera the group now looks as if it didn't exist, so she gets no count.
  expect(await vera.ask('getChatMemberCount', chat)).toEqual(refused('NOT_FOUND'));
});

test('who comes and who goes is told to the members and to the one whom it is about', async () => {
  const [anna, tablet, ilya, petr] = await connectAll(ANNA, ANNA, ILYA, PETR);
  const { code } = await anna.ask('createRoomInvite', room);
  expect(await petr.ask('joinRoomByInvite', { code })).toEqual({
    status: true,
    roomId: GROUP,
    alreadyMember: false,
  });
  const joined = { ...chat, userId: PETR, status: { isMember: true, canSendMessages: true } };
  // Petr is told as well as the members, and Anna on both of her devices.
  for (const client of [anna, tablet, ilya, petr]) {
    expect((await client.next('chatMemberStatus')).data).toMatchObject(joined);
  }
  // A second use of the invite is no error while he is a member, but it isn't announced again; the
  // last check of this test relies on that.
  expect(await petr.ask('joinRoomByInvite', { code })).toMatchObject({ alreadyMember: true });
  await anna.ask('revokeRoomInvite', room);
  expect(await petr.ask('joinRoomByInvite', { code })).toEqual(refused('INVALID_INVITE'));

  await petr.ask('leaveRoom', room);
  const left = { ...chat, userId: PETR, status: { isMember: false, canSendMessages: false } };
  for (const client of [anna, tablet, ilya, petr]) {
    expect((await client.next('chatMemberStatus')).data).toMatchObject(left);
  }

  await anna.ask('deleteRoom', room);
  for (const [client, userId] of [
    [tablet, ANNA],
    [ilya, ILYA],
  ] as const) {
    const { data } = await client.next('chatMemberStatus');
    expect(data).toMatchObject({ ...chat, userId, status: { isMember: false } });
  }
  // Petr left before the group was deleted. His two events, joined and left, were taken above, so
  // nothing may remain.
  expect(petr.events.filter(({ type }) => type === 'chatMemberStatus')).toEqual([]);
});

test('a new group reaches its members, who come in pages', async () => {
  const [anna, ilya] = await connectAll(ANNA, ILYA);
  const people = context.server.world.people;
  const crowd = Array.from({ length: 150 }, (_, n) => 1000 + n);
  // They must be in the world before the group is made with them.
  for (const id of crowd) people.set(id, { ...people.get(VERA)!, id });

  const fields = { name: 'Двор', users: [ILYA, ...crowd], avatar: '' };
  const { room: made } = await anna.ask<{ room: { id: number } }>('createRoom', fields);
  expect((await ilya.next('chatMemberStatus')).data).toMatchObject({ chatId: made.id });

  const seen: number[] = [];
  // Anna, Ilya and the crowd of 150 make 152: the first page holds 100 and says that there is
  // more, the second holds 52 and ends the list.
  for (const hasMore of [true, false]) {
    const page = { roomId: made.id, offset: seen.length, limit: 100 };
    await ilya.ask('groupUsers', page);
    // The members come in an event, not in the answer to the request.
    const event = await ilya.next<{ id: number }[]>('groupUsers');
    expect(event).toMatchObject({ roomId: made.id, total: 152, hasMore });
    seen.push(...event.data.map(({ id }) => id));
  }
  // The owner comes first, then the others in the order in which they were named.
  expect(seen).toEqual([ANNA, ILYA, ...crowd]);
});
