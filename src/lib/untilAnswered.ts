import { isEqual } from './isEqual';
import { pauses } from './keepTrying';
import { Messenger } from './messenger';
import { pause } from './pause';
import { type Repeatable, Unheard } from './requestsUnderWay';
import { subjectsOf } from './twice';

type Payload = Readonly<Record<string, unknown>>;

/** By then a line that was cut has mostly come back. */
const PATIENCE_MS = 30_000;

/** The latest change to each thing. */
const latest = new Map<string, Payload>();

export const noteChange = (payload: Payload) => {
  for (const subject of subjectsOf(payload)) latest.set(subject, payload);
};

/** The user has changed the same thing since. */
export const isOutdated = (payload: Payload) =>
  subjectsOf(payload).some((subject) => !isEqual(latest.get(subject), payload));

/** What nobody answered to the end may have been carried out all the same. */
const unheard = new Set<string>();

export const forgetChanges = () => {
  latest.clear();
  unheard.clear();
};

/** Asks how things stand after an answer got lost, as soon as that can be learnt; undefined when it never can. */
export const untilLearnt = async <Answer>(
  ask: () => Promise<Answer | undefined>,
  isWanted = () => true,
) => {
  const end = performance.now() + PATIENCE_MS;
  while (isWanted() && performance.now() < end) {
    const answer = Messenger.isConnected() ? await ask() : undefined;
    if (answer !== undefined) return answer;
    await pause(pauses.firstMs);
  }
  return undefined;
};

/** Tells whether nobody else has changed the thing since the look was made; undefined while that can't be learnt. */
export type Look = () => Promise<boolean | undefined>;

/** For a change that would undo a newer one of somebody else's, or of another device. */
let lookBefore: (payload: Payload) => Look | undefined = () => undefined;

export const lookBeforeRepeating = (look: typeof lookBefore) => void (lookBefore = look);

/**
 * Sends a change that bears repeating again when its answer gets lost, unless somebody has changed the same thing
 * meanwhile. `isRepeated`: an earlier one may have been carried out.
 */
export const untilAnswered = async (
  payload: Payload,
  send: (timeoutMs?: number, isRepeatable?: Repeatable) => Promise<unknown>,
): Promise<{ reply: unknown; isRepeated: boolean }> => {
  const what = subjectsOf(payload).join();
  const isLatest = () => !isOutdated(payload);
  const look = lookBefore(payload);
  const sendAgain = async (error: unknown, end = performance.now() + PATIENCE_MS) => {
    if (!(error instanceof Unheard)) throw error;
    unheard.add(what);
    const isWanted = () => isLatest() && performance.now() < end;
    const isUntouched = !look || (await untilLearnt(look, isWanted));
    if (!isUntouched || !isWanted()) throw error;
    // Even if the second never goes out, the first may have been carried out.
    if (!look) return send(PATIENCE_MS, isLatest).catch(() => Promise.reject(error));
    // With the line, the look is out of date.
    return send().catch((): Promise<unknown> => sendAgain(error, end));
  };
  const reply = await send().catch((error) => sendAgain(error));
  return { reply, isRepeated: unheard.delete(what) };
};
