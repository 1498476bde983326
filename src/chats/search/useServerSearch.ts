import { useEffect, useState } from 'react';

import { searchBotsByHandle } from '@/bots/requests';
import { searchNativeChannels } from '@/channels/requests';
import { searchUsers, searchUsersByHandle } from '@/people/requests';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import type { AppThunk } from '@/store/types';

import { type Found, normalizeQuery } from './searchRows';

const MIN_LENGTH = 2;

const NOTHING: Found = { query: '', people: [], channels: [], bots: [] };

export const isServerQuery = (query: string) => normalizeQuery(query).length >= MIN_LENGTH;

/** How a search field's text is read: "@" begins a handle. */
const isHandleQuery = (text: string) => text.trim().startsWith('@');

/** Whoever types the "@" twice means it once. */
const withoutAt = (text: string) => text.trim().replace(/^@+/, '');

/** Empty unless the text is a handle. */
const handlePrefix = (text: string) => (isHandleQuery(text) ? withoutAt(text) : '');

/** Bots are found by their handle only, with or without the "@". */
const botSearchPrefix = withoutAt;

const searchServer =
  (query: string): AppThunk<Promise<Found>> =>
  async (dispatch) => {
    const [people = [], bots = [], channels = []] = await Promise.all([
      dispatch(
        isHandleQuery(query) ? searchUsersByHandle(handlePrefix(query)) : searchUsers(query),
      ),
      dispatch(searchBotsByHandle(botSearchPrefix(query))),
      dispatch(searchNativeChannels(query)),
    ]);
    return { query, people, channels, bots };
  };

/**
 * What was found last stays until the answers to the newest text are all there. Without a connection
 * that may take long, and it would pass for what was found now.
 */
export const useServerSearch = (query: string) => {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsConnected);
  const [found, setFound] = useState(NOTHING);
  const isAsked = isServerQuery(query);
  if (!isAsked && found !== NOTHING) setFound(NOTHING);

  useEffect(() => {
    // Without a connection nothing would be found, and the user would take that for an answer.
    if (!isAsked || !isConnected) return;
    let isOvertaken = false;
    void dispatch(searchServer(query)).then((answer) => {
      if (!isOvertaken) setFound(answer);
    });
    return () => {
      isOvertaken = true;
    };
  }, [dispatch, query, isAsked, isConnected]);

  const isOutdated = !isConnected && normalizeQuery(found.query) !== normalizeQuery(query);
  return { found: isOutdated ? NOTHING : found, loading: isAsked && found.query !== query };
};
