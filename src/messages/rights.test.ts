/*
 * Checks, on bare message records and without a server, which messages a person may begin to edit
 * and which answers mean that the edit was taken.
 */
import { canStartEdit, editSucceeded } from './rights';
import type { Message } from './types';

const ME = 1;

// The fields are laid over a message that may be edited, id 5 with the text 'a' from user 1, so
// `{}` shows that the starting point itself passes.
test.each([
  [{}, true],
  [{ text: '', attachments: [{ type: 'image', url: 'a' }] }, true],
  [{ text: '', imageUrl: 'a' }, true],
  [{ text: '', attachments: [{ type: 'audio', url: 'a', durationMs: 1 }] }, false],
  [{ system: true }, false],
  [{ id: -1 }, false],
  [{ pending: true }, false],
  [{ failed: true }, false],
  [{ deletedAt: 5 }, false],
  [{ from: 2 }, false],
])('a message with %j', (fields, expected) => {
  const message = { id: 5, date: 1, from: ME, text: 'a', ...fields } as Message;
  expect(canStartEdit(message, ME)).toBe(expected);
});

test("another's post is for the staff of a channel, and nobody's for somebody unknown", () => {
  const post: Message = { id: 5, date: 1, text: 'a' };
  expect(canStartEdit(post, ME, { anyAuthor: true })).toBe(true);
  expect(canStartEdit(post, undefined)).toBe(false);
});

test.each([
  ['ok', true],
  ['OK', false],
  [{}, true],
  [{ status: false }, false],
  [null, false],
])('the answer %j to an edit', (reply, expected) => {
  expect(editSucceeded(reply)).toBe(expected);
});
