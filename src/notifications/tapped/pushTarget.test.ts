/*
 * Checks both halves of the path from push data to screen: parsePushTarget turns raw data into a
 * target or null, and pushTargetRoute turns a target into a route.
 */
import { parsePushTarget, pushTargetRoute } from './pushTarget';

const chat = (chatType: string, chatId: number) => ({ kind: 'chat', chatType, chatId });

// Ids count as text or number alike. A story post without its author falls back to the chat, as
// the second row shows.
test.each([
  [{ id: '7', type: 'group' }, chat('group', 7)],
  [{ id: 7, type: 'user', storyPostId: '17' }, chat('user', 7)],
  [
    { id: 7, type: 'user', storyPostId: '17', storyAuthorId: 5 },
    { kind: 'story', authorId: 5, postId: 17 },
  ],
  [{ id: '0', type: 'group' }, null],
  [{ id: -4, type: 'group' }, null],
  [{ id: 'seven', type: 'group' }, null],
  [{ id: true, type: 'group' }, null],
  [{ id: 7 }, null],
  [{ id: 7, type: 'group', zlType: 'orbisfeed' }, null],
  [undefined, null],
])('a push with %j opens %j', (data, target) => {
  expect(parsePushTarget(data)).toEqual(target);
});

test('a story opens on its post, among those of its author', () => {
  expect(pushTargetRoute({ kind: 'story', authorId: 5, postId: 17 })).toEqual({
    pathname: '/(app)/story',
    params: { authors: '5', start: '5', post: '17' },
  });
});
