/*
 * Loads what a profile shows, in two independent hooks. One asks for the person, their presence
 * and the state of the chat with them, which the screen then reads from the store. The other keeps
 * the stories and their reactions in its own state. Both do nothing while offline and start again
 * when the connection returns.
 */
import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';

import { loadChatMemberStatus, loadChatMuted } from '@/chats/member/requests';
import { keepTrying } from '@/lib/keepTrying';
import { getChatReactionsMulti } from '@/messages/reactions/requests';
import type { ReactionSummary } from '@/messages/types';
import { subscribeOnline } from '@/people/online';
import { useProfilePhotos } from '@/people/photos/useProfilePhotos';
import { getUsers } from '@/people/requests';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { getUserWall } from '@/stories/requests';
import type { StoryPost } from '@/stories/types';

/** Keeps the store's facts about a person fresh, with each connection anew. Gives their earlier photos. */
export const useProfileData = (userId: number, isOwn: boolean) => {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsConnected);

  useEffect(() => {
    if (!isConnected) return;
    void dispatch(getUsers([userId]));
    subscribeOnline([userId]);
    // Nobody has a chat membership or a mute setting towards themselves here, so the own profile
    // stops after the user data and presence.
    if (isOwn) return;
    void dispatch(loadChatMemberStatus(userId, 'user'));
    void dispatch(loadChatMuted(userId, 'user'));
  }, [dispatch, isConnected, userId, isOwn]);
  // The own ones are in the settings.
  return useProfilePhotos({ targetType: 'user', id: isOwn ? 0 : userId });
};

/**
 * The two parts arrive one after the other, so a post may have no entry in `reactions` yet.
 */
interface Stories {
  posts: readonly StoryPost[];
  /** By post. */
  reactions: ReadonlyMap<number, ReactionSummary>;
}

const NONE: Stories = { posts: [], reactions: new Map() };

/** `onFound` hears of the first ones. They are loaded anew at each return: one may have been deleted. */
export const useStories = (userId: number, onFound: () => void): Stories => {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsConnected);
  const isFocused = useIsFocused();
  const [stories, setStories] = useState(NONE);
  // An effect event sees the latest `stories` and `onFound` without being a dependency. As plain
  // dependencies they would restart the loading with each new state or callback.
  const show = useEffectEvent((posts: readonly StoryPost[]) => {
    // Only a step from none to some counts: 0 to 3 posts calls `onFound`, 3 to 4 doesn't.
    if (posts.length && !stories.posts.length) onFound();
    // The earlier reactions stay until the new ones arrive, so they don't vanish during a reload.
    setStories({ ...stories, posts });
  });

  useEffect(() => {
    if (!isConnected || !isFocused) return undefined;
    // What `keepTrying` returns serves as the effect's cleanup, when the focus, the connection or
    // the person changes.
    return keepTrying(async (isWanted) => {
      const wall = await getUserWall(userId);
      // False when no wall came, true when it came but is no longer wanted; nothing is shown in
      // either case.
      if (!isWanted() || !wall) return !!wall;
      const { posts } = wall;
      show(posts);
      if (!posts.length) return true;
      const threads = posts.map(
        ({ id }) => ({ chatId: id, chatType: 'external-resource' }) as const,
      );
      const reactions = await dispatch(getChatReactionsMulti(threads));
      // Asked again, since the profile may have been left during the second request. If the
      // reactions fail, the posts are on show already and the attempt counts as failed.
      if (isWanted() && reactions) setStories({ posts, reactions });
      return !!reactions;
    });
  }, [dispatch, isConnected, isFocused, userId]);
  return stories;
};
