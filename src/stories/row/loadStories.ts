import { loadUnknownUsers } from '@/people/requests';
import { selectIsConnected } from '@/store/connectionSlice';
import { needed } from '@/store/needed';

import { getStoriesFeed } from '../requests';
import { storiesActions } from './slice';

let asked = 0;
/** The latest question that was answered: an answer to an earlier one is older. */
let answered = 0;

/** Asks who has stories. Without a connection, or when it ends meanwhile, what is known stays. */
export const loadStories = needed(() => async (dispatch, getState) => {
  if (!selectIsConnected(getState())) return false;
  const mine = ++asked;
  const authors = await getStoriesFeed();
  if (mine < answered || !authors) return !!authors;
  answered = mine;
  dispatch(storiesActions.authorsCame(authors));
  await dispatch(loadUnknownUsers(authors.map(({ userId }) => userId)));
  return true;
});
