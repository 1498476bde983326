import type { Bot } from './types';

/** Lays what is known of a bot over its record. A handle that was seen once outlives a reply without one. */
export const mergeBotInfo = (held: Bot = {}, info: Bot): Bot => {
  const known = Object.entries(info).filter(([, value]) => value !== undefined);
  const merged: Bot = { ...held, ...Object.fromEntries(known) };
  if (info.handle === null) merged.handle = held.handle ?? null;
  return merged;
};
