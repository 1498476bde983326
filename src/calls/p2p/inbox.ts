import { parseEnvelope, parseEnvelopeSeq, type P2pSignalEnvelope } from './envelope';

const MOST_HELD = 256;

/** Gives out the envelopes of the other side in the order in which they were sent, each once. */
export const createOrderedInbox = () => {
  let next = 1;
  /** null for one that takes its place in the order and says nothing. */
  const held = new Map<number, P2pSignalEnvelope | null>();

  /** Takes one payload and returns what has become ready. */
  const push = (payload: unknown) => {
    const n = parseEnvelopeSeq(payload);
    if (n === null || n < next || held.has(n)) return [];
    if (n !== next && held.size >= MOST_HELD) return [];
    held.set(n, parseEnvelope(payload));
    const ready: P2pSignalEnvelope[] = [];
    for (; held.has(next); next++) {
      const envelope = held.get(next);
      if (envelope) ready.push(envelope);
      held.delete(next);
    }
    return ready;
  };

  return { push, hasGiven: (n: number) => n < next };
};
