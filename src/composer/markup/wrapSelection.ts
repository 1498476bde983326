/*
 * Puts formatting marks into a text and works out where the selection lies afterwards. The two
 * ends are first put in order and held within the text; then one helper builds the new text and
 * the new selection together, so that they agree. Links and quotes are built by hand, the other
 * formats from a pair of marks.
 */
import { clamp } from '@/lib/numbers';
import type { TextEntityType } from '@/messages/types';
import type { Selection } from '@/platform/typing/TextArea.types';

export type TextFormat = Exclude<TextEntityType, 'text_url'> | 'link';

const MARKERS: Record<Exclude<TextFormat, 'blockquote' | 'link'>, [string, string]> = {
  bold: ['**', '**'],
  italic: ['__', '__'],
  underline: ['<u>', '</u>'],
  strikethrough: ['~~', '~~'],
  code: ['`', '`'],
  pre: ['```', '```'],
  spoiler: ['||', '||'],
};

/** The selection as a range of the text, whichever end was touched first. */
export const clampSelection = (text: string, { start, end }: Selection): Selection => {
  const within = (place: number) => clamp(place, 0, text.length);
  return { start: within(Math.min(start, end)), end: within(Math.max(start, end)) };
};

/** Puts the markup of a format around the selection; what was selected stays so. */
export const wrapSelection = (
  text: string,
  selectionStart: number,
  selectionEnd: number,
  format: TextFormat,
  address = '',
): { text: string; selection: Selection } => {
  const { start, end } = clampSelection(text, { start: selectionStart, end: selectionEnd });
  const selected = text.slice(start, end);
  // What lies between from and end is replaced, and only inner is selected: bold around 7 to 10
  // leaves 9 to 12 selected.
  const replace = (from: number, before: string, inner: string, after: string) => ({
    text: text.slice(0, from) + before + inner + after + text.slice(end),
    selection: { start: from + before.length, end: from + before.length + inner.length },
  });

  // With nothing selected the address is also the label, and it is left selected.
  if (format === 'link') return replace(start, '[', selected || address, `](${address})`);
  if (format === 'blockquote') {
    // On the first line lastIndexOf gives -1, which makes 0. A quote marks whole lines, so the
    // selection grows back to the start of its first one.
    const lineStart = text.slice(0, start).lastIndexOf('\n') + 1;
    const lines = text.slice(lineStart, end);
    return replace(lineStart, '> ', lines.replaceAll('\n', '\n> '), '');
  }
  const [before, after] = MARKERS[format];
  return replace(start, before, selected, after);
};
