/** Several authors' stories, one after another: where one stands, and where a step leads. */

interface AuthorStories {
  userId: number;
  /** In the order in which they are played. */
  postIds: readonly number[];
}

/** Nobody in it is without stories. */
export type StoryQueue = readonly AuthorStories[];

export interface StoryPosition {
  /** The place in the queue. */
  author: number;
  /** The place among the author's stories. */
  post: number;
}

/** The story last shown: which one, not where. */
export interface StoryAnchor {
  userId: number;
  postId: number;
}

/** `close`: there is nowhere to go. */
export type StoryStep = { type: 'close' } | { type: 'move'; position: StoryPosition };

const CLOSE: StoryStep = { type: 'close' };
const moveTo = (author: number, post: number): StoryStep => ({
  type: 'move',
  position: { author, post },
});

export const buildQueue = (entries: readonly AuthorStories[]): StoryQueue =>
  entries.filter(({ postIds }) => postIds.length > 0);

export const isEmptyQueue = (queue: StoryQueue) => queue.length === 0;

export const postAt = (queue: StoryQueue, { author, post }: StoryPosition) =>
  queue[author]?.postIds[post] ?? null;

export const isValidPosition = (queue: StoryQueue, position: StoryPosition) =>
  postAt(queue, position) !== null;

const authorOf = (queue: StoryQueue, userId: number) =>
  queue.findIndex((entry) => entry.userId === userId);

export const startAt = (queue: StoryQueue, userId: number): StoryStep => {
  const author = authorOf(queue, userId);
  return author < 0 ? CLOSE : moveTo(author, 0);
};

/** A story that is gone leads to its author's first one. */
export const startAtPost = (queue: StoryQueue, userId: number, postId: number): StoryStep => {
  const author = authorOf(queue, userId);
  return author < 0 ? CLOSE : moveTo(author, Math.max(0, queue[author].postIds.indexOf(postId)));
};

export const nextPost = (queue: StoryQueue, position: StoryPosition): StoryStep => {
  if (!isValidPosition(queue, position)) return CLOSE;
  const { author, post } = position;
  if (post + 1 < queue[author].postIds.length) return moveTo(author, post + 1);
  return author + 1 < queue.length ? moveTo(author + 1, 0) : CLOSE;
};

/** Going back from the very first story stays there. */
export const prevPost = (queue: StoryQueue, position: StoryPosition): StoryStep => {
  if (!isValidPosition(queue, position)) return CLOSE;
  const { author, post } = position;
  if (post > 0) return moveTo(author, post - 1);
  return author === 0 ? moveTo(0, 0) : moveTo(author - 1, queue[author - 1].postIds.length - 1);
};

export const totalPosts = (queue: StoryQueue) =>
  queue.reduce((sum, { postIds }) => sum + postIds.length, 0);

/** Counted over all authors; -1 where there is no such position. */
export const flatIndex = (queue: StoryQueue, position: StoryPosition) =>
  isValidPosition(queue, position)
    ? totalPosts(queue.slice(0, position.author)) + position.post
    : -1;

export const positionAt = (queue: StoryQueue, index: number): StoryPosition | null => {
  if (index < 0) return null;
  let post = index;
  for (const [author, { postIds }] of queue.entries()) {
    if (post < postIds.length) return { author, post };
    post -= postIds.length;
  }
  return null;
};

/** From where a removed story was, in the queue without it. */
export const positionAfterRemoval = (queue: StoryQueue, position: StoryPosition): StoryStep => {
  if (isEmptyQueue(queue)) return CLOSE;
  const { author, post } = position;
  if (!queue[author]) return moveTo(queue.length - 1, 0);
  return moveTo(author, Math.min(post, queue[author].postIds.length - 1));
};

/** Keeps the story in view after the queue has changed; null where nothing has to move. */
export const reanchorPosition = (
  queue: StoryQueue,
  position: StoryPosition,
  anchor: StoryAnchor | null,
): StoryStep | null => {
  if (isEmptyQueue(queue)) return null;
  const author = anchor ? authorOf(queue, anchor.userId) : -1;
  const post = author < 0 ? -1 : queue[author].postIds.indexOf(anchor!.postId);
  if (post >= 0) {
    const isThere = author === position.author && post === position.post;
    return isThere ? null : moveTo(author, post);
  }
  return isValidPosition(queue, position) ? null : positionAfterRemoval(queue, position);
};
