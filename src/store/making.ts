import { request, silence, type Outcome, type SessionRequests } from '@/lib/request';

import type { Brought } from './change';
import { atLogout, sessionMark } from './sameSession';
import type { AppThunk } from './types';

/** Null when nothing is there, undefined when that can't be learnt now. */
type Found<Value> = Promise<Value | null | undefined>;

interface Attempt {
  outcome: Outcome;
  search: () => Found<unknown>;
}

/** By what is to be made: attempts that are under way, and those of which nobody knows what became of them. */
const underWay = new Map<string, Promise<Brought<object>>>();
const unsure = new Map<string, Attempt>();

export const forgetMakings = () => {
  underWay.clear();
  unsure.clear();
};
atLogout('making', forgetMakings);

/** Nobody should wait for long before what is to be made goes out. */
const LIST_MS = 5000;

/** For `watch`: asks what is there already. A busy server may refuse at first. */
export const askBefore = async <T extends keyof SessionRequests>(
  type: T,
  fields: SessionRequests[T],
) => {
  const ask = () => request(type, fields, { timeoutMs: LIST_MS });
  const reply = await ask();
  return reply.refused ? ask() : reply;
};

/**
 * For what there would be twice if it were sent twice. `watch` notes how things stand and gives the search for what
 * has been made since, which follows when nobody answers. If it finds nothing, the next attempt at the same begins
 * with it, too, and sends nothing before it is known. `adopt` makes of what was found what it is to be by now.
 * Without it, whoever tries the same meanwhile, say on a new screen, gets one answer for both.
 */
export const make =
  <Value extends object, Sign = Value>(
    what: unknown,
    attempt: AppThunk<Promise<Brought<Value>>>,
    watch: AppThunk<(() => Found<Sign>) | Promise<() => Found<Sign>>>,
    adopt?: (found: Sign) => Found<Value>,
  ): AppThunk<Promise<Brought<Value>>> =>
  (dispatch, getState) => {
    const key = JSON.stringify(what);
    const running = adopt ? undefined : underWay.get(key);
    if (running) return running as Promise<Brought<Value>>;
    const made = dispatch(makeOnce(key, attempt, watch, adopt))!;
    underWay.set(key, made);
    return made.finally(() => underWay.get(key) === made && underWay.delete(key));
  };

const makeOnce =
  <Value extends object, Sign>(
    key: string,
    attempt: AppThunk<Promise<Brought<Value>>>,
    watch: AppThunk<(() => Found<Sign>) | Promise<() => Found<Sign>>>,
    adopt = async (found: Sign): Found<Value> => found as unknown as Value,
  ): AppThunk<Promise<Brought<Value>>> =>
  async (dispatch, getState) => {
    const isSameSession = sessionMark(getState);
    const lookFor = async ({ outcome, search }: Attempt): Found<Brought<Value>> => {
      const found = await (search as () => Found<Sign>)();
      const made = found && (await adopt(found));
      return made && { ...outcome, ...made, ok: true };
    };

    const earlier = unsure.get(key);
    if (earlier) {
      const made = await lookFor(earlier);
      if (made === undefined || !isSameSession()) return { ...earlier.outcome, ok: false };
      unsure.delete(key);
      if (made) return made;
    }
    const search = await watch(dispatch, getState);
    if (!isSameSession()) return { ...silence(new Error('logged out')), ok: false };
    const outcome = await attempt(dispatch, getState);
    if (!outcome.unheard) return outcome;
    const made = await lookFor({ outcome, search });
    if (!made && isSameSession()) unsure.set(key, { outcome, search });
    return made ?? { ...outcome, ok: false };
  };
