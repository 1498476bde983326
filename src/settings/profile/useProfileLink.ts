/*
 * Asks the server for a link to the user's profile and meanwhile builds one from the username, if
 * there is one. It asks again when the user, the username or the connection changes.
 */
import { useEffect, useEffectEvent, useState } from 'react';

import { getShareLink, userLink } from '@/people/sharing/links';
import { selectAuth } from '@/session/selectors';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

/** The link to the own profile; none without a username, unless the server gives one. */
export const useProfileLink = () => {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsConnected);
  const { userId, handle } = useAppSelector(selectAuth);
  const [link, setLink] = useState<string | null>(null);

  const keep = useEffectEvent(setLink);
  useEffect(() => {
    if (userId === null || !isConnected) return;
    // Belongs to one run of the effect, so an answer that arrives after the cleanup is ignored.
    let isWanted = true;
    const load = async () => {
      const answer = await dispatch(getShareLink('user', userId));
      if (isWanted) keep(answer);
    };
    void load();
    return () => {
      isWanted = false;
    };
  }, [dispatch, userId, handle, isConnected]);

  return link ?? (handle ? userLink(handle) : null);
};
