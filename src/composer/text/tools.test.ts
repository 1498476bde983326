/*
 * Checks how a chosen mention, an emoji or a format changes the editor's text, its mentions and
 * its selection together. Each test fills a real editor, runs one of the tools on it and compares
 * what `editor.get()` gives afterwards. Offsets count UTF-16 units, as JavaScript strings do.
 */
import { createEditor } from './editor';
import { formatSelection, insertMention, insertText } from './tools';
import type { MentionSuggestion } from '../mentions/suggestions';

const ivan = (handle: string | null): MentionSuggestion => ({
  type: 'member',
  userId: 7,
  name: 'Иван',
  handle,
});

/** An editor with the caret at the bar, or the selection between two. */
const editorWith = (marked: string) => {
  // One bar gives two parts, so `after` is undefined and the selection collapses to a caret. Two
  // bars give three parts, even if the last is empty: 'привет |мир|' selects 7 to 10.
  const [before, selected, after] = marked.split('|');
  const editor = createEditor();
  const text = before + selected + (after ?? '');
  const end = after === undefined ? before.length : before.length + selected.length;
  editor.typed(text, { start: before.length, end });
  return editor;
};

test.each([
  [null, 'привет Иван ', [{ userId: 7, offset: 7, length: 4 }]],
  ['ivan', 'привет @ivan ', []],
])('a suggestion takes the place of the whole word', (handle, text, mentions) => {
  const editor = editorWith('привет @ив|ан');
  expect(insertMention(editor, ivan(handle))).toBe(true);
  const caret = { start: text.length, end: text.length };
  expect(editor.get()).toMatchObject({ text, mentions, selection: caret });
  // The caret now stands behind the added space, outside the word, so there is nothing left to
  // replace.
  expect(insertMention(editor, ivan(handle))).toBe(false);
});

test('an emoji takes the place of the selection and moves the mentions after it', () => {
  const editor = createEditor();
  const mention = { userId: 7, offset: 3, length: 4 };
  editor.write('да Иван', { mentions: [mention], selection: { start: 0, end: 2 } });
  // The emoji is two units long, so three units replace two: the mention moves from 3 to 4.
  insertText(editor, '😀!');
  expect(editor.get()).toMatchObject({
    text: '😀! Иван',
    mentions: [{ ...mention, offset: 4 }],
    selection: { start: 3, end: 3 },
  });
});

test('after a link is made, its address is typed next', () => {
  const editor = editorWith('привет |мир|');
  formatSelection(editor, 'link');
  const { text, selection } = editor.get();
  expect(text).toBe('привет [мир](https://)');
  expect(text.slice(selection.start, selection.end)).toBe('https://');
});
