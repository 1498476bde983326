import { createContext, useContext, useId, useLayoutEffect } from 'react';

import type { StoryControls } from './controls';

export const StoryControlsContext = createContext<StoryControls | null>(null);

export const useStoryControls = () => useContext(StoryControlsContext)!;

/** The story waits as long as it holds, and no longer than whoever says so is there. */
export const usePauseWhile = (isOn: boolean) => {
  const { setPause } = useStoryControls();
  const reason = useId();
  useLayoutEffect(() => {
    if (!isOn) return undefined;
    setPause(reason, true);
    return () => setPause(reason, false);
  }, [isOn, reason, setPause]);
};
