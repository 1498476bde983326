// @vitest-environment jsdom
import { chromePadding } from './chromePadding';

// With the usual bar of 40 the top is 24 + 24 + 40 = 88, and the bottom 16 + 24 + 88 + 12 = 140.
test('a stage keeps clear of the name and the controls', () => {
  expect(chromePadding({ top: 24, bottom: 16 }, 88)).toEqual({
    paddingTop: 88,
    paddingBottom: 140,
  });
});
