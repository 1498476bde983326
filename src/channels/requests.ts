import { takeOff } from '@/chats/hasGone';
import { asNewChat, namesakes, watchForChat } from '@/chats/newChat';
import { chatsActions } from '@/chats/slice';
import { loadTimeline } from '@/chats/timeline';
import {
  asCount,
  asFilledText,
  asFlag,
  asId,
  asListOf,
  asOneOf,
  asOpenRecord,
  asRecord,
  asText,
  orNull,
  type Reader,
} from '@/lib/readers';
import { confirmed, request } from '@/lib/request';
import { getUsers } from '@/people/requests';
import { rolesIn } from '@/people/roles';
import { changeFor, confirmedChange, lookedUpChange, type Change } from '@/store/change';
import { chatKey } from '@/store/chatKey';
import { load } from '@/store/load';
import { make } from '@/store/making';
import { needed } from '@/store/needed';
import type { AppThunk, RootState } from '@/store/types';

import { selectChannelInfo, selectChannel, selectChannelRole } from './selectors';
import { channelsActions } from './slice';
import type { Channel, ChannelRole } from './types';

const asFields = asOpenRecord(
  {
    id: asId,
    title: asText,
    description: asText,
    avatar: asText,
    commentsAllowed: asFlag,
    stickyPostId: orNull(asId),
    role: orNull(asOneOf<ChannelRole>('owner', 'admin', 'staff')),
    handle: asText,
    isSubscribed: asFlag,
    subscriberCount: asCount,
  },
  'id',
);

const BARE = {
  title: '',
  description: '',
  avatar: '',
  commentsAllowed: true,
  stickyPostId: null,
  role: null,
};

/** What the server leaves out, or sends in another form, is as in a new channel. */
const asChannel: Reader<Channel> = (value) => {
  const fields = asFields(value);
  return fields && { ...BARE, ...fields };
};

/** What is no list holds none. */
const channelsIn = ({ channels }: { readonly channels?: unknown }) =>
  asListOf(asChannel)(channels) ?? [];

/** The user's own. A list that can't be had leaves the one that is held. */
export const loadMyChannels = needed(() => async (dispatch) => {
  const reply = await dispatch(
    load(request('getMyChannels'), ({ ok, fields }) => [
      ok ? channelsActions.setChannels(channelsIn(fields)) : channelsActions.markChannelsLoaded(),
    ]),
  );
  return !!reply?.ok;
});

const takeOffList = (channelId: number) => takeOff(chatKey(channelId, 'channel'));

/** Its open screens close. */
const lose = (channelId: number) => [
  channelsActions.channelLost(channelId),
  chatsActions.channelDeleted(channelId),
  ...takeOffList(channelId),
];

const NOT_FOUND = 'CHANNEL_NOT_FOUND';

const isSubscription = channelsActions.setSubscribed.match;

/** Among those in which the user has a role, or in the chat list. */
const isListed = ({ channels, chats }: RootState, channelId: number) =>
  !!(chats.channels[channelId] ?? channels.channels.find(({ id }) => id === channelId));

/** The user's own, and those in the chat list. Tells whether both have come. */
const loadLists = (): AppThunk<Promise<boolean>> => async (dispatch) => {
  const lists = await Promise.all([dispatch(loadMyChannels()), dispatch(loadTimeline())]);
  return lists.every(Boolean);
};

/** Not every server says in the same words that a channel is gone, but none lists it any longer. */
const loseUnlisted =
  (channelId: number): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    if (!(await dispatch(loadLists())) || isListed(getState(), channelId)) return false;
    for (const action of lose(channelId)) dispatch(action);
    return true;
  };

/** Tells whether it is known now how things stand. */
export const askForChannelInfo =
  (channelId: number): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const state = getState();
    const wasKnown = !!(selectChannel(channelId)(state) ?? state.chats.channels[channelId]);
    const reply = await dispatch(
      load(request('getChannelInfo', { channelId }, confirmed), ({ ok, code, fields }, since) => {
        // A link may lead to one that has long been deleted: its screen stays.
        if (code === NOT_FOUND) return wasKnown ? lose(channelId) : [];
        const channel = asChannel(fields.channel);
        if (!ok || !channel) return [];
        // Unsubscribed on another device.
        const isLeft = !channel.role && channel.isSubscribed === false;
        const wasListed = getState().chats.channels[channelId] && !since.some(isSubscription);
        const left = isLeft && wasListed ? takeOffList(channelId) : [];
        return [channelsActions.setChannelInfo(channel), ...left];
      }),
    );
    if (!reply || reply.ok || reply.code === NOT_FOUND) return !!reply;
    const isOwn = isListed(state, channelId) || selectChannelInfo(channelId)(state)?.isSubscribed;
    const mayBeGone = isOwn && reply.refused && !reply.retryable;
    return (mayBeGone && (await dispatch(loseUnlisted(channelId)))) || reply.decided;
  };

export const loadChannelInfo = needed(askForChannelInfo);

export const loadChannelRoles = needed((channelId: number) => async (dispatch) => {
  const reply = await dispatch(
    load(request('getChannelRoles', { channelId }, confirmed), ({ ok, fields }) => {
      const roles = ok && rolesIn<ChannelRole>(fields);
      return roles ? [channelsActions.setChannelRoles({ channelId, roles })] : [];
    }),
  );
  const listed = (reply?.ok && rolesIn(reply.fields)) || [];
  void dispatch(getUsers(listed.map(({ userId }) => userId)));
  return !!reply?.decided;
});

