// @vitest-environment jsdom
/** Whatever becomes of a request that changes something: what its user is told is what the server holds. */
import { twice, type ChangingType } from '@/lib/twice';

import { aMoment } from './aMoment';
import { startClient } from './client';
import { WAIT_MS } from './patience.mts';
import { drawPhoto } from '../server/pictures';
import { startServer, type LocalServer } from '../server/start';
import { TestClient } from '../server/testClient';
import { newBot as makeBot } from '../server/world/bots';
import type { Bot, Channel, Group } from '../server/world/records';
import { publishStory } from '../server/world/stories';

/**
 * The modules load when this is called, not along with the test file. They are spread into one
 * object, where a later module would win over an earlier one with the same name.
 */
const load = async () => ({
  ...(await import('@/bots/requests')),
  ...(await import('@/channels/comments')),
  ...(await import('@/channels/import/telegramImport')),
  ...(await import('@/channels/requests')),
  ...(await import('@/channels/selectors')),
  ...(await import('@/chats/deletion/requests')),
  ...(await import('@/chats/member/requests')),
  ...(await import('@/chats/member/selectors')),
  ...(await import('@/chats/requests')),
  ...(await import('@/chats/timeline')),
  ...(await import('@/lib/device')),
  ...(await import('@/lib/keepTrying')),
  ...(await import('@/lib/request')),
  ...(await import('@/lib/requestsUnderWay')),
  ...(await import('@/messages/deletion')),
  ...(await import('@/messages/outbox/outbox')),
  ...(await import('@/messages/outbox/sendMessage')),
  ...(await import('@/messages/reactions/requests')),
  ...(await import('@/messages/requests')),
  ...(await import('@/messages/scheduled/requests')),
  ...(await import('@/people/groups/requests')),
  ...(await import('@/people/handles/requests')),
  ...(await import('@/people/profile/requests')),
  ...(await import('@/people/reports/requests')),
  ...(await import('@/platform/files/blobFiles')),
  ...(await import('@/session/invitations/requests')),
  ...(await import('@/settings/devices/requests')),
  ...(await import('@/stories/publishing/publish')),
  ...(await import('@/stories/requests')),
  ...(await import('@/sync/catchUp/refreshPages')),
});

const [ANNA, MAXIM, ELENA] = [1, 2, 3];
const CHAT = { chatId: MAXIM, chatType: 'user' } as const;
/**
 * In whole seconds, on a full minute, a day ahead. If the clock stood at 1,000,000,000 ms, that
 * would be 16,666 minutes * 60 + 86,400 = 1,086,360.
 */
const TOMORROW = Math.floor(Date.now() / 60_000) * 60 + 86_400;

let server: LocalServer;
let app: Awaited<ReturnType<typeof startClient<Awaited<ReturnType<typeof load>>>>>;

/** One change: how its user makes it, and how often the server has made it. */
interface Change {
  /**
   * What it resolves to is what the user is told, read by `isTold`, unless `seen` is given.
   */
  make: () => Promise<unknown>;
  /**
   * A number where a repeat could add something: 1 is right, and 2 betrays that the change was
   * carried out twice. Yes and no become 1 and 0 in the comparison.
   */
  made: () => number | boolean | undefined;
  /** What the user sees, where `make` doesn't tell. */
  seen?: () => number | boolean | undefined;
  /** What somebody else, or another device, does to the same thing while nobody answers: it has to stay. */
  newer?: () => unknown;
}

