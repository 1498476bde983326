/*
 * Runs one table of switch states through previewBarState twice: with a preview at hand the row's
 * own value must come out, without one the bar must be null whatever the switch says.
 */
import { previewBarState } from './previewSwitch';

const link = { url: 'https://a.ru', turnedOffFor: null, turnedOnFor: null };

test.each([
  [link, { off: false }],
  [{ ...link, url: null }, null],
  [{ ...link, turnedOffFor: 'https://a.ru' }, { off: true }],
  [{ ...link, turnedOffFor: 'https://other.ru' }, { off: false }],
  [{ ...link, savedOff: true }, { off: true }],
  [{ ...link, savedOff: true, turnedOnFor: 'https://a.ru' }, { off: false }],
  [{ ...link, savedOff: true, turnedOnFor: 'https://other.ru' }, { off: true }],
])('%j', (state, expected) => {
  expect(previewBarState(state, true)).toEqual(expected);
  expect(previewBarState(state, false)).toBeNull();
});
