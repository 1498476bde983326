import { cacheStorage } from './storage';
import { warnBg } from './warnBg';

/**
 * How the keys begin under which the device keeps something of a user. Whoever stores such things adds
 * theirs here and makes the keys with `userKey`: then they go when the user leaves.
 */
const BEGINNINGS = {
  chatCache: 'chatcache:1:',
  unsavedDraft: 'unsaved_draft:',
  unsentMessage: 'unsent_message:',
};

export const userKey = (kind: keyof typeof BEGINNINGS, userId: number, name = '') =>
  `${BEGINNINGS[kind]}${userId}:${name}`;

/** What can't be deleted loses its text at least. */
export const removeOrEmpty = async (key: string) => {
  try {
    await cacheStorage.remove(key);
  } catch (error) {
    warnBg('storage.remove', error);
    await cacheStorage.set(key, '');
  }
};

/** Deletes what is kept of everybody but this user. Fails when some of it stays, after trying all. */
export const forgetUsersBut = async (userId: number | null) => {
  const kinds = Object.keys(BEGINNINGS) as (keyof typeof BEGINNINGS)[];
  const isOthers = (key: string) =>
    kinds.some(
      (kind) =>
        key.startsWith(BEGINNINGS[kind]) && !(userId && key.startsWith(userKey(kind, userId))),
    );
  const doomed = (await cacheStorage.keys()).filter(isOthers);
  const results = await Promise.allSettled(doomed.map(removeOrEmpty));
  const failure = results.find(({ status }) => status === 'rejected');
  if (failure) throw (failure as PromiseRejectedResult).reason;
};
