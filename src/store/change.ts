import type { Reader } from '@/lib/readers';
import { confirmed, request, type Outcome, type SessionRequests } from '@/lib/request';

import type { AppThunk, RootState, Step } from './types';

/** Every change tells by its `ok` whether it was made, and by its `code` why not. */
export type Change = AppThunk<Promise<Outcome>>;

const changeBy =
  (options: { needsStatus: boolean }) =>
  <T extends keyof SessionRequests>(
    type: T,
    fields: SessionRequests[T],
    ...steps: Step[]
  ): Change =>
  async (dispatch) => {
    const outcome = await request(type, fields, options);
    if (outcome.ok) for (const step of steps) await dispatch(step);
    return outcome;
  };

/**
 * Asks the server for a change. Once it is made, the steps follow, each after the one before; when it
 * is refused or nobody answers, nothing does.
 */
export const change = changeBy({ needsStatus: false });

/** For changes that only a truthy `status` confirms. */
export const confirmedChange = changeBy(confirmed);

export type Brought<Value> = (Outcome & Value & { ok: true }) | (Outcome & { ok: false });

/** The same for changes whose answer brings something; one without it counts as refused. */
export const changeFor =
  <T extends keyof SessionRequests, Value extends object>(
    type: T,
    fields: SessionRequests[T],
    read: Reader<Value>,
    ...steps: ((value: Value) => Step)[]
  ): AppThunk<Promise<Brought<Value>>> =>
  async (dispatch) => {
    const outcome = await request(type, fields, confirmed);
    const value = outcome.ok && read(outcome.fields);
    if (!value) return { ...outcome, ok: false, refused: !outcome.unheard };
    for (const step of steps) await dispatch(step(value));
    return { ...outcome, ...value, ok: true };
  };

/**
 * For what the server refuses to do twice, as whoever has handed over a right no longer has it: the steps load how
 * things stand, and `isMade` tells whether the change was made after all.
 */
export const lookedUpChange =
  <T extends keyof SessionRequests>(
    type: T,
    fields: SessionRequests[T],
    isMade: (state: RootState) => boolean,
    ...steps: Step[]
  ): Change =>
  async (dispatch, getState) => {
    const wasMade = isMade(getState());
    const outcome = await request(type, fields, confirmed);
    const hasGoneOut = outcome.ok || outcome.refused || outcome.unheard;
    if (!hasGoneOut) return outcome;
    await Promise.all(steps.map((step) => dispatch(step)));
    return { ...outcome, ok: outcome.ok || (!wasMade && isMade(getState())) };
  };
