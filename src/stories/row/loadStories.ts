import { loadUnknownUsers } from '@/people/requests';
import { selectIsConnected } from '@/store/connectionSlice';
import type { AppThunk } from '@/store/types';

import { getStoriesFeed } from '../requests';
import { storiesActions } from './slice';

let latest = 0;

/** Asks who has stories. Without a connection what is known stays. */
export const loadStories = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  if (!selectIsConnected(getState())) return;
  const mine = ++latest;
  const authors = await getStoriesFeed();
  if (mine !== latest) return;
  dispatch(storiesActions.authorsCame(authors));
  await dispatch(loadUnknownUsers(authors.map(({ userId }) => userId)));
};
