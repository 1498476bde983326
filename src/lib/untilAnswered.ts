import { isRecord } from './readers';
import { Unheard } from './requestsUnderWay';

type Payload = Readonly<Record<string, unknown>>;

/** By then a line that was cut has mostly come back. */
const PATIENCE_MS = 30_000;

/** The latest change to each thing, as long as it is under way. */
const latest = new Map<string, Payload>();

/** By its ids, since what undoes a change may have a type of its own: "subscribeChannel", "unsubscribeChannel". */
const subjectOf = ({ type, ...fields }: Payload) => {
  const all = Object.entries({ ...fields, ...(isRecord(fields.data) && fields.data) });
  const ids = all.filter(([name]) => /(^uuid|Id|Type)$/.test(name));
  return JSON.stringify(ids.length ? ids : type);
};

/**
 * Sends a change that bears repeating again when its answer gets lost, unless the user has changed the same thing
 * meanwhile.
 */
export const untilAnswered = async (
  payload: Payload,
  send: (timeoutMs?: number, isRepeatable?: boolean) => Promise<unknown>,
): Promise<{ reply: unknown; isRepeated: boolean }> => {
  const subject = subjectOf(payload);
  latest.set(subject, payload);
  try {
    return { reply: await send(), isRepeated: false };
  } catch (error) {
    if (!(error instanceof Unheard) || latest.get(subject) !== payload) throw error;
    // Even if the second never goes out, the first may have been carried out.
    const reply = await send(PATIENCE_MS, true).catch(() => Promise.reject(error));
    return { reply, isRepeated: true };
  } finally {
    if (latest.get(subject) === payload) latest.delete(subject);
  }
};
