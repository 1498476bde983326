// Texts made to hurt, beside harmless ones of the same size.
import { parseMarkdown } from '@/composer/markup/parseMarkdown';
import { buildRichText } from '@/messages/text/buildRichText';

import { milliseconds, report } from './table';

test('marks that nothing closes', () => {
  // Both patterns are ten characters long, so each text has a million and the two times can be
  // compared. A parser that searched the rest of the text anew for each open mark would need far
  // more than ten times as long.
  const marks = '<u>[` *__ '.repeat(100_000);
  const closed = '<u>a</u> *'.repeat(100_000);
  const [harmless, hostile] = milliseconds(
    () => parseMarkdown(closed),
    () => parseMarkdown(marks),
  );
  report('a million characters of marks, closed', harmless, 'ms');
  report('a million characters of marks that nothing closes', hostile, 'ms');
  report('one beside the other', hostile / harmless, 'times', 10);
});

test('ranges in each other', () => {
  const text = 'а'.repeat(100_000);
  const ranges = (offset: number, length: (i: number) => number) =>
    Array.from({ length: 10_000 }, (_, i) => ({
      type: 'bold' as const,
      offset: i * offset,
      length: length(i),
    }));
  // Side by side, the ranges cover 0 to 5, 10 to 15 and so on, and never touch. Nested, range i
  // covers i to 100,000 - i, so the last one, 9,999 to 90,001, lies inside all the others.
  const [sideBySide, nested] = milliseconds(
    () =>
      buildRichText(
        text,
        ranges(10, () => 5),
      ),
    () =>
      buildRichText(
        text,
        ranges(1, (i) => 100_000 - 2 * i),
      ),
  );
  report('10,000 ranges side by side', sideBySide, 'ms');
  report('10,000 ranges in each other', nested, 'ms');
  report('one beside the other', nested / sideBySide, 'times', 5);
});
