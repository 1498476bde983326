/*
 * Turns stories into rows of three cells for a profile's list, or into no rows while the width is
 * 0.
 */
import type { StoryPost } from '@/stories/types';

import { inThrees, mediaRows, type MediaList } from './rows';
import { StoriesRow, type StoryReactions } from './StoriesRow';

/** The rows of the tab with somebody's stories. */
export const storyList = (
  posts: readonly StoryPost[],
  reactions: StoryReactions,
  width: number,
): MediaList => {
  if (!width) return mediaRows([]);
  // Seven posts give `stories 0`, `stories 3` and `stories 6`, the last with one cell.
  const rows = inThrees(posts).map(({ first, cells }) => ({
    key: `stories ${first}`,
    element: <StoriesRow cells={cells} reactions={reactions} width={width} />,
  }));
  return mediaRows(rows);
};