/** Somebody's role has changed, or the channel is gone: whatever is held of it follows, even if answers get lost. */
export const reloadChannel =
  (channelId: number): AppThunk =>
  (dispatch, getState) => {
    void dispatch(loadMyChannels());
    void dispatch(loadChannelInfo(channelId));
    const isStaffKnown = !!getState().channels.rolesByChannel[channelId];
    if (isStaffKnown) void dispatch(loadChannelRoles(channelId));
  };

export type ChannelHit = Pick<Channel, 'id' | 'title' | 'avatar'>;

export const searchNativeChannels =
  (query: string): AppThunk<Promise<ChannelHit[]>> =>
  async () => {
    const { ok, fields } = await request('searchNativeChannels', { query });
    return ok ? channelsIn(fields) : [];
  };

type GivenRole = Exclude<ChannelRole, 'owner'> | null;

/** Null takes the user off the staff. */
export const setChannelRole = (channelId: number, userId: number, role: GivenRole) =>
  confirmedChange('setChannelRole', { channelId, userId, role }, loadChannelRoles(channelId));

/** Those who have left may no longer ask who is on the staff. */
export const leaveChannelStaff = (channelId: number, userId: number) =>
  lookedUpChange(
    'setChannelRole',
    { channelId, userId, role: null },
    (state) => selectChannelRole(channelId)(state) === null,
    loadMyChannels(),
    loadChannelInfo(channelId),
  );

export const transferChannelOwnership = (channelId: number, userId: number) =>
  lookedUpChange(
    'transferChannelOwnership',
    { channelId, userId },
    (state) => selectChannelRole(channelId)(state) !== 'owner',
    loadChannelRoles(channelId),
    loadMyChannels(),
    loadChannelInfo(channelId),
  );

type ChannelEdit = Partial<Pick<Channel, 'title' | 'description' | 'commentsAllowed' | 'avatar'>>;

export const editChannel = (channelId: number, fields: ChannelEdit) =>
  confirmedChange('editChannel', { channelId, ...fields }, loadMyChannels());

export const deleteChannel = (channelId: number) =>
  confirmedChange('deleteChannel', { channelId }, ...lose(channelId), loadMyChannels());

export const deleteChannelPost = (postId: number) =>
  confirmedChange('deleteChannelPost', { postId });

/** `seen`: the chats that the user saw before. */
export const createChannel = (title: string, description?: string, seen?: RootState['chats']) => {
  const fields = { title, description };
  return make(
    ['createChannel', fields, seen && namesakes(seen, 'channels', title)],
    changeFor('createChannel', fields, asNewChat('channel'), loadLists),
    watchForChat(
      ({ channels }, before) =>
        channels.channels.find(
          (channel) =>
            channel.role === 'owner' &&
            !isListed(before, channel.id) &&
            channel.title === title &&
            // The server may keep it in another form.
            (!channel.description || !!description),
        ),
      loadLists,
    ),
  );
};

const asHandle = asRecord({ handle: asFilledText });

/** Brings the handle as the server writes it. */
export const setChannelHandle = (channelId: number, handle: string) =>
  changeFor('setChannelHandle', { channelId, handle }, asHandle, () => loadMyChannels());

/** Shown at once, and taken back when it fails. */
export const subscribeChannel =
  (channelId: number, isSubscribed: boolean): Change =>
  async (dispatch, getState) => {
    const show = (subscribed: boolean) =>
      dispatch(channelsActions.setSubscribed({ channelId, isSubscribed: subscribed }));

    show(isSubscribed);
    const type = isSubscribed ? 'subscribeChannel' : 'unsubscribeChannel';
    const outcome = await request(type, { channelId }, confirmed);
    if (!outcome.ok) {
      show(!isSubscribed);
      return outcome;
    }
    // Unless they have subscribed anew meanwhile.
    const hasLeft = !isSubscribed && !selectChannelInfo(channelId)(getState())?.isSubscribed;
    if (hasLeft) for (const action of takeOffList(channelId)) dispatch(action);
    await Promise.all([
      isSubscribed && dispatch(loadTimeline()),
      dispatch(loadChannelInfo(channelId)),
    ]);
    return outcome;
  };

/** Pins a post, or none. Shown at once, and taken back when it fails. */
export const setChannelSticky =
  (channelId: number, postId: number | null): Change =>
  async (dispatch, getState) => {
    const { channels, infoById } = getState().channels;
    const listed = channels.find(({ id }) => id === channelId);
    const earlier = listed?.stickyPostId ?? infoById[channelId]?.stickyPostId ?? null;
    const show = (stickyPostId: number | null) =>
      dispatch(channelsActions.setSticky({ channelId, stickyPostId }));

    // First: its repetition has to know the pin that it replaces.
    const answer = request('setChannelSticky', { channelId, postId }, confirmed);
    show(postId);
    const outcome = await answer;
    // What others have pinned meanwhile holds.
    if (!outcome.ok && selectChannel(channelId)(getState())?.stickyPostId === postId) show(earlier);
    return outcome;
  };
