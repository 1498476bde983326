/** What the device keeps of a user until they log out. */
import { asJsonOf, type Reader } from './readers';
import { cacheStorage } from './storage';
import { warnBg } from './warnBg';

/** How the keys begin. Whoever stores something of a user adds theirs here and makes the keys with `userKey`. */
const BEGINNINGS = {
  chatCache: 'chatcache:1:',
  unsavedDraft: 'unsaved_draft:',
  unsentMessage: 'unsent_message:',
  doomedMessage: 'doomed_message:',
};
type Kind = keyof typeof BEGINNINGS;

export const userKey = (kind: Kind, userId: number, name = '') =>
  `${BEGINNINGS[kind]}${userId}:${name}`;

/** What the storage is still to hold under each key: a text, or null for nothing. */
const wanted = new Map<string, string | null>();
const busy = new Set<string>();

/** Slow storage gets only the last word on each key. */
const store = async (key: string, value: string | null) => {
  wanted.set(key, value);
  if (busy.has(key)) return;
  busy.add(key);
  // Whatever was to happen at once goes first.
  await null;
  for (let next = wanted.get(key); next !== undefined; next = wanted.get(key)) {
    wanted.delete(key);
    try {
      await (next === null ? cacheStorage.remove(key) : cacheStorage.set(key, next));
    } catch (error) {
      warnBg('userStorage', error);
    }
  }
  busy.delete(key);
};

/** Records by name, in case the app ends before the server has them. Nobody waits for the storage. */
export const userRecords = <T>(kind: Kind, read: Reader<T>) => {
  // One that can't be read keeps none of the others away.
  const load = async (key: string) =>
    asJsonOf(read)(await cacheStorage.get(key).catch(() => undefined));
  return {
    keep: (userId: number, name: string, record: T) =>
      void store(userKey(kind, userId, name), JSON.stringify(record)),
    drop: (userId: number, name: string) => void store(userKey(kind, userId, name), null),
    async readAll(userId: number) {
      const beginning = userKey(kind, userId);
      const keys = await cacheStorage.keys(beginning);
      const records = await Promise.all(keys.map(load));
      return keys.flatMap((key, i) => {
        const record = records[i];
        return record ? [{ name: key.slice(beginning.length), record }] : [];
      });
    },
  };
};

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
  const kinds = Object.keys(BEGINNINGS) as Kind[];
  const isOthers = (key: string) =>
    kinds.some(
      (kind) =>
        key.startsWith(BEGINNINGS[kind]) && !(userId && key.startsWith(userKey(kind, userId))),
    );
  for (const key of wanted.keys()) if (isOthers(key)) wanted.delete(key);
  const doomed = (await cacheStorage.keys()).filter(isOthers);
  const results = await Promise.allSettled(doomed.map(removeOrEmpty));
  const failure = results.find(({ status }) => status === 'rejected');
  if (failure) throw (failure as PromiseRejectedResult).reason;
};
