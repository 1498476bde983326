import { between, flag, id } from '../check';
import { refusal, sessionRequest } from './request';
import { storiesOf } from '../world/stories';

export const storyRequests = {
  getUserWall: sessionRequest(
    { userId: id, offset: between(0, Infinity), limit: between(1, 50), live: flag },
    ({ userId, offset, limit, live }, { backend: { world } }) => {
      if (!world.people.has(userId)) return refusal('NOT_FOUND');
      const posts = storiesOf(world, userId, live).slice(offset, offset + limit);
      return { status: true, posts, notify: false };
    },
  ),
};
