import { useWindowSize } from '@/platform/windowSize';
import { useExpanded } from '@/ui/layout/breakpoint';

import { storyCardLayout } from './cardLayout';

/** Where the stories stand in the window: side by side over all of it, or as cards on wide screens. */
export const storyStage = (width: number, height: number, isCard: boolean) => {
  if (isCard) return { isCard, ...storyCardLayout(width, height) };
  const place = { stageLeft: 0, cardLeft: 0, cardTop: 0, reelInset: 0 };
  return { isCard, ...place, cardW: width, cardH: height, clipW: width, slideW: width };
};

export type StoryStage = ReturnType<typeof storyStage>;

export const useStoryStage = () => {
  const { width, height } = useWindowSize();
  return storyStage(width, height, useExpanded());
};
