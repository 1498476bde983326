/*
 * Checks who may do what in a channel, how its history is imported, and how handles are given out.
 * The one channel has Anna as owner, Ilya as admin and Vera as staff, while Petr starts without
 * any tie to it, so each request can be tried from a different rank. Answers are mostly compared
 * whole with `done` or `refused(code)`, and effects on others are awaited as events with `next`.
 * The import test also changes the live import in the server's world to skip its waiting times.
 */
import { archive } from './content/archive';
import { serveTests } from './testServer';

const ANNA = 1;
const ILYA = 2;
const VERA = 3;
const PETR = 4;
const CHANNEL = 70;

const context = serveTests({
  people: [
    { id: ANNA, name: 'Анна Соколова', handle: 'anna_s', seenMinutesAgo: 5 },
    { id: ILYA, name: 'Илья Громов', seenMinutesAgo: 60 },
    { id: VERA, name: 'Вера', seenMinutesAgo: 60 },
    { id: PETR, name: 'Пётр Алёшин', seenMinutesAgo: 60 },
  ],
  groups: [],
  channels: [
    {
      id: CHANNEL,
      title: 'Карты',
      description: '',
      owner: ANNA,
      admins: [ILYA],
      staff: [VERA],
      subscribers: [],
    },
  ],
  bots: [],
  conversations: [],
});

const connectAll = (...people: number[]) => Promise.all(people.map(context.connect));
const refused = (code: string) => ({ status: false, errors: [code] });
const done = { status: true };
const channel = { channelId: CHANNEL };

test('a channel is run by its owner and admins, and read by all', async () => {
  const [anna, ilya, vera, petr, tablet] = await connectAll(ANNA, ILYA, VERA, PETR, PETR);

  expect(await petr.ask('subscribeChannel', channel)).toEqual(done);
  const listed = { channels: { [CHANNEL]: { title: 'Карты' } }, items: [{ id: CHANNEL }] };
  // The tablet has asked for nothing; a subscription made on one device updates the list on the
  // other.
  expect((await tablet.next('groupsAndContacts')).data).toMatchObject(listed);
  // The channel starts with no listed subscribers, yet the count is 4: owner, admin and staff
  // count along with Petr. After he leaves it is 3.
  expect(await petr.ask('getChannelInfo', channel)).toMatchObject({
    channel: { role: null, isSubscribed: true, subscriberCount: 4 },
  });

  // Fields left out of a change stay as they are, which is why the event below still has the empty
  // description.
  const change = { ...channel, title: 'Карты и планы', commentsAllowed: false };
  expect(await vera.ask('editChannel', change)).toEqual(refused('FORBIDDEN'));
  expect(await ilya.ask('editChannel', change)).toEqual(done);
  expect((await petr.next('editChannelHappened')).data).toMatchObject({
    channel: { id: CHANNEL, title: 'Карты и планы', description: '', commentsAllowed: false },
  });

  // Staff may write posts, though the edit above was refused to Vera.
  const post = context.server.say(VERA, { chatId: CHANNEL, chatType: 'channel' }, 'Новая карта');
  expect(await ilya.ask('setChannelSticky', { ...channel, postId: post.id })).toEqual(done);
  const pinned = { channelId: CHANNEL, stickyPostId: post.id };
  expect((await petr.next('channelSticky')).data).toEqual(pinned);

  expect(await petr.ask('unsubscribeChannel', channel)).toEqual(done);
  expect(await anna.ask('getChannelInfo', channel)).toMatchObject({
    channel: { subscriberCount: 3 },
  });
});

test('admins appoint moderators, the owner appoints anybody and may hand the channel over', async () => {
  const [anna, ilya, vera, petr] = await connectAll(ANNA, ILYA, VERA, PETR);
  const appoint = (client: typeof anna, userId: number, role: string | null) =>
    client.ask('setChannelRole', { ...channel, userId, role });

  // An admin can neither make another admin nor take the owner's role, and staff can appoint
  // nobody. Only the staff role is an admin's to give.
  expect(await appoint(ilya, PETR, 'admin')).toEqual(refused('FORBIDDEN'));
  expect(await appoint(ilya, ANNA, null)).toEqual(refused('FORBIDDEN'));
  expect(await appoint(vera, PETR, 'staff')).toEqual(refused('FORBIDDEN'));
  expect(await appoint(ilya, PETR, 'staff')).toEqual(done);
  expect((await petr.next('chatMemberStatus')).data).toMatchObject({
    chatType: 'channel',
    status: { canSendMessages: true },
  });
  // So do the others who run the channel.
  expect((await anna.next('chatMemberStatus')).data).toMatchObject({ userId: PETR });
  // Giving up one's own role needs no higher rank, so Vera may do to herself what she may not do
  // to others.
  expect(await appoint(vera, VERA, null)).toEqual(done);
  expect(await vera.ask('getMyChannels')).toMatchObject({ channels: [] });

  const heir = { ...channel, userId: PETR };
  expect(await ilya.ask('transferChannelOwnership', heir)).toEqual(refused('FORBIDDEN'));
  expect(await anna.ask('transferChannelOwnership', heir)).toEqual(done);
  // The old owner stays on as admin, and Petr's staff role gives way to that of owner. Vera has
  // resigned, and a fourth entry would fail the match.
  expect(await petr.ask('getChannelRoles', channel)).toMatchObject({
    roles: [
      { userId: PETR, role: 'owner' },
      { userId: ANNA, role: 'admin' },
      { userId: ILYA, role: 'admin' },
    ],
  });
});

