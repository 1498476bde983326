/** What changes the text at the caret, other than the keys. */
import type { Editor } from './editor';
import { adjustMentions } from '../markup/mentions';
import { clampSelection, type TextFormat, wrapSelection } from '../markup/wrapSelection';
import { insertionOf, queryIn, type MentionSuggestion } from '../mentions/suggestions';

const PLACEHOLDER = 'https://';

const caretAt = (place: number) => ({ start: place, end: place });

/** False when the caret has left the word meanwhile. */
export const insertMention = (editor: Editor, suggestion: MentionSuggestion) => {
  const { text, mentions } = editor.get();
  const query = queryIn(editor.get());
  if (!query) return false;
  // The offset of the new mention is fixed here, so it has to be the place where the inserted text
  // will begin.
  const { text: inserted, mention } = insertionOf(suggestion, query.start);
  const next = text.slice(0, query.start) + inserted + text.slice(query.end);
  // Older mentions are moved to fit the new text first; the new one already has its final offset
  // and is added as it is.
  editor.edit(next, {
    mentions: [...adjustMentions(mentions, text, next), ...(mention ? [mention] : [])],
    selection: caretAt(query.start + inserted.length),
  });
  return true;
};

export const insertText = (editor: Editor, inserted: string) => {
  const { text, selection } = editor.get();
  const { start, end } = clampSelection(text, selection);
  editor.edit(text.slice(0, start) + inserted + text.slice(end), {
    selection: caretAt(start + inserted.length),
  });
};

export const formatSelection = (editor: Editor, format: TextFormat) => {
  const { text, selection } = editor.get();
  const wrapped = wrapSelection(text, selection.start, selection.end, format, PLACEHOLDER);
  if (format === 'link') {
    // The address comes next.
    const start = wrapped.selection.end + ']('.length;
    wrapped.selection = { start, end: start + PLACEHOLDER.length };
  }
  editor.edit(wrapped.text, { selection: wrapped.selection });
};
