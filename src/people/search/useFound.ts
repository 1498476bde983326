import { useEffect, useState } from 'react';

import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import type { AppThunk } from '@/store/types';

import { isSearchable, normalizeQuery } from './rules';

interface Answer {
  /** What the server was asked for, as typed. */
  query: string;
}

/**
 * What the server finds for the text in a search field. What was found last stays until the answers to the
 * newest text are all there. Without a connection that may take long, and it would pass for what was found
 * now. `search` and `nothing` keep their identity.
 */
export const useFound = <Found extends Answer>(
  query: string,
  search: (query: string) => AppThunk<Promise<Found>>,
  nothing: Found,
) => {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsConnected);
  const [found, setFound] = useState(nothing);
  const isAsked = isSearchable(query);
  if (!isAsked && found !== nothing) setFound(nothing);

  useEffect(() => {
    // Without a connection nothing would be found, and the user would take that for an answer.
    if (!isAsked || !isConnected) return;
    let isOvertaken = false;
    void dispatch(search(query)).then((answer) => {
      if (!isOvertaken) setFound(answer);
    });
    return () => {
      isOvertaken = true;
    };
  }, [dispatch, search, query, isAsked, isConnected]);

  const isOutdated = !isConnected && normalizeQuery(found.query) !== normalizeQuery(query);
  return { found: isOutdated ? nothing : found, loading: isAsked && found.query !== query };
};
