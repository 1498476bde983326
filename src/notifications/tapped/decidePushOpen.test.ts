/*
 * Runs decidePushOpen through tables of situations, first for a push of group 7, then for one of
 * channel 3. Each row gives the place the user is at and the two answers expected: whether to
 * fetch news, and how to navigate.
 */
import { decidePushOpen } from './decidePushOpen';

test.each([
  // Where the user is, what is in front there, the layout; what a push of group 7 does.
  ['/chat/group/7', 'group:7', false, true, 'none'],
  ['/chat/group/7', null, false, true, 'none'],
  ['/', 'group:7', true, true, 'none'],
  ['/settings', 'group:7', true, true, 'none'],
  ['/', 'group:7', false, true, 'navigate'],
  ['/', 'user:1', true, false, 'navigate'],
  ['/chat/user/1', 'user:1', false, false, 'replace'],
  ['/channel/3', 'channel:3', false, true, 'navigate'],
  ['/profile/1', null, false, false, 'navigate'],
] as const)('on %s with %s in front', (currentPath, focusedKey, hasPane, catchUp, nav) => {
  const group = { chatId: 7, chatType: 'group' } as const;
  expect(decidePushOpen({ currentPath, focusedKey, hasPane, ...group })).toEqual({ catchUp, nav });
});

// Channel 9 gives way to channel 3, being the same kind of screen. A group that also has the
// number 3 is a different kind, so the channel is navigated to instead.
test.each([
  ['/channel/9', false, 'replace'],
  ['/channel/3', true, 'none'],
  ['/chat/group/3', true, 'navigate'],
] as const)('a push of channel 3 on %s', (currentPath, catchUp, nav) => {
  const channel = { chatId: 3, chatType: 'channel' } as const;
  const situation = { currentPath, focusedKey: null, hasPane: false, ...channel };
  expect(decidePushOpen(situation)).toEqual({ catchUp, nav });
});
