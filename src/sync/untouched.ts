/**
 * Some things are set by others, too, or by the user's other device. Before such a change goes out a second time,
 * because its answer got lost, it has to be known that nobody has set something newer.
 */
import { loadMyBots } from '@/bots/requests';
import { askForStatus } from '@/channels/import/telegramImport';
import { loadChannelRoles, loadMyChannels } from '@/channels/requests';
import { selectChannelById } from '@/channels/selectors';
import { loadTimeline } from '@/chats/timeline';
import type { SessionRequests } from '@/lib/request';
import { type Look, lookBeforeRepeating } from '@/lib/untilAnswered';
import { decodeEntities } from '@/messages/decodeEntities';
import { requestHistory } from '@/messages/requests';
import { loadScheduledMessages } from '@/messages/scheduled/requests';
import { chatKeyOf } from '@/messages/slice';
import { getRoomInvite } from '@/people/groups/requests';
import { loadMyUsername } from '@/people/handles/requests';
import { getProfileForEdit } from '@/people/profile/requests';
import { birthdayInputToIso, birthdayToInput } from '@/settings/profile/birthday';
import { parseChatKey } from '@/store/chatKey';
import type { AppStore, AppThunk, RootState } from '@/store/types';
import { normalizeImageUri } from '@/ui/format/imageUri';

/**
 * null and undefined differ: null says that the thing isn't there, undefined that nothing could be
 * learnt. lookFor turns the first into false and passes the second on.
 */
type Facts = object | null | undefined;

interface Thing {
  /** What the change sets. */
  wanted: object;
  /** As this device knew it before the change, where it did. */
  held?: Facts;
  /** As the server has it, undefined when that can't be learnt now. */
  ask: () => Promise<Facts>;
}

/**
 * Reads what is held at the moment it is called, while ask runs later. It therefore has to be
 * called before the change reaches the store.
 */
type Find = (store: AppStore) => Thing;

/**
 * For things that a load puts into the store: the same read serves for the state before the change
 * and for the server's state after the load.
 */
const inStore =
  (
    wanted: object,
    read: (state: RootState) => Facts,
    load: () => AppThunk<Promise<boolean>>,
  ): Find =>
  ({ dispatch, getState }) => ({
    wanted,
    held: read(getState()),
    // The state is fetched again after the load, as the earlier object wouldn't show what came in.
    // A failed load gives undefined; a load that succeeds without the thing gives null.
    ask: async () => ((await dispatch(load())) ? (read(getState()) ?? null) : undefined),
  });

/**
 * Rooms come with the timeline, so the whole of it is loaded for one room.
 */
const inGroup = (roomId: number, wanted: object) =>
  inStore(
    wanted,
    ({ chats }) => chats.rooms[roomId],
    () => loadTimeline(),
  );

const inChannel = (channelId: number, wanted: object) =>
  inStore(wanted, selectChannelById(channelId), loadMyChannels);

/**
 * Nothing is held for a bot, so the look succeeds only if the server already has the wanted
 * values.
 */
const inBot =
  (botId: number, wanted: object): Find =>
  ({ dispatch }) => ({
    wanted,
    async ask() {
      // A bot that is missing from the list gives null, a list that didn't come gives undefined.
      const bots = (await dispatch(loadMyBots()))?.bots;
      return bots ? (bots.find(({ id }) => id === botId) ?? null) : undefined;
    },
  });

const inMessage =
  (messageId: number, wanted: object): Find =>
  ({ getState }) => {
    const { messages } = getState();
    const key = chatKeyOf(messages, messageId);
    // A message that this device doesn't know can't be compared, so null makes the look fail
    // without asking the server.
    if (!key) return { wanted, ask: () => Promise.resolve(null) };
    const { entities, ids } = messages.byChat.get(key)!;
    const { chatId, chatType } = parseChatKey(key);
    // Collected together with the held text, so a deletion during the look doesn't move the end of
    // the page.
    const later = ids.filter((id) => id > messageId);
    return {
      wanted,
      held: entities.get(messageId),
      async ask() {
        // The nearest later id bounds the page: for message 10 with 12 and 15 after it that is 12.
        // The case of no later message is handled apart, because Math.min() without arguments
        // gives Infinity.
        const end = later.length ? Math.min(...later) : 0;
        const { page, decided } = await requestHistory(chatId, chatType, end);
        // Without a page, decided tells whether that is final (null) or the answer just didn't
        // come (undefined).
        if (!page) return decided ? null : undefined;
        // Searched for in the page itself and not in the store, which may have changed during the
        // wait.
        return page.messages.find(({ id }) => id === messageId) ?? null;
      },
    };
  };

/**
 * Maps a request type to the way its target is found; types that aren't listed get no look. Ids
 * are taken out of the fields first, because everything left in wanted is compared by name with
 * the server's record.
 */
