import type { StoryAudience } from '@/stories/types';

import { between, filledText, flag, id, Malformed, oneOf, optional } from '../check';
import { storyMedia } from './messageFields';
import { refusal, sessionRequest } from './request';
import { pushStory } from '../live/pushes';
import { publishVideos } from '../live/videos';
import { attachmentsOf } from '../world/attachments';
import { isStory, mayWatch, publishStory, storiesFeed, storiesOf } from '../world/stories';

const LONGEST_CAPTION = 200;

const setMember = (set: Set<number>, member: number, isIn: boolean) =>
  isIn ? set.add(member) : set.delete(member);

export const storyRequests = {
  publishStory: sessionRequest(
    {
      text: optional(filledText),
      media: storyMedia,
      audience: oneOf<StoryAudience>('everyone', 'contacts'),
    },
    ({ text = '', media, audience }, { backend, person }) => {
      if ([...text].length > LONGEST_CAPTION) throw new Malformed('text is too long');
      const attachments = attachmentsOf(backend.uploads, person.id, media);
      const post = publishStory(backend.world, { from: person.id, text, attachments, audience });
      publishVideos(backend);
      pushStory(backend, post);
      return { status: true, channelId: post.chat.id };
    },
  ),

  getUserWall: sessionRequest(
    { userId: id, offset: between(0, Infinity), limit: between(1, 50), live: flag },
    ({ userId, offset, limit, live }, { backend: { world }, person }) => {
      if (!world.people.has(userId)) return refusal('NOT_FOUND');
      const posts = storiesOf(world, person.id, userId, live);
      // A page tells of the newest ones, but from its oldest on.
      const end = Math.max(0, posts.length - offset);
      const page = posts.slice(Math.max(0, end - limit), end);
      const notify = !!world.walls.get(userId)?.followers.has(person.id);
      return { status: true, posts: page, notify };
    },
  ),

  getStoriesFeed: sessionRequest({}, (_, { backend: { world }, person }) => ({
    status: true,
    authors: storiesFeed(world, person.id),
  })),

  markStoryViewed: sessionRequest({ postId: id }, ({ postId }, { backend: { world }, person }) => {
    const post = world.messages.get(postId);
    if (!post || !isStory(world, post) || !mayWatch(world, person.id, post)) {
      return refusal('NOT_FOUND');
    }
    const { seenBy } = world.openWall(post.from);
    seenBy.set(person.id, (seenBy.get(person.id) ?? new Set()).add(postId));
    return { status: true };
  }),

  setStoryNotify: sessionRequest(
    { userId: id, enabled: flag },
    ({ userId, enabled }, { backend: { world }, person }) => {
      if (!world.hasAccount(userId)) return refusal('NOT_FOUND');
      setMember(world.openWall(userId).followers, person.id, enabled);
      return { status: true, enabled };
    },
  ),

  setStoryAuthorHidden: sessionRequest(
    { userId: id, hidden: flag },
    ({ userId, hidden }, { backend: { world }, person }) => {
      if (!world.hasAccount(userId)) return refusal('NOT_FOUND');
      setMember(world.openWall(userId).hiddenFrom, person.id, hidden);
      return { status: true, enabled: hidden };
    },
  ),
};
