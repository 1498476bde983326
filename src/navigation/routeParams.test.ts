/*
 * Checks how the texts of an address turn into ids, a chat or a way back to a story, and which
 * texts yield undefined. The readers get plain objects, so no router takes part.
 */
import { anchorPostIdOf, chatOf, storyBackOf, textsIn } from './routeParams';

it.each([
  [
    { id: '9', storyAuthor: '17' },
    { authorId: 17, postId: 9, thumb: null },
  ],
  [
    { id: '9', storyAuthor: '17', storyThumb: 'a.jpg' },
    { authorId: 17, postId: 9, thumb: 'a.jpg' },
  ],
  [{ id: '9', storyAuthor: '0' }, undefined],
  [{ id: '9', storyAuthor: '-3' }, undefined],
  [{ id: '9', storyAuthor: 'Аня' }, undefined],
  [{ id: '9' }, undefined],
])('the way back to a story: %j', (params, back) => expect(storyBackOf(params)).toEqual(back));

// The first digit must be 1 to 9 and sixteen digits is the limit: '042' fails on its zero, the
// last row on its seventeen digits, which a number couldn't hold exactly.
it.each([
  ['42', 42],
  ['0', undefined],
  ['042', undefined],
  ['4.2', undefined],
  ['12345678901234567', undefined],
])('the post that a feed opens at: %s', (post, id) => expect(anchorPostIdOf({ post })).toBe(id));

// Both halves must be accepted, or there is no chat. A name that objects inherit, '__proto__',
// must not pass for a type.
it.each([
  [
    { chatId: '5', chatType: 'group' },
    { chatId: 5, chatType: 'group' },
  ],
  [{ chatId: '5' }, undefined],
  [{ chatId: '0', chatType: 'group' }, undefined],
  [{ chatId: 'x', chatType: 'group' }, undefined],
  [{ chatId: '5', chatType: '__proto__' }, undefined],
])('the chat that an address names: %j', (params, chat) => expect(chatOf(params)).toEqual(chat));

it('a parameter that an address repeats counts as missing', () => {
  expect(textsIn({ id: '5', caption: ['a', 'b'] })).toEqual({ id: '5' });
  expect(textsIn()).toEqual({});
});
