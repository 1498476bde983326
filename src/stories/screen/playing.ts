/** Whose stories are played, which of them have come, and which one is on the screen. */
import { asIdText } from '@/lib/readers';

import { NO_STORIES } from '../requests';
import type { StoryPost, Wall } from '../types';
import {
  buildQueue,
  nextPost,
  positionAfterRemoval,
  postAt,
  prevPost,
  reanchorPosition,
  startAt,
  startAtPost,
  type StoryPosition,
  type StoryQueue,
  type StoryStep,
} from '../viewer/queue';

export interface Playing {
  authors: readonly number[];
  /** Of those authors whose stories have come. */
  walls: ReadonlyMap<number, Wall>;
  queue: StoryQueue;
  position: StoryPosition;
  /**
   * Where to begin once the stories of the author in view come: at the id of a post, or after a step on or back
   * at that end of theirs.
   */
  entry: number | 'first' | 'last';
  /** There is nothing more to show. */
  isOver: boolean;
}

export type StoryParams = Partial<Record<'authors' | 'start' | 'post', string | string[]>>;

/** Stands for the stories of an author until they come. */
const UNKNOWN = [0];

type Walls = Playing['walls'];

const queueOf = (authors: readonly number[], walls: Walls) =>
  buildQueue(
    authors.map((userId) => ({
      userId,
      postIds: walls.get(userId)?.posts.map(({ id }) => id) ?? UNKNOWN,
    })),
  );

const follow = (playing: Playing, step: StoryStep | null): Playing => {
  if (!step) return playing;
  return step.type === 'close'
    ? { ...playing, isOver: true }
    : { ...playing, position: step.position };
};

/** From the parameters of the route. Without any authors, the user's own stories are played. */
export const startPlaying = (
  { authors, start, post }: StoryParams,
  ownId: number | null,
): Playing => {
  // An address may repeat it, which gives a list.
  const named = String(authors).split(',').map(asIdText);
  const known = [...new Set(named)].filter((userId) => userId !== undefined);
  if (!known.length && ownId) known.push(ownId);
  const queue = queueOf(known, new Map());
  const playing: Playing = {
    authors: known,
    walls: new Map(),
    queue,
    position: { author: 0, post: 0 },
    entry: asIdText(post) ?? 0,
    isOver: false,
  };
  return known.length ? follow(playing, startAt(queue, asIdText(start) ?? known[0])) : playing;
};

export const authorShown = ({ queue, position }: Playing) => queue[position.author]?.userId ?? null;

export const storyAt = ({ queue, walls }: Playing, position: StoryPosition | null) => {
  const userId = position && queue[position.author]?.userId;
  return (userId && walls.get(userId)?.posts[position.post]) || null;
};

/** The author in view and the neighbours, as far as their stories haven't come. */
export const wallsWanted = ({ queue, walls, position: { author } }: Playing) =>
  [author, author - 1, author + 1].flatMap((index) => {
    const userId = queue[index]?.userId;
    return userId && !walls.has(userId) ? [userId] : [];
  });

const withWall = (playing: Playing, userId: number, change: Partial<Wall>): Playing => {
  const wall = { ...(playing.walls.get(userId) ?? NO_STORIES), ...change };
  const walls = new Map(playing.walls).set(userId, wall);
  return { ...playing, walls, queue: queueOf(playing.authors, walls) };
};

/** What is on the screen stays there, wherever in the queue it is now. */
const keepInView = (before: Playing, after: Playing) => {
  const { queue, position } = before;
  const userId = authorShown(before);
  const postId = postAt(queue, position);
  const anchor = userId && postId !== null ? { userId, postId } : null;
  return follow(after, reanchorPosition(after.queue, position, anchor));
};

/** The author in view has no stories: the step that led there goes on, and what was shown before doesn't return. */
const stepFurther = (playing: Playing, after: Playing): Playing => {
  const { entry, position } = playing;
  if (entry === 'last') return follow(after, prevPost(after.queue, position));
  const isEnd = !after.queue[position.author];
  return entry === 'first' && isEnd ? { ...after, isOver: true } : keepInView(playing, after);
};

export const wallCame = (playing: Playing, userId: number, wall: Wall): Playing => {
  // A second answer would bring back what was deleted meanwhile.
  if (playing.walls.has(userId)) return playing;
  const after = withWall(playing, userId, wall);
  if (userId !== authorShown(playing)) return keepInView(playing, after);
  const { posts } = wall;
  if (!posts.length) return stepFurther(playing, after);
  const { entry } = playing;
  const ends = { first: posts[0].id, last: posts.at(-1)!.id };
  const wanted = typeof entry === 'number' ? entry : ends[entry];
  return follow(after, startAtPost(after.queue, userId, wanted));
};

export const goOn = (playing: Playing): Playing => ({
  ...follow(playing, nextPost(playing.queue, playing.position)),
  entry: 'first',
});

export const goBack = (playing: Playing): Playing => {
  const before = follow(playing, prevPost(playing.queue, playing.position));
  const isEarlierAuthor = before.position.author < playing.position.author;
  return { ...before, entry: isEarlierAuthor ? 'last' : 0 };
};

export const storyDeleted = (playing: Playing, { id, authorId }: StoryPost): Playing => {
  const { posts } = playing.walls.get(authorId) ?? NO_STORIES;
  const after = withWall(playing, authorId, { posts: posts.filter((post) => post.id !== id) });
  return storyAt(playing, playing.position)?.id === id
    ? follow(after, positionAfterRemoval(after.queue, playing.position))
    : keepInView(playing, after);
};

/** Whoever watches somebody else by then goes on with that. */
export const authorHidden = (playing: Playing, userId: number): Playing =>
  authorShown(playing) === userId
    ? { ...playing, isOver: true }
    : keepInView(playing, withWall(playing, userId, { posts: [] }));

export const notifySet = (playing: Playing, userId: number, notify: boolean) =>
  withWall(playing, userId, { notify });
