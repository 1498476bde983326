import { useMemo, useState } from 'react';

import { selectKnownPeople } from '@/chats/selectors/chatList';
import { useAppSelector } from '@/store/hooks';
import type { AppThunk } from '@/store/types';

import type { UserSearchHit } from '../types';
import { searchBots, searchPeople } from './requests';
import { isSearchable, mergeKnownFirst } from './rules';
import { useFound } from './useFound';

interface Found {
  query: string;
  people: UserSearchHit[];
  bots: UserSearchHit[];
}

const NOTHING: Found = { query: '', people: [], bots: [] };
const NOBODY: UserSearchHit[] = [];

const findPeople =
  (query: string): AppThunk<Promise<Found>> =>
  async (dispatch) => ({ query, people: (await dispatch(searchPeople(query))) ?? [], bots: [] });

const findPeopleAndBots =
  (query: string): AppThunk<Promise<Found>> =>
  async (dispatch) => {
    const [people = [], bots = []] = await Promise.all([
      dispatch(searchPeople(query)),
      dispatch(searchBots(query)),
    ]);
    return { query, people, bots };
  };

/** A search for people, those first whom the user writes with. Begins with the second letter. */
export const useUserSearch = ({ includeBots = false } = {}) => {
  const [query, setQuery] = useState('');
  const known = useAppSelector(selectKnownPeople);
  const { found, loading } = useFound(query, includeBots ? findPeopleAndBots : findPeople, NOTHING);
  const results = useMemo(
    () => (isSearchable(query) ? mergeKnownFirst(known, query, found.people) : NOBODY),
    [known, query, found.people],
  );
  return {
    /** As typed. */
    query,
    results,
    bots: found.bots,
    /** The server hasn't answered yet for what stands in the field. */
    loading,
    onChangeText: setQuery,
    reset: () => setQuery(''),
  };
};
