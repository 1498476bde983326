/*
 * Checks that paging brings odd page numbers and sizes into range, finds a participant's page, and
 * names a speaker only when they are elsewhere.
 */
import { expect, it } from 'vitest';

import { offscreenSpeaker, pageOf, resolvePaging } from './paging';

const nine = ['1', '2', '3', '4', '5', '6', '7', '8', '9'];

// `shown` is split into single characters, one per id. A size of 4.5 and page 1.9 are floored to 4
// and 1, hence '5678'.
it.each([
  ['the first page', nine, 4, 0, 0, 3, '1234', false, true],
  ['the last page, not full', nine, 4, 2, 2, 3, '9', true, false],
  ['a page that is gone', nine, 4, 7, 2, 3, '9', true, false],
  ['a page before the first', nine, 4, -2, 0, 3, '1234', false, true],
  ['broken numbers', nine, 4.5, 1.9, 1, 3, '5678', true, true],
  ['nobody', [], 4, 1, 0, 0, '', false, false],
  ['no room', nine, 0, 1, 0, 0, '', false, false],
])('%s', (_, ids, pageSize, wanted, page, pageCount, shown, hasPrevious, hasNext) =>
  expect(resolvePaging({ ids, pageSize, page: wanted })).toEqual({
    page,
    pageCount,
    ids: [...shown],
    hasPrevious,
    hasNext,
  }),
);

// Pages count from 0: '5' has index 4, and 4 / 4 gives page 1.
it('finds the page of a participant', () => {
  expect(pageOf(nine, '5', 4)).toBe(1);
  expect(pageOf(nine, 'gone', 4)).toBeNull();
  expect(pageOf(nine, '5', 0)).toBeNull();
});

// '1' is already on the page and '9' is the user, so neither is named.
it.each([
  ['4', '4'],
  ['1', null],
  ['9', null],
  [null, null],
])('of the speakers of other pages, %s is named as %s', (speaker, named) =>
  expect(offscreenSpeaker(['1', '2'], speaker, '9')).toBe(named),
);
