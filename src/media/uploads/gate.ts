interface GateOptions {
  /** How many may be inside at a time. */
  max: number;
  /** Whoever has been inside for so long no longer counts: they may never come out. */
  staleAfterMs: number;
  now: () => number;
}

type Leave = () => void;

/** Lets a few in at a time. Those who wait take turns by key, so that no chat keeps the others waiting. */
export const createUploadGate = ({ max, staleAfterMs, now }: GateOptions) => {
  const inside = new Set<{ since: number }>();
  /** The key whose turn is next comes first. */
  const waiting = new Map<string, ((leave: Leave) => void)[]>();

  const dropStale = () => {
    const latest = now() - staleAfterMs;
    for (const holder of inside) if (holder.since <= latest) inside.delete(holder);
  };

  const enter = (): Leave => {
    const holder = { since: now() };
    inside.add(holder);
    return () => {
      if (!inside.delete(holder)) return;
      dropStale();
      if (inside.size < max) admitNext();
    };
  };

  const admitNext = () => {
    for (const [key, [first, ...others]] of waiting) {
      waiting.delete(key);
      if (others.length) waiting.set(key, others);
      first(enter());
      return;
    }
  };

  return {
    /** Waits for a place, and gives the function that leaves it. */
    async acquire(key: string): Promise<Leave> {
      dropStale();
      if (inside.size < max) return enter();
      return new Promise((resolve) => waiting.set(key, [...(waiting.get(key) ?? []), resolve]));
    },
  };
};
