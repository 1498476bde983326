import { useMemo, useState } from 'react';

import { selectKnownPeople } from '@/chats/selectors/chatList';
import { useAppSelector } from '@/store/hooks';

import type { UserSearchHit } from '../types';
import { findPeople, findPeopleAndBots, NOBODY_FOUND } from './requests';
import { isSearchable, mergeKnownFirst } from './rules';
import { useFound } from './useFound';

const NOBODY: UserSearchHit[] = [];

/** A search for people, those first whom the user writes with. Begins with the second letter. */
export const useUserSearch = ({ includeBots = false } = {}) => {
  const [query, setQuery] = useState('');
  const known = useAppSelector(selectKnownPeople);
  const { found, loading } = useFound(
    query,
    includeBots ? findPeopleAndBots : findPeople,
    NOBODY_FOUND,
  );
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