const THINGS: { [Type in keyof SessionRequests]?: (fields: SessionRequests[Type]) => Find } = {
  messageEdit: ({ messageId, text }) => inMessage(messageId, { text }),
  editScheduledMessage: ({ scheduledId, ...wanted }) =>
    inStore(
      wanted,
      ({ scheduled }) => scheduled.items[scheduledId],
      () => loadScheduledMessages(),
    ),

  renameRoom: ({ roomId, ...wanted }) => inGroup(roomId, wanted),
  changeRoomAvatar: ({ roomId, ...wanted }) => inGroup(roomId, wanted),
  // The request names only the room, so the outcome it aims at is spelled out here.
  deleteRoomAvatar: ({ roomId }) => inGroup(roomId, { avatar: '' }),
  revokeRoomInvite:
    ({ roomId }) =>
    ({ dispatch }) => ({
      wanted: { code: null },
      // The code is wrapped in an object, so that a room without an invite counts as a known fact
      // and not as a missing room.
      async ask() {
        const code = await dispatch(getRoomInvite(roomId));
        return code === undefined ? undefined : { code };
      },
    }),

  editChannel: ({ channelId, ...wanted }) => inChannel(channelId, wanted),
  setChannelHandle: ({ channelId, ...wanted }) => inChannel(channelId, wanted),
  // Renamed because the comparison goes by field name, and the channel keeps the post under
  // stickyPostId.
  setChannelSticky: ({ channelId, postId }) => inChannel(channelId, { stickyPostId: postId }),
  setChannelRole: ({ channelId, userId, role }) =>
    inStore(
      { role },
      ({ channels }) => {
        const staff = channels.rolesByChannel[channelId];
        // Somebody who isn't on the staff gives an object with an undefined role, which can still
        // be compared; a list that was never loaded gives undefined instead.
        return staff && { role: staff.find((member) => member.userId === userId)?.role };
      },
      () => loadChannelRoles(channelId),
    ),

  stopChannelImport:
    ({ channelId }) =>
    () => ({ wanted: { stopped: true }, ask: () => askForStatus(channelId) }),

  setProfile: (wanted) => () => ({
    wanted,
    async ask() {
      const { profile } = await getProfileForEdit();
      // Goes through the input format to reach the one that the request uses: '7.3.1990' becomes
      // '1990-03-07'. Without this the same day would look like somebody else's change.
      const birthday = birthdayInputToIso(birthdayToInput(profile?.birthday ?? ''));
      return profile ? { ...profile, birthday } : undefined;
    },
  }),
  setUsername: (wanted) => inStore(wanted, ({ auth }) => auth, loadMyUsername),
  setBotAvatar: ({ botId, ...wanted }) => inBot(botId, wanted),
  setBotDescription: ({ botId, ...wanted }) => inBot(botId, wanted),
  setBotHandle: ({ botId, ...wanted }) => inBot(botId, wanted),
  setBotName: ({ botId, ...wanted }) => inBot(botId, wanted),
};

/** Servers store texts and addresses in their own manner. */
const plain = (value: unknown) =>
  (typeof value === 'string' ? normalizeImageUri(decodeEntities(value)) : value) ?? '';

/**
 * Compares one field of two records after plain has evened out their spelling, so 'a &amp; b'
 * equals 'a & b'. A field that is missing and one that is null count as the same.
 */
const isSameIn = (one: Facts, other: Facts) => (name: string) => {
  const [a, b] = [one, other].map((facts) => plain((facts as Record<string, unknown>)?.[name]));
  // Names that are unique have no capitals.
  return name === 'handle' ? String(a).toLowerCase() === String(b).toLowerCase() : a === b;
};

/**
 * True means that nothing newer is there: each wanted field is on the server either as wanted or
 * still as held. With 'six' held and 'five' wanted, both of these pass, while 'seven' gives false.
 */
const lookFor =
  ({ wanted, held, ask }: Thing): Look =>
  async () => {
    const present = await ask();
    // Not knowing isn't the same as a no, so it is passed on for the caller to decide.
    if (present === undefined) return undefined;
    return (
      !!present &&
      Object.keys(wanted).every(
        (name) => isSameIn(present, wanted)(name) || (!!held && isSameIn(present, held)(name)),
      )
    );
  };

export const attachUntouched = (store: AppStore) =>
  lookBeforeRepeating(({ type, ...fields }) => {
    // The type may be any request's, so the entry can be missing; then undefined is returned and
    // there is no look.
    const find = THINGS[type as keyof SessionRequests] as ((fields: object) => Find) | undefined;
    // The thing is found right away, which fixes the held values now; only the returned look asks
    // the server.
    return find && lookFor(find(fields)(store));
  });