test('an import copies the history, follows what is new, and ends when it is stopped', async () => {
  const [anna, vera] = await connectAll(ANNA, VERA);
  const start = (tgLink: string) => anna.ask('startChannelImport', { ...channel, tgLink });
  expect(await start('что-то не то')).toEqual(refused('BAD_LINK'));
  // The refused link has left nothing behind: without an import the answer has no `import` field
  // at all.
  expect(await anna.ask('getChannelImportStatus', channel)).toEqual(done);
  expect(await vera.ask('getChannelImportStatus', channel)).toEqual(refused('FORBIDDEN'));

  expect(await start('https://t.me/vash_kanal')).toEqual(done);
  // This is the server's own object, not a copy, so writing to it below steers the running import.
  const { import: running } = context.server.world.channels.get(CHANNEL)!;
  const comesOver = async () => {
    // Makes the next step due at once. Waiting for the message then ensures that one post has come
    // over before the test goes on.
    running!.nextAt = 0;
    expect((await vera.next('message')).data).toMatchObject({ chatId: CHANNEL });
  };
  const status = () => anna.ask('getChannelImportStatus', channel);
  await comesOver();
  expect(await status()).toMatchObject({ import: { phase: 'backfill' } });
  // Leaves a single archived post to copy. The next step brings `imported` up to `archive.length`
  // and the phase to `follow`; the one after it goes beyond, hence the greater number expected
  // below.
  running!.imported = archive.length - 1;
  await comesOver();
  expect(await status()).toMatchObject({ import: { phase: 'follow', stopped: false } });
  await comesOver();

  expect(await anna.ask('stopChannelImport', channel)).toEqual(done);
  // Read only after the stop, so the number can no longer change before it is compared with the
  // status.
  const { imported } = running!;
  expect(imported).toBeGreaterThan(archive.length);
  expect(await status()).toEqual({
    status: true,
    import: { tgChannel: 'vash_kanal', phase: 'follow', stopped: true, imported },
  });
});

test('a story is deleted by its author alone', async () => {
  const [anna, ilya] = await connectAll(ANNA, ILYA);
  const { world } = context.server;
  // A story is an ordinary message on its author's wall, so it is deleted by the same request as a
  // channel post.
  const { id: postId } = world.write(world.openWall(ANNA).chat, { from: ANNA, text: 'Закат' });
  expect(await ilya.ask('deleteChannelPost', { postId })).toEqual(refused('FORBIDDEN'));
  expect(await anna.ask('deleteChannelPost', { postId })).toEqual(done);
  expect(world.messages.has(postId)).toBe(false);
});

test('a handle has one owner, whoever is the first to ask', async () => {
  const [anna, ilya] = await connectAll(ANNA, ILYA);
  const check = (handle: string, kind = 'user') => ilya.ask('checkHandle', { handle, kind });

  // The order of the checks shows in the last row: `anna_s` is taken, but for a bot the missing
  // suffix is reported first. The suffix is kept for bots, so a user is refused with the same
  // code.
  for (const [handle, kind, reason] of [
    ['anna_s', 'user', 'TAKEN'],
    ['anna__s', 'user', 'INVALID'],
    ['support', 'channel', 'RESERVED'],
    ['anna_bot', 'user', 'BOT_SUFFIX'],
    ['anna_s', 'bot', 'BOT_SUFFIX'],
  ]) {
    expect(await check(handle, kind)).toEqual({ status: true, available: false, reason });
  }
  expect(await check('new_maps', 'channel')).toMatchObject({ available: true });

  const handle = 'new_maps';
  // Both requests are under way together, and just one may win. The loser gets CONFLICT, while a
  // later request, made when the owner is settled, gets TAKEN, even from Anna herself for her
  // channel.
  const [first, second] = await Promise.all([
    anna.ask('setUsername', { handle }),
    ilya.ask('setChannelHandle', { ...channel, handle }),
  ]);
  expect(first).toEqual({ status: true, handle });
  expect(second).toEqual(refused('CONFLICT'));
  expect(await anna.ask('setChannelHandle', { ...channel, handle })).toEqual(refused('TAKEN'));

  expect(await ilya.ask('resolveHandle', { handle })).toMatchObject({ kind: 'user', id: ANNA });
  // Taking a new handle gives up the old one, which now leads nowhere.
  expect(await ilya.ask('resolveHandle', { handle: 'anna_s' })).toMatchObject({ status: false });
});
