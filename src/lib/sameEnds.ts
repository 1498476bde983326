/** How many items two versions of a list share at their start, and how many of the rest at their end. */
export const sameEnds = <T>(before: readonly T[], after: readonly T[]) => {
  const limit = Math.min(before.length, after.length);
  let start = 0;
  while (start < limit && before[start] === after[start]) start++;
  let end = 0;
  while (end < limit - start && before[before.length - 1 - end] === after[after.length - 1 - end]) {
    end++;
  }
  return { start, end };
};
