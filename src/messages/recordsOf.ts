/** The records in a list from outside; what is no list counts as an empty one. */
export const recordsOf = <T>(list: readonly T[] | null | undefined): T[] =>
  Array.isArray(list) ? list.filter((item) => typeof item === 'object' && item !== null) : [];