/** Each has things of its own, so that all can happen at the same time. `isRefused`: the server refuses them once. */
const changes = (isRefused: boolean): Record<ChangingType, Change> => {
  // Read at call time, so both the server and the app have to be up before the table is made.
  const { api, dispatch, state } = app;
  const { world, say, received } = server;
  // `Object.assign` hands back the person's own record, so `me` shows later changes. The values
  // set here give onboarding something to complete and the photo deletion something to delete.
  const me = Object.assign(world.people.get(ANNA)!, {
    isAdmin: true,
    needsOnboarding: true,
    photos: ['/a.png', '/b.png'],
  });
  // Counts instead of merely finding, because a creation that was repeated shows as two things
  // with the same name.
  const count = (list: Iterable<{ name?: string; title?: string; text?: string }>, name: string) =>
    [...list].filter((one) => [one.name, one.title, one.text].includes(name)).length;
  /** For what leaves no trace in the server's world. */
  const carriedOut = (type: string) => () =>
    received.filter((request) => request.type === type).length > Number(isRefused);

  // The group and its chat share one id. The members returned are those of the chat itself, so
  // `made` sees who joins or leaves.
  const newRoom = (owner = ANNA, members: number[] = []) => {
    const id = world.newId();
    const photos = ['/a.png'];
    const group: Group = { id, name: 'Дача', avatar: '/a.png', photos, owner, admins: new Set() };
    world.groups.set(id, group);
    const chat = world.addChat(owner, { chatId: id, chatType: 'group' }, [owner, ...members]);
    return { id, group, members: chat.members };
  };
  // Like a room, except that rights lie in a map of roles, where the owner has an entry too.
  const newChannel = (owner = ANNA, members: number[] = []) => {
    const id = world.newId();
    const facts = { title: 'Двор', description: '', avatar: '', commentsAllowed: true };
    const channel: Channel = {
      id,
      ...facts,
      stickyPostId: null,
      roles: new Map([[owner, 'owner']]),
    };
    world.channels.set(id, channel);
    const chat = world.addChat(owner, { chatId: id, chatType: 'channel' }, [owner, ...members]);
    return { id, channel, members: chat.members };
  };
  // Works only once `garden` exists further down; called sooner it would throw.
  const newPost = () => say(ANNA, { chatId: garden.id, chatType: 'channel' }, 'Пост').id;
  const newMessage = () => say(ANNA, CHAT, 'Привет').id;
  // `place` is spread last, so a bot can start out in groups and channels already.
  const newBot = (handle: string, place: Partial<Bot> = {}) => {
    const bot = makeBot({ id: world.newId(), name: 'Бот', handle, owner: ANNA, ...place });
    world.bots.set(bot.id, bot);
    return bot;
  };
  const newPlan = () => {
    const message = { localId: 'a', text: 'Потом' } as Parameters<
      typeof world.scheduled.add
    >[0]['message'];
    const facts = { ...CHAT, from: ANNA, scheduleDate: TOMORROW, createdAt: 0, message };
    return world.scheduled.add(facts).id;
  };
  // Looked up afresh each time: a cancelled plan has to come out as missing.
  const plan = (id: number) => world.scheduled.find(id, ANNA);

  // Each room is set up for what happens to it: Elena can be removed from the first and user 7
  // promoted there, the second is deleted, Anna leaves the third and joins the fourth.
  const [house, doomed, left, open] = [
    newRoom(ANNA, [ELENA, 7]),
    newRoom(),
    newRoom(MAXIM, [ANNA]),
    newRoom(MAXIM),
  ];
  const [bare, closed] = [newRoom(), newRoom()];
  // One invitation is there to be revoked, the other to be used. `house` gets none, since creating
  // one there is a change of its own.
  closed.group.invitation = 'closed';
  open.group.invitation = 'open';
  const [garden, street, gone, given] = [
    newChannel(),
    newChannel(MAXIM),
    newChannel(),
    newChannel(),
  ];
  // Anna is a member here from the start, so that there is something to unsubscribe from, as
  // `street` is there to subscribe to.
  const quiet = newChannel(MAXIM, [ANNA]);
  // Elena already helps to run the channel before it is handed over to her.
  given.channel.roles.set(ELENA, 'admin');
  const source = { tgChannel: 'news', phase: 'follow', stopped: false, imported: 0 } as const;
  // An import under way, so that it can be stopped. Its next turn lies at infinity, a time that no
  // clock reaches.
  given.channel.import = { ...source, startedBy: ANNA, nextAt: Infinity };
  // The bot starts in one group and one channel, from which it is removed, and is added to two
  // others. That way adding and removing don't undo each other.
  const bot = newBot('one_bot', { groups: new Set([bare.id]), channels: new Set([given.id]) });
  const [dead, fresh] = [newBot('two_bot'), newBot('three_bot')];
  // Kept as a plain string, because the bot's record will hold the new token after the rotation.
  const token = fresh.token;
  const [post, unwanted, discussed] = [newPost(), newPost(), newPost()];
  const [edited, deleted, liked, pinned] = [newMessage(), newMessage(), newMessage(), newMessage()];
  const [moved, cancelled] = [newPlan(), newPlan()];
  // A message from each of the three makes sure that Anna has a chat with them. The first gets
  // blocked, the second unblocked, and the chat with the third is deleted.
  const [friend, foe, stranger] = [4, 5, 6].map((chatId) => {
    say(chatId, { chatId: ANNA, chatType: 'user' }, 'Привет');
    return world.openChat(ANNA, { chatId, chatType: 'user' })!;
  });
  // Already blocked, or unblocking would have nothing to show.
  foe.blockedBy.add(ANNA);
  // Noted before anybody can write more, since the deletion must reach exactly this far.
  const lastWord = stranger.messages.at(-1)!.id;
  const keys = () => [...world.invitations.values()].filter(({ owner }) => owner === ANNA);
  // The keys of this moment, while `keys` counts anew at each call. The difference tells how many
  // were generated.
  const known = keys().map(({ code }) => ({ code, used: false }));

  // A function, as the history is loaded only after this table is made. Before that there is
  // nothing to read here.
  const held = () => state().messages.byChat.get(`user:${MAXIM}`)!;
  // The app shows a block by not letting its user write, so that is what gets asked.
  const isBlocked = (userId: number) => !api.selectCanSend(`user:${userId}`)(state());
  const deviceId = app.storage.get('device_uuid')!;
  const phone = { recordID: '1', phoneNumbers: [{ number: '+70000000009' }] };
  const story = publishStory(world, { from: MAXIM, text: '', audience: 'everyone' });
  const uri = api.keepBlob(new Blob([new Uint8Array(drawPhoto('tent', 40, 30))]));
  const media = { uri, kind: 'image', mime: 'image/png', name: 'a' } as const;
  const toldOf = (user: number) => world.openWall(user);

  // Filled when `addPushReceiver` is pressed and awaited by `removePushReceiver`. The presses
  // begin in the table's order, so the adding has to stay above the removing.
  let pushes: Promise<unknown>;

  return {
    addBotToChannel: {
      make: () => dispatch(api.addBotToChannel(bot.id, garden.id)),
      made: () => bot.channels.has(garden.id),
    },
    addBotToGroup: {
      make: () => dispatch(api.addBotToGroup(bot.id, house.id)),
      made: () => bot.groups.has(house.id),
    },
    addExternalResourceById: {
      make: () => api.request('addExternalResourceById', { id: discussed, join: true }),
      made: () =>
        world
          .openChat(MAXIM, { chatId: discussed, chatType: 'external-resource' })
          ?.members.has(ANNA),
    },
    addPushReceiver: {
      make: () => (pushes = api.request('addPushReceiver', { userId: ANNA })),
      made: carriedOut('addPushReceiver'),
    },
    addUserToRoom: {
      make: () => dispatch(api.addUsersToRoom(house.id, [MAXIM])),
      made: () => house.members.has(MAXIM),
    },
    blockUser: {
      make: () => dispatch(api.blockUser(4)),
      made: () => friend.blockedBy.has(ANNA),
      seen: () => isBlocked(4),
    },
    changeRoomAvatar: {
      make: () => dispatch(api.changeRoomAvatar(house.id, '/b.png')),
      made: () => house.group.avatar === '/b.png',
      // Neither the old picture nor the one asked for, so a repeated request that overwrites it
      // can't go unnoticed. The other `newer` values are chosen in the same way.
      newer: () => (house.group.avatar = '/c.png'),
    },
    completeOnboarding: {
      make: () => api.request('completeOnboarding'),
      made: () => !me.needsOnboarding,
    },
    createRoomInvite: {
      // A code alone isn't enough: it has to be the one that the server holds. After somebody's
      // newer code, the answer that finally comes has to name that one.
      make: async () => {
        const code = await dispatch(api.createRoomInvite(house.id));
        return !!code && code === house.group.invitation;
      },
      made: () => !!house.group.invitation,
      // There is still an invitation after this, so `made` stays true and the change doesn't count
      // as overtaken.
      newer: () => (house.group.invitation = 'newer'),
    },
    deleteRoomAvatar: {
      make: () => dispatch(api.deleteRoomAvatar(bare.id)),
      made: () => !bare.group.avatar,
      newer: () => (bare.group.avatar = '/c.png'),
    },
    editChannel: {
      make: () => dispatch(api.editChannel(garden.id, { title: 'Сад' })),
      made: () => garden.channel.title === 'Сад',
      newer: () => (garden.channel.title = 'Огород'),
    },
    editScheduledMessage: {
      make: () => dispatch(api.updateScheduledMessage(moved, { text: 'Позже' })),
      made: () => plan(moved)?.message.text === 'Позже',
      // The plan must still exist at this point; others change it only once the server has made
      // Anna's edit.
      newer: () => (plan(moved)!.message.text = 'Ещё позже'),
    },
    joinRoomByInvite: {
      make: () => dispatch(api.joinRoomByInvite('open')),
      made: () => open.members.has(ANNA),
    },
    messageEdit: {
      make: () => dispatch(api.editMessage(edited, 'Правка')),
      made: () => world.messages.get(edited)?.text === 'Правка',
      newer: () => (world.messages.get(edited)!.text = 'Новее'),
    },
    messageReport: {
      make: () => dispatch(api.reportMessage(`user:${MAXIM}`, liked, 'spam')),
      made: carriedOut('messageReport'),
    },
    renameRoom: {
      make: () => dispatch(api.renameRoom(house.id, 'Дом')),
      made: () => house.group.name === 'Дом',
      newer: () => (house.group.name = 'Усадьба'),
    },
    reportChat: {
      make: () => dispatch(api.reportChat(house.id, 'group', 'spam')),
      made: carriedOut('reportChat'),
    },
    reportPost: {
      make: () => dispatch(api.reportPost(story.id, 'spam')),
      made: carriedOut('reportPost'),
    },
    reportUser: {
      make: () => dispatch(api.reportUser(MAXIM, 'spam')),
      made: carriedOut('reportUser'),
    },
    revokeOtherSessions: {
      make: () => dispatch(api.revokeOtherSessions()),
      // The laptop is asked about because the tablet is also logged out by `revokeSession`, which
      // would prove nothing about this change.
      made: () => !world.devices.find(ANNA, 'laptop'),
    },
    revokeRoomInvite: {
      make: () => dispatch(api.revokeRoomInvite(closed.id)),
      made: () => !closed.group.invitation,
      newer: () => (closed.group.invitation = 'renewed'),
    },
    rotateBotToken: {
      make: async () => {
        const renewed = await dispatch(api.rotateBotToken(fresh.id));
        // A token that the server has replaced since would be useless to the user, so being told a
        // stale one counts as failure.
        return renewed.ok && renewed.token === fresh.token;
      },
      made: () => fresh.token !== token,
    },
    saveMobileContacts: {
      make: () => api.request('saveMobileContacts', { deviceId, contacts: [phone] }),
      made: () => world.devices.find(ANNA, deviceId)?.contacts?.length === 1,
    },
    setBotAvatar: {
      make: () => dispatch(api.setBotAvatar(bot.id, '/b.png')),
      made: () => bot.avatar === '/b.png',
      newer: () => (bot.avatar = '/c.png'),
    },
    setBotDescription: {
      make: () => dispatch(api.setBotDescription(bot.id, { about: 'Болтает' })),
      made: () => bot.about === 'Болтает',
      newer: () => (bot.about = 'Молчит'),
    },
    setBotHandle: {
      make: () => dispatch(api.setBotHandle(bot.id, 'parrot_bot')),
      made: () => bot.handle === 'parrot_bot',
      newer: () => (bot.handle = 'raven_bot'),
    },
    setBotName: {
      make: () => dispatch(api.setBotName(bot.id, 'Попугай')),
      made: () => bot.name === 'Попугай',
      newer: () => (bot.name = 'Ворон'),
    },
    setBotPrivacy: {
      make: () => dispatch(api.setBotPrivacy(bot.id, false)),
      made: () => !bot.privacy,
    },
    setChannelHandle: {
      make: () => dispatch(api.setChannelHandle(garden.id, 'garden_news')),
      made: () => garden.channel.handle === 'garden_news',
      newer: () => (garden.channel.handle = 'street_news'),
    },
    setChannelRole: {
      make: () => dispatch(api.setChannelRole(garden.id, ELENA, 'staff')),
      made: () => garden.channel.roles.get(ELENA) === 'staff',
      newer: () => garden.channel.roles.set(ELENA, 'admin'),
    },
    setChannelSticky: {
      make: () => dispatch(api.setChannelSticky(garden.id, post)),
      made: () => garden.channel.stickyPostId === post,
      seen: () => api.selectChannelById(garden.id)(state())?.stickyPostId === post,
      newer: () => (garden.channel.stickyPostId = discussed),
    },
    setChatReaction: {
      make: () => dispatch(api.setChatReaction(discussed, 'external-resource', 'love')),
      // The length, not just whether there is one: a repeat that adds a second reaction gives 2.
      made: () => world.messages.get(discussed)?.reactionsGiven.length,
    },
    setProfile: {
      make: () => dispatch(api.setProfile({ career: 'Пекарь' })),
      made: () => me.about.career === 'Пекарь',
      newer: () => (me.about.career = 'Врач'),
    },
    setRoomRole: {
      make: () => dispatch(api.setRoomRole(house.id, 7, 'admin')),
      made: () => house.group.admins.has(7),
    },
    setStoryAuthorHidden: {
      make: () => api.setStoryAuthorHidden(MAXIM, true),
      made: () => toldOf(MAXIM).hiddenFrom.has(ANNA),
    },
    setStoryNotify: {
      make: () => api.setStoryNotify(MAXIM, true),
      made: () => toldOf(MAXIM).followers.has(ANNA),
    },
    setUsername: {
      make: () => dispatch(api.setUsername('anna_new')),
      made: () => me.handle === 'anna_new',
      newer: () => (me.handle = 'anna_newer'),
    },
    stopChannelImport: {
      make: () => dispatch(api.stopTelegramImport(given.id)),
      made: () => given.channel.import?.stopped,
      // A fresh import that Elena started. A repeated stop, meant for the earlier one, has to
      // leave it running.
      newer: () => (given.channel.import = { ...source, startedBy: ELENA, nextAt: Infinity }),
    },
    subscribeChannel: {
      make: () => dispatch(api.subscribeChannel(street.id, true)),
      made: () => street.members.has(ANNA),
    },
    transferChannelOwnership: {
      make: () => dispatch(api.transferChannelOwnership(given.id, ELENA)),
      made: () => given.channel.roles.get(ELENA) === 'owner',
    },
    unBlockUser: {
      make: () => dispatch(api.unblockUser(5)),
      made: () => !foe.blockedBy.has(ANNA),
      seen: () => !isBlocked(5),
    },
    unsubscribeChannel: {
      make: () => dispatch(api.subscribeChannel(quiet.id, false)),
      made: () => !quiet.members.has(ANNA),
    },
    updateChat: {
      make: () => dispatch(api.setSticky(MAXIM, 'user', pinned, true)),
      made: () => world.findChat(ANNA, CHAT)?.sticky.includes(pinned),
      seen: () => state().chats.sticky[`user:${MAXIM}`]?.includes(pinned) ?? false,
    },
    updateChatMemberSettings: {
      make: () => dispatch(api.setChatMuted(MAXIM, 'user', true)),
      made: () => me.muted.has(`user:${MAXIM}`),
      seen: () => !!state().chatMember.muted[`user:${MAXIM}`],
    },

    cancelScheduledMessage: {
      make: async () => {
        const result = await dispatch(api.cancelScheduledMessage(cancelled));
        // A repeat after an unheard success finds nothing to cancel. The plan is gone either way,
        // so that counts as done.
        return result.ok || result.error === 'SCHEDULE_NOT_FOUND';
      },
      made: () => !plan(cancelled),
    },
    deleteBot: {
      make: () => dispatch(api.deleteBot(dead.id)),
      made: () => !world.bots.has(dead.id),
    },
    deleteChannel: {
      make: () => dispatch(api.deleteChannel(gone.id)),
      made: () => !world.channels.has(gone.id),
    },
    deleteChannelPost: {
      make: () => dispatch(api.deleteChannelPost(unwanted)),
      made: () => !world.messages.has(unwanted),
    },
    deleteChat: {
      make: () => dispatch(api.deleteChat(6, 'user', false)),
      // Compared for equality: a repeat that deleted up to the newest message would move this mark
      // past `lastWord` and take the unread one along.
      made: () => stranger.deletedUpTo.get(ANNA) === lastWord,
      newer: () => say(6, { chatId: ANNA, chatType: 'user' }, 'Ещё не читала'),
    },
    deleteProfilePhoto: {
      make: () => dispatch(api.deleteProfilePhoto({ targetType: 'user', id: ANNA }, '/b.png')),
      made: () => !me.photos.includes('/b.png'),
    },
    deleteRoom: {
      make: () => dispatch(api.deleteRoom(doomed.id)),
      made: () => !world.groups.has(doomed.id),
    },
    deleteUserFromRoom: {
      make: () => dispatch(api.removeUserFromRoom(house.id, ELENA)),
      made: () => !house.members.has(ELENA),
    },
    leaveRoom: {
      make: () => dispatch(api.leaveRoom(left.id)),
      made: () => !left.members.has(ANNA),
      seen: () => !state().chats.items.get(`group:${left.id}`),
    },
    messageDelete: {
      make: () => dispatch(api.deleteMessage(deleted)),
      made: () => !world.messages.has(deleted),
      seen: () => !held().entities.has(deleted),
    },
    removeBotFromChannel: {
      make: () => dispatch(api.removeBotFromChannel(bot.id, given.id)),
      made: () => !bot.channels.has(given.id),
    },
    removeBotFromGroup: {
      make: () => dispatch(api.removeBotFromGroup(bot.id, bare.id)),
      made: () => !bot.groups.has(bare.id),
    },
    removePushReceiver: {
      // Both concern the same receiver, so the removal waits for the adding to be answered. If the
      // adding fails, this fails with it.
      make: () => pushes.then(() => api.request('removePushReceiver', { userId: ANNA })),
      made: carriedOut('removePushReceiver'),
    },
    revokeSession: {
      make: () => dispatch(api.revokeSession('tablet')),
      made: () => !world.devices.find(ANNA, 'tablet'),
    },

    createBot: {
      make: () => dispatch(api.createBot('Эхо', 'new_echo_bot')),
      made: () => count(world.bots.values(), 'Эхо'),
    },
    createChannel: {
      make: () => dispatch(api.createChannel('Новости')),
      made: () => count(world.channels.values(), 'Новости'),
    },
    createRoom: {
      make: () => dispatch(api.createRoom('Поход', [MAXIM])),
      made: () => count(world.groups.values(), 'Поход'),
    },
    generateInviteKeys: {
      make: () => dispatch(api.generateInviteKeys(5, known)),
      // In portions of five: 5 new keys give 1, a repeated request with 10 gives 2, and 3 keys
      // would give 0.6, which no comparison accepts.
      made: () => (keys().length - known.length) / 5,
    },
    message: {
      make: () => dispatch(api.sendMessage(MAXIM, 'user', 'Новое')),
      made: () => count(world.findChat(ANNA, CHAT)!.messages, 'Новое'),
      // Entries whose id isn't above zero are left out, so a message counts as seen only with an
      // id like those on the server.
      seen: () =>
        count(
          held()
            .entities.values()
            .filter(({ id }) => id > 0),
          'Новое',
        ),
    },
    publishStory: {
      make: async () => {
        const sunset = { media: { kind: 'image', asset: media }, caption: 'Закат' } as const;
        // The publishing reports its outcome as a word, and any other word than this one counts as
        // not done.
        return (
          (await dispatch(api.publish({ ...sunset, audience: 'everyone' }, () => {}))) ===
          'published'
        );
      },
      made: () => count(world.openWall(ANNA).chat.messages, 'Закат'),
    },
    setMessageReaction: {
      make: () => dispatch(api.setMessageReaction(liked, 'love')),
      made: () => world.messages.get(liked)?.reactionsGiven.length,
      // A message without reactions may lack the list altogether, which has to compare as 0 with
      // the server's count.
      seen: () => held().entities.get(liked)?.userReactions?.length ?? 0,
    },
    startChannelImport: {
      make: () => dispatch(api.startTelegramImport(garden.id, 't.me/garden')),
      made: () => !!garden.channel.import,
    },
  };
};

