import type { Middleware, UnknownAction } from '@reduxjs/toolkit';

import { isFact, outdatedBy, together } from './rootReducer';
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

const withoutOutdated = (entries: typeof underWay, news: UnknownAction) => {
  const isOutdated = outdatedBy(news);
  return isOutdated ? entries.filter((entry) => isLoading(entry) || !isOutdated(entry)) : entries;
};

const keep = (action: UnknownAction) => {
  underWay = withoutOutdated(underWay, action);
  if (isFact(action)) underWay.push(action);
};

/** The answer's own facts take its place, for answers that were asked for earlier. */
const settle = (loading: Loading, news: UnknownAction[]) => {
  const place = underWay.indexOf(loading);
  if (place < 0) return;
  const earlier = news.reduce(withoutOutdated, underWay.slice(0, place));
  underWay = [...earlier, ...news.filter(isFact), ...underWay.slice(place + 1)];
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
