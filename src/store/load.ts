import type { Middleware, UnknownAction } from '@reduxjs/toolkit';

import { connectionActions } from './connectionSlice';
import { isFact, together } from './rootReducer';
import type { AppThunk } from './types';

type Loading = Promise<unknown>;

/** The answers that are under way, among the facts that have come since they were asked for. */
let underWay: (Loading | UnknownAction)[] = [];

const isAction = (entry: Loading | UnknownAction): entry is UnknownAction => 'type' in entry;
const isLoading = (entry: Loading | UnknownAction): entry is Loading => !isAction(entry);

/** Resolves once every answer that is under way now has been stored, or won't come. */
export const answersUnderWay = () => Promise.allSettled(underWay.filter(isLoading));

export const keepFacts: Middleware = () => (next) => (action) => {
  if (underWay.length) keep(action as UnknownAction);
  return next(action);
};

const keep = (action: UnknownAction) => {
  const { match } = connectionActions.setStatus;
  // Answers come over the new connection, and it knows all that happened before.
  if (match(action) && action.payload === 'connected') underWay = underWay.filter(isLoading);
  else if (isFact(action)) underWay.push(action);
};

/** The answer's own facts take its place, for answers that were asked for earlier. */
const settle = (loading: Loading, news: UnknownAction[]) => {
  const place = underWay.indexOf(loading);
  if (place < 0) return;
  underWay.splice(place, 1, ...news.filter(isFact));
  const first = underWay.findIndex(isLoading);
  underWay = first < 0 ? [] : underWay.slice(first);
};

/**
 * Waits for an answer that tells how things stand, and stores what `newsIn` makes of it. Whatever events or
 * the user have changed since the question holds over it: these facts, which `since` lists, are applied once
 * more. So a fact does no harm where it is known already.
 *
 *     await dispatch(load(request('getChat', …), ({ ok, fields }) => (ok ? [loaded(fields)] : [])));
 */
export const load =
  <Answer>(
    answer: Promise<Answer>,
    newsIn: (answer: Answer, since: readonly UnknownAction[]) => UnknownAction[],
  ): AppThunk<Promise<Answer>> =>
  (dispatch) => {
    const loading = answer
      .then((received) => {
        const since = underWay.slice(underWay.indexOf(loading)).filter(isAction);
        const news = newsIn(received, since);
        settle(loading, news);
        if (news.length) dispatch(together([...news, ...since]));
        return received;
      })
      .finally(() => settle(loading, []));
    underWay.push(loading);
    return loading;
  };
