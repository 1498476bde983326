/*
 * Checks the list of who reacted with what, from the server's reply and the route's parameters to
 * the title and the joining of pages.
 */
import { appendReactors, parseReactorsPage, reactorsTarget, reactorsTitle } from './reactors';

const anna = { userId: 7, name: 'Анна', avatar: null, reaction: 'like', ts: 1000 };

// Numbers are cut to whole ones, so 7.9 is user 7 while 0.5 becomes 0 and drops out, as does the
// text '9'. Without a limit the number of kept rows stands in, here 2, but never less than 1.
test('a page keeps the rows that make sense', () => {
  const items = [
    { userId: 7.9, name: 'Анна', avatar: '', reaction: 'like', ts: 1000.5 },
    { userId: 8, name: 5, reaction: 'party' },
    { userId: '9', reaction: 'like' },
    { userId: 0.5, reaction: 'like' },
    { userId: 9, reaction: '' },
    null,
  ];
  expect(parseReactorsPage({ status: true, items, offset: -3, hasMore: 'yes' })).toEqual({
    items: [anna, { userId: 8, name: null, avatar: null, reaction: 'party', ts: 0 }],
    offset: 0,
    limit: 2,
    hasMore: false,
  });
  expect(parseReactorsPage({ status: true, items: [null] })?.limit).toBe(1);
});

test.each([undefined, 'ok', { status: 'true', items: [] }, { status: true, items: {} }])(
  '%j is no page',
  (reply) => {
    expect(parseReactorsPage(reply)).toBeNull();
  },
);

// A message id wins; '0' and '1.5' are none, so the chat is tried next, and a group is no thread.
// The unknown 'party' only loses the filter, not the target.
test.each([
  [
    { messageId: ' 12 ', reaction: 'sad' },
    { kind: 'message', messageId: 12, reaction: 'sad' },
  ],
  [
    { messageId: '0', chatId: '15', chatType: 'external-resource', reaction: 'party' },
    { kind: 'chat', chatId: 15, chatType: 'external-resource' },
  ],
  [{ messageId: '1.5', chatId: '15', chatType: 'group' }, null],
  [{}, null],
])('the route parameters %j mean %j', (params, target) => {
  expect(reactorsTarget(params)).toEqual(target);
});

test('the title names the reaction that the list is about', () => {
  expect(reactorsTitle('like')).toBe('👍 Нравится');
  expect(reactorsTitle('party')).toBe('Реакции');
});

// The second sad repeats a row of its own page, not of the list.
test('a row that comes again on the next page is listed once', () => {
  const sad = { ...anna, reaction: 'sad' };
  expect(appendReactors([anna], [{ ...anna }, sad, sad])).toEqual([anna, sad]);
});
