/** What this device has asked for or answered without knowing yet whether the server has taken note. */
import { randomUuid } from '@/platform/randomUuid';

/** So long a repeated press means the same call, should the first answer have got lost. */
const SAME_CALL_MS = 55_000;

/** The names under which calls were asked for, by chat and media. */
const dials = new Map<string, { clientCallId: string; mintedAt: number }>();

export const dialClientCallId = (dialKey: string) => {
  const earlier = dials.get(dialKey);
  const age = Date.now() - (earlier?.mintedAt ?? -Infinity);
  if (earlier && age >= 0 && age < SAME_CALL_MS) return earlier.clientCallId;
  const clientCallId = randomUuid();
  dials.set(dialKey, { clientCallId, mintedAt: Date.now() });
  return clientCallId;
};

export const forgetDial = (dialKey: string, clientCallId: string) => {
  if (dials.get(dialKey)?.clientCallId === clientCallId) dials.delete(dialKey);
};

/** Answers, by call. */
const underWay = new Map<string, Promise<unknown>>();

/** Calls whose last answer has got lost: to the server, this device may be in them. */
export const unheardAnswers = new Set<string>();

export const answerUnderWay = (callId: string) => underWay.get(callId);

/** A second press shares the first one's answer. */
export const answerOnce = <Result>(callId: string, answer: () => Promise<Result>) => {
  const earlier = underWay.get(callId) as Promise<Result> | undefined;
  if (earlier) return earlier;
  const mine = answer().finally(() => {
    if (underWay.get(callId) === mine) underWay.delete(callId);
  });
  underWay.set(callId, mine);
  return mine;
};

export const forgetUnconfirmed = () => {
  dials.clear();
  underWay.clear();
  unheardAnswers.clear();
};
