import { loadUnknownUsers } from '@/people/requests';
import { selectIsConnected } from '@/store/connectionSlice';
import type { AppThunk } from '@/store/types';

import { getStoriesFeed } from '../requests';
import { storiesActions } from './slice';

let asked = 0;
/** The latest question that was answered: an answer to an earlier one is older. */
let answered = 0;

/** Asks who has stories. Without a connection, or when it ends meanwhile, what is known stays. */
export const loadStories = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  if (!selectIsConnected(getState())) return;
  const mine = ++asked;
  const authors = await getStoriesFeed();
  if (mine < answered || !authors) return;
  answered = mine;
  dispatch(storiesActions.authorsCame(authors));
  await dispatch(loadUnknownUsers(authors.map(({ userId }) => userId)));
};
