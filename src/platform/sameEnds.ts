/** How much two versions of a list or a text share at their start, and how much of the rest at their end. */
export const sameEnds = (before: ArrayLike<unknown>, after: ArrayLike<unknown>) => {
  const limit = Math.min(before.length, after.length);
  let start = 0;
  while (start < limit && before[start] === after[start]) start++;
  let end = 0;
  while (end < limit - start && before[before.length - 1 - end] === after[after.length - 1 - end]) {
    end++;
  }
  return { start, end };
};
