import { useRef, useState } from 'react';

/** Runs `act` once at a time: a second press can come before the first one has redrawn its button. */
export const useOneAtATime = <Args extends unknown[]>(act: (...args: Args) => Promise<unknown>) => {
  const isRunning = useRef(false);
  const [busy, setBusy] = useState(false);
  const run = async (...args: Args) => {
    if (isRunning.current) return;
    isRunning.current = true;
    setBusy(true);
    await act(...args).finally(() => {
      isRunning.current = false;
      setBusy(false);
    });
  };
  return [run, busy] as const;
};
