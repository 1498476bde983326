/** What this device has asked for or answered without knowing yet whether the server has taken note. */
import { randomUuid } from '@/platform/randomUuid';
import type { ChatRef } from '@/store/chatKey';
import { atLogout } from '@/store/sameSession';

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

interface Placing<Result> {
  chat: ChatRef;
  placed: Promise<Result>;
  /** The user has answered a ring since, which is what they wanted last. */
  isGivenUp?: boolean;
}

/** Nobody places two calls at once. */
let placing: Placing<unknown> | null = null;

export const callBeingPlaced = <Result>() => placing as Placing<Result> | null;

export const isSameChat = (one: ChatRef, other: ChatRef) =>
  one.chatId === other.chatId && one.chatType === other.chatType;

export const placeAlone = <Result>(chat: ChatRef, place: () => Promise<Result>) => {
  const placed = place().finally(() => {
    if (placing?.placed === placed) placing = null;
  });
  placing = { chat, placed };
  return placed;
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

atLogout('unconfirmed calls', () => {
  dials.clear();
  placing = null;
  underWay.clear();
  unheardAnswers.clear();
});
