/*
 * Turns the text of a search field into requests and gathers the replies into one object. The text
 * goes back untouched with the answer, so that whoever asked can compare it with what the field
 * holds now.
 */
import { searchBotsByHandle } from '@/bots/requests';
import type { AppThunk } from '@/store/types';

import { searchUsers, searchUsersByHandle } from '../requests';
import type { UserSearchHit } from '../types';
import { botSearchPrefix, handlePrefix, isHandleQuery } from './rules';

/** By name, or by handle when the text begins with "@". */
export const searchPeople = (query: string) =>
  isHandleQuery(query) ? searchUsersByHandle(handlePrefix(query)) : searchUsers(query);

export const searchBots = (query: string) => searchBotsByHandle(botSearchPrefix(query));

/** For `useFound`. */
interface FoundPeople {
  query: string;
  people: UserSearchHit[];
  bots: UserSearchHit[];
}

/**
 * Shared on purpose: `useFound` compares by identity with it to see whether there is anything to
 * clear.
 */
export const NOBODY_FOUND: FoundPeople = { query: '', people: [], bots: [] };

export const findPeople =
  (query: string): AppThunk<Promise<FoundPeople>> =>
  async (dispatch) => ({ query, people: (await dispatch(searchPeople(query))) ?? [], bots: [] });

export const findPeopleAndBots =
  (query: string): AppThunk<Promise<FoundPeople>> =>
  async (dispatch) => {
    // Both requests start together and the answer waits for the slower one; an undefined reply
    // becomes an empty list.
    const [people = [], bots = []] = await Promise.all([
      dispatch(searchPeople(query)),
      dispatch(searchBots(query)),
    ]);
    return { query, people, bots };
  };
