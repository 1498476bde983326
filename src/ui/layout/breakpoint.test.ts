/*
 * Pins both limits of `resolveBreakpoint`: a width of 899 or a shortest side of 599 stays compact.
 */
import { expect, it } from 'vitest';

import { resolveBreakpoint } from './breakpoint';

// `undefined` takes the default, Infinity, so width alone decides.
it.each([
  ['a tablet with a narrow window', 899, 600, 'compact'],
  ['a tablet', 900, 600, 'expanded'],
  ['a phone on its side', 1000, 599, 'compact'],
  ['an unknown screen', 1200, undefined, 'expanded'],
])('%s', (_, width, shortestSide, mode) =>
  expect(resolveBreakpoint(width, shortestSide)).toBe(mode),
);
