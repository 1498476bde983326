/**
 * Long enough for whatever is under way between an app and its server. Both live in this process, so that its turns
 * count instead of the clock: on a busy machine a span of time is over before anything could come.
 */
export const aMoment = async (turns = 50) => {
  for (let turn = 0; turn < turns; turn++) await new Promise((next) => setTimeout(next, 1));
};
