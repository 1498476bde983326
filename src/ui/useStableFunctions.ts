import { useLayoutEffect, useState } from 'react';

const createStable = <T extends object>(functions: T) => {
  let latest = functions as Record<string, (...args: unknown[]) => unknown>;
  const stable = Object.keys(functions).map((name) => [
    name,
    (...args: unknown[]) => latest[name](...args),
  ]);
  return {
    functions: Object.fromEntries(stable) as T,
    follow(next: T) {
      latest = next as typeof latest;
    },
  };
};

/** The same functions for the life of the component, which do what the latest ones do: rows keep them. */
export const useStableFunctions = <T extends object>(functions: T): T => {
  const [stable] = useState(() => createStable(functions));
  useLayoutEffect(() => stable.follow(functions));
  return stable.functions;
};