/** Stands for 20 s, of which most requests wait 15 s. */
const CUT_MS = 500;

/**
 * Requests answer in different shapes. `{ ok: false }` is a no although an object is truthy, an id
 * or `true` is a yes, and null or undefined a no. Null is tested first because its type is
 * "object" as well.
 */
const isTold = (answer: unknown) =>
  answer !== null && typeof answer === 'object' && 'ok' in answer ? answer.ok === true : !!answer;

// The second value says whether the server must have made each change in the end. Where it is
// false, no outcome is prescribed, but the user still has to be told the truth about it.
test.each([
  ['refused', false],
  ['unheard', true],
  ['cut off for 20 s', true],
  ['cut off twice', true],
  ['cut off while others change the same', true],
  ['lost on its way', false],
])('whatever is %s, its user is told the truth', async (fault, isMade) => {
  server = await startServer({ quiet: true });
  app = await startClient(server, load);
  await app.openAs(ANNA);
  const { api, dispatch, Messenger, state } = app;
  // Retries follow each other within 50 ms, so that the test needn't sit out the app's usual
  // pauses.
  Object.assign(api.pauses, { firstMs: 5, longestMs: 50, rarestMs: 50 });
  const others = ['tablet', 'laptop'].map(
    (uuid) => new TestClient(server, server.tokenFor(ANNA), uuid),
  );
  // Both devices have to be known to the server before the changes that log them out.
  for (const device of others) await device.next('start');
  // Comes before `changes`, which takes the keys that exist at that moment for the known ones.
  await api.getInviteKeys();
  const isLost = fault.startsWith('lost');
  // True for "refused" alone. There the first request arrives without being carried out, so
  // changes that leave no trace need a second one to count as made.
  const table = Object.entries(changes(!isMade && !isLost));
  // A busy server may refuse it at first, and the chat's screen asks again.
  while (!(await dispatch(api.loadHistory(MAXIM, 'user'))));
  // Loaded before any fault is set up: `seen` reads from these, the blocks of users 4 and 5 among
  // them.
  await Promise.all([
    dispatch(api.loadTimeline()),
    dispatch(api.loadMyChannels()),
    dispatch(api.loadChatMemberStatus(4, 'user')),
    dispatch(api.loadChatMemberStatus(5, 'user')),
  ]);

  const isCut = fault.startsWith('cut');
  const emit = Messenger.emit.bind(Messenger);
  // Of the cases without a cut, both "lost" and "unheard" fail the first request of each type.
  // They differ in whether it reaches the server.
  const isUnheardOnce = isLost || (isMade && !isCut);
  const unheard = new Set(isUnheardOnce ? table.map(([type]) => type as string) : []);
  Messenger.emit = async (event, payload, patienceMs = 15_000, isRepeatable) => {
    // A cut of 20 s is played in 500 ms, so a request that would give up before its end has to
    // give up sooner here as well: after 250 ms instead of 15 s. Those with 20 s of patience or
    // more keep it.
    const isInVain = state().connection.status !== 'connected' && patienceMs < 20_000;
    // `delete` is true just once per type, so the first request goes unheard and its repeats get
    // through.
    const isUnheard = unheard.delete((payload as { type: string }).type);
    const send = () => emit(event, payload, isInVain ? CUT_MS / 2 : patienceMs, isRepeatable);
    if (!isUnheard) return send();
    // Unheard means that the server carries it out and its answer is dropped. A lost one is never
    // sent. Both end in the same error, so the app can't tell them apart.
    if (!isLost) await send();
    throw new api.Unheard('operation has timed out');
  };
  // Set up after the loading above, and for the types in the table alone.
  for (const [type] of table) {
    if (isCut) server.faults.holdAnswers(type);
    else if (!isMade && !isLost) server.faults.refuseNext(type, ['INTERNAL']);
  }
  const press = async ([type, { make, seen }]: (typeof table)[number]) => {
    const answer = await make();
    // Where the user looks at the screen instead, the answer is left undefined, so that it can't
    // be mistaken for a no further down.
    return [type, seen ? undefined : isTold(answer)] as const;
  };
  // All are pressed at once and not awaited yet: during a cut the answers are held, and waiting
  // here would keep the cut from ever coming.
  const pressed = Promise.all(table.map(press));
  /** What others have made something else of. */
  const overtaken = new Set<string>();
  if (isCut) {
    await aMoment();
    if (fault.includes('others')) {
      const contested = table.filter(([, { newer }]) => newer);
      // Others may act only after the server has made each of these changes. A request arriving
      // later would rightly overwrite theirs, and nothing would be proved.
      await vi.waitFor(() => expect(contested.filter(([, { made }]) => !made())).toEqual([]));
      for (const [type, { made, newer }] of contested) {
        newer!();
        // Asked again, because not every newer act undoes the change: a further message leaves the
        // deletion of a chat as it was, while a newer name replaces Anna's.
        if (!made()) overtaken.add(type);
      }
    }
    // The first attempt to reconnect comes after exactly 500 ms, without the usual random spread,
    // so the cut has a known length. It has to be set before the connection breaks.
    Messenger.socket!.io.reconnectionDelay(CUT_MS).randomizationFactor(0);
    server.faults.cut(ANNA);
    if (fault.includes('twice')) {
      // Renaming the room stands for all the others: its second request shows that the app has
      // reconnected and asks again. That is when the second cut falls.
      const renamings = () => server.received.filter(({ type }) => type === 'renameRoom').length;
      await vi.waitFor(() => expect(renamings()).toBe(2), { timeout: WAIT_MS / 6 });
      server.faults.cut(ANNA);
    }
    // Lifted only after the last cut. Released earlier, the held answers could still arrive over
    // the old connection.
    server.faults.clear();
  }
  const told = new Map(await pressed);
  await vi.waitFor(() => expect(state().connection.status).toBe('connected'));
  // What nobody can know yet is known by the next press, on a busy server by a later one.
  const mayAskAgain = isCut || !!process.env.HABITS;
  // Changes with a `seen` have undefined here and are never pressed again; neither is one that was
  // already confirmed.
  const isOpen = (type: string) => twice(type) === 'more' && told.get(type) === false;
  // At most five further presses. The comparison below still demands a single change, so pressing
  // again must not make a second bot or room.
  for (let presses = 0; isMade && mayAskAgain && presses < 5; presses++) {
    const again = table.filter(([type]) => isOpen(type));
    // One at a time, each new answer replacing the earlier no.
    for (const change of again) told.set(...(await press(change)));
  }

  // The chat's screen looks at what it shows after each cut.
  const shown = () => [...state().messages.byChat.get(`user:${MAXIM}`)!.entities.keys()];
  // News about messages may have been missed during a cut, and `seen` reads the messages held by
  // the app.
  await dispatch(api.refreshNear(CHAT, shown));

  const results = (tell: (type: string, change: Change) => unknown) =>
    Object.fromEntries(table.map(([type, change]) => [type, Number(tell(type, change))]));
  const compare = () => {
    const held = results((_, { made }) => made());
    // This holds in every case: what is told or seen equals what the server has. For an overtaken
    // change that means a no, as what Anna asked for is no longer there.
    expect(results((type, { seen }) => (seen ? seen() : told.get(type)))).toEqual(held);
    // Where changes must succeed, each has to be there exactly once, except for the overtaken
    // ones, which must be 0. A 1 there would mean that a repeat had wiped out somebody's newer
    // change.
    if (isMade) expect(held).toEqual(results((type) => !overtaken.has(type)));
  };
  // Some of the app's state may settle a little after the answers, so both comparisons are tried
  // until they hold together.
  await vi.waitFor(compare, { timeout: WAIT_MS / 6 });
  for (const device of others) device.close();
  app.close();
  await server.close();
  // Read after everything is closed, so that complaints from the late retries and the closing
  // itself are included.
  expect(server.complaints).toEqual([]);
});
