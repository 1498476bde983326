import { useAppSelector } from '@/store/hooks';
import { Avatar } from '@/ui/controls';

import type { StoryTile } from './tiles';

export const useAuthor = (userId: number) =>
  useAppSelector(({ users }) => users.entities.get(userId));

/** Each one follows its own author: a change to somebody else draws none of the others. */
export function TileAvatar({ tile: { userId, mine }, size }: { tile: StoryTile; size: number }) {
  const author = useAuthor(userId);
  return <Avatar uri={author?.avatar} name={mine ? 'Вы' : author?.name || '?'} size={size} />;
}
