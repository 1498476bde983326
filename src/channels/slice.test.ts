/*
 * Runs lists of actions through the channels reducer and checks two promises: a change reaches
 * both places where a channel may be held, and an action that alters nothing gives back the very
 * same state object.
 */
import type { UnknownAction } from '@reduxjs/toolkit';

import { channelsActions, channelsReducer } from './slice';
import type { Channel } from './types';

const { patchChannelIdentity, setChannelInfo, setChannels, setSticky, setSubscribed } =
  channelsActions;

const channel = (id: number): Channel => ({
  id,
  title: 'Новости двора',
  description: '',
  avatar: '',
  stickyPostId: 5,
  role: 'admin',
  handle: 'dvor',
});

/**
 * The undefined state and the unknown action type make the reducer yield its initial state, from
 * which the actions are then applied in order.
 */
const after = (...actions: UnknownAction[]) =>
  actions.reduce(channelsReducer, channelsReducer(undefined, { type: 'start' }));

const loaded = [setChannels([channel(1), channel(2)]), setChannelInfo(channel(1))];

test('a change reaches both copies of a channel and no other channel', () => {
  const renamed = { id: 1, title: 'Двор', description: 'Наш', avatar: 'a', commentsAllowed: false };
  const { channels, infoById } = after(
    ...loaded,
    patchChannelIdentity(renamed),
    setSticky({ channelId: 1, stickyPostId: null }),
  );
  const expected = { ...channel(1), ...renamed, stickyPostId: null };
  expect(channels).toEqual([expected, channel(2)]);
  expect(infoById).toEqual({ 1: expected });
});

test('a change of a channel that is not held changes nothing', () => {
  const before = after(...loaded);
  const changes = [
    setSticky({ channelId: 9, stickyPostId: 1 }),
    setSubscribed({ channelId: 2, isSubscribed: true }),
  ];
  // Compared by reference, not by content. Channel 9 is held nowhere; channel 2 is in the list but
  // has no entry in infoById, the one place where setSubscribed looks.
  expect(changes.reduce<typeof before>(channelsReducer, before)).toBe(before);
});

test('an answer that brings nothing new keeps what is held', () => {
  const before = after(...loaded);
  expect(loaded.reduce<typeof before>(channelsReducer, before)).toBe(before);
});
