import type { Outcome } from '@/lib/request';

import type { Brought } from './change';
import { sessionMark } from './sameSession';
import type { AppThunk } from './types';

/** Looks for what has been made since: null when there is nothing, undefined when that can't be learnt now. */
type Search<Value> = () => Promise<Value | null | undefined>;

interface Attempt {
  outcome: Outcome;
  search: Search<object>;
}

/** Those of which nobody knows yet what became of them, by what they were to make. */
const unsure = new Map<string, Attempt>();

export const forgetMakings = () => unsure.clear();

/**
 * For what there would be twice if it were sent twice. `watch` notes how things stand and gives the search that
 * follows when nobody answers. As long as that finds out nothing, the next attempt at the same begins with it, too.
 */
export const make =
  <Value extends object>(
    what: unknown,
    attempt: AppThunk<Promise<Brought<Value>>>,
    watch: AppThunk<Search<Value>>,
  ): AppThunk<Promise<Brought<Value>>> =>
  async (dispatch, getState) => {
    const key = JSON.stringify(what);
    const isSameSession = sessionMark(getState);
    const lookUp = async ({ outcome, search }: Attempt): Promise<Brought<Value>> => {
      const found = await (search as Search<Value>)();
      if (found !== undefined) unsure.delete(key);
      else if (isSameSession()) unsure.set(key, { outcome, search });
      return found ? { ...outcome, ...found, ok: true } : { ...outcome, ok: false };
    };

    const earlier = unsure.get(key);
    const made = earlier && (await lookUp(earlier));
    if (made && (made.ok || unsure.has(key) || !isSameSession())) return made;
    const search = watch(dispatch, getState);
    const outcome = await attempt(dispatch, getState);
    return outcome.unheard ? lookUp({ outcome, search }) : outcome;
  };
