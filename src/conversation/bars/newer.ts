/** Messages by their ids: the server's grow with time, those of unsent ones are negative. */

/** Null while nothing has reached the server. */
export const newestPersistedId = (ids: readonly number[]) => {
  let newest = 0;
  for (const id of ids) if (id > newest) newest = id;
  return newest || null;
};

export const newerCount = (ids: readonly number[], reference: number | null) => {
  if (reference === null) return 0;
  let count = 0;
  for (const id of ids) if (id > reference) count++;
  return count;
};
