/*
 * Asks the server for people, bots and channels at once and hands them out as one finding,
 * labelled with the text it answers.
 */
import { searchNativeChannels } from '@/channels/requests';
import { searchBots, searchPeople } from '@/people/search/requests';
import { useFound } from '@/people/search/useFound';
import type { AppThunk } from '@/store/types';

import type { Found } from './searchRows';

const NOTHING: Found = { query: '', people: [], channels: [], bots: [] };

const searchServer =
  (query: string): AppThunk<Promise<Found>> =>
  async (dispatch) => {
    // The names follow the order of the calls below. A search that gives undefined counts as
    // empty, so the others still show.
    const [people = [], bots = [], channels = []] = await Promise.all([
      dispatch(searchPeople(query)),
      dispatch(searchBots(query)),
      dispatch(searchNativeChannels(query)),
    ]);
    return { query, people, channels, bots };
  };

export const useServerSearch = (query: string) => useFound(query, searchServer, NOTHING);
