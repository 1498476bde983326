const MOST_IN_A_MESSAGE = 10;

/** One message carries a limited number of media; the last group holds the rest. */
export const splitIntoMediaGroups = <T>(list: readonly T[], size = MOST_IN_A_MESSAGE): T[][] =>
  Array.from({ length: Math.ceil(list.length / size) }, (_, i) =>
    list.slice(i * size, (i + 1) * size),
  );
