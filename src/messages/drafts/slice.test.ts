/*
 * Runs the drafts reducer alone, without a store or a server. The cases start from one held draft,
 * 'old' with date 10, and check which dates let a list, a pushed draft or typing replace it.
 * Sharing that state is fine, since a reducer returns a new one instead of changing it.
 */
import { draftsActions as actions, draftsReducer, type WireDraft } from './slice';

const draft = (chatId: number, text: string, date: number): WireDraft => ({
  chatId,
  chatType: 'user',
  text,
  date,
});

const start = draftsReducer(undefined, actions.setAll([draft(7, 'old', 10)]));

test('the whole list replaces what is older or unknown to it, and keeps what is equal', () => {
  expect(start.byChat).toEqual({ 'user:7': { text: 'old', date: 10 } });
  // `toBe` asks for the same object: `setAll` assigns nothing when the result equals what is held.
  expect(draftsReducer(start, actions.setAll([draft(7, 'old', 10)]))).toBe(start);
  const next = draftsReducer(start, actions.setAll([draft(9, 'a', 1), draft(7, 'old', 10)]));
  // The state is new because of chat 9, yet at equal dates the held draft object itself is carried
  // over.
  expect(next.byChat['user:7']).toBe(start.byChat['user:7']);
  const emptied = draftsReducer(start, actions.setAll([draft(7, '', 11)]));
  expect(emptied.byChat).toEqual({ 'user:7': { text: '', date: 11 } });
  // Not every server lists them.
  expect(draftsReducer(emptied, actions.setAll([]))).toBe(emptied);
  expect(draftsReducer(start, actions.setAll([draft(7, 'older', 9)]))).toBe(start);
  // Unnamed, 'old' would be dropped here, since it has text and the list lacks it.
  expect(draftsReducer(start, actions.setAll([], ['user:7']))).toBe(start);
});

// The date has to be strictly later than 10, so an echo changes nothing; one without a text fails
// the reader and is ignored.
test.each([
  [draft(7, 'echo', 10), 'old'],
  [draft(7, 'late', 9), 'old'],
  [draft(7, 'new', 11), 'new'],
  [draft(7, '', 11), ''],
  [{ ...draft(7, 'broken', 11), text: undefined } as never, 'old'],
])('a pushed draft counts only when it is newer: %j', (pushed, expected) => {
  expect(draftsReducer(start, actions.applyRemote(pushed)).byChat['user:7']?.text).toBe(expected);
});

test('typing always counts', () => {
  // Date 1 is older than the held 10: `localEdit` compares nothing and relies on its callers for a
  // later date.
  const typed = actions.localEdit({ chatKey: 'user:7', text: '', date: 1 });
  expect(draftsReducer(start, typed).byChat['user:7']).toEqual({ text: '', date: 1 });
});
