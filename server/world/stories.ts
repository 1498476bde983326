import type { StoryAudience, StoryAuthor, StoryPost } from '@/stories/types';

import type { StoredMessage } from './records';
import { now, type World } from './world';

const LIFE_SECONDS = 24 * 3600;

export const isStory = ({ walls }: World, { chat, from }: StoredMessage) =>
  walls.get(from)?.chat === chat;

/** Whether the author has written to the other, or with `both` the other to the author. */
const haveWritten = (world: World, author: number, other: number, both: boolean) => {
  const chat = world.findChat(author, { chatId: other, chatType: 'user' });
  return !!chat?.messages.some(({ from }) => both || from === author);
};

/** Whom one has written with is a contact; whom one has written to oneself was added. */
export const mayWatch = (world: World, viewer: number, { id, from }: StoredMessage) => {
  if (viewer === from) return true;
  const audience = world.walls.get(from)?.audiences.get(id) ?? 'everyone';
  return haveWritten(world, from, viewer, audience === 'everyone');
};

/** Oldest first, as they are played; `live`: those of the last day. */
const watchable = (world: World, viewer: number, author: number, live: boolean) => {
  const posts = world.walls.get(author)?.chat.messages ?? [];
  const since = live ? now() - LIFE_SECONDS : 0;
  return posts.filter((post) => post.date >= since && mayWatch(world, viewer, post));
};

export const storiesOf = (
  world: World,
  viewer: number,
  author: number,
  live: boolean,
): StoryPost[] =>
  watchable(world, viewer, author, live).map(({ id, from, text, attachments, date }) => ({
    id,
    authorId: from,
    text,
    attachments: attachments ?? [],
    created: date,
    edited: 0,
    commentCount:
      world.findChat(from, { chatId: id, chatType: 'external-resource' })?.messages.length ?? 0,
  }));

/** Authors with stories of the last day: those with something unseen first, then by their newest. */
export const storiesFeed = (world: World, viewer: number): StoryAuthor[] =>
  [...world.walls]
    .filter(([, { hiddenFrom }]) => !hiddenFrom.has(viewer))
    .map(([userId, { seenBy }]) => {
      const posts = watchable(world, viewer, userId, true);
      const isUnseen = ({ id }: StoredMessage) => !seenBy.get(viewer)?.has(id);
      const hasUnseen = userId !== viewer && posts.some(isUnseen);
      return { userId, hasUnseen, count: posts.length, newest: posts.at(-1)?.order ?? 0 };
    })
    .filter(({ count }) => count > 0)
    .sort((a, b) => Number(b.hasUnseen) - Number(a.hasUnseen) || b.newest - a.newest)
    .map(({ newest, ...author }) => author);

export const publishStory = (
  world: World,
  { audience, ...story }: { audience: StoryAudience } & Parameters<World['write']>[1],
) => {
  const wall = world.openWall(story.from);
  const post = world.write(wall.chat, story);
  wall.audiences.set(post.id, audience);
  return post;
};
