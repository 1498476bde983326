import type { StoryAuthor } from '../types';

export interface StoryTile extends StoryAuthor {
  /** The user's own one. */
  mine: boolean;
}

/** The most avatars that fit beside the title. */
export const STACK_SIZE = 3;

/** The user comes first, also without stories. */
export const buildTiles = (authors: readonly StoryAuthor[], userId: number | null): StoryTile[] => {
  const others = authors.filter((author) => author.userId !== userId);
  const tiles = others.map((author) => ({ ...author, mine: false }));
  if (userId === null) return tiles;
  const own = authors.find((author) => author.userId === userId);
  return [{ userId, hasUnseen: false, count: 0, ...own, mine: true }, ...tiles];
};

const hasStories = ({ mine, count }: StoryTile) => !mine || count > 0;

export const hasStack = (tiles: readonly StoryTile[]) => tiles.some(hasStories);

export const showsStack = (tiles: readonly StoryTile[], rowVisible: boolean) =>
  !rowVisible && hasStack(tiles);

export const stackTiles = (tiles: readonly StoryTile[]) =>
  tiles.filter(hasStories).slice(0, STACK_SIZE);

/** The user's own stories are no news to them. */
export const stackHasUnseen = (tiles: readonly StoryTile[]) =>
  tiles.some(({ mine, hasUnseen }) => !mine && hasUnseen);
