/** What the server reports in bursts is gathered until the work now running has ended. */
import { presenceActions, type PresenceUpdate } from '@/store/presenceSlice';
import type { AppStore } from '@/store/types';

import { getUsers } from './requests';

type Flush<Item> = (store: AppStore, batch: Map<number, Item>) => void | Promise<void>;

/** Adds an item to the batch under its id, and resolves when the batch has been dealt with. */
const gatherFor = <Item>(flush: Flush<Item>) => {
  let batch: Map<number, Item> | null = null;
  let flushed = Promise.resolve();
  return (store: AppStore, id: number, item: Item) => {
    if (!batch) {
      const opened = (batch = new Map<number, Item>());
      flushed = Promise.resolve().then(() => {
        batch = null;
        return flush(store, opened);
      });
    }
    batch.set(id, item);
    return flushed;
  };
};

const flushOnline: Flush<PresenceUpdate> = ({ dispatch }, updates) => {
  dispatch(presenceActions.setManyOnline([...updates.values()]));
};

const addPresence = gatherFor(flushOnline);

export const bufferOnline = (store: AppStore, update: PresenceUpdate) => {
  void addPresence(store, update.userId, update);
};

/** Look-ups without an answer yet, so that nobody is asked for twice. */
const pending = new Map<number, Promise<void>>();

const flushUserHydration: Flush<true> = async ({ dispatch }, users) => {
  const userIds = [...users.keys()];
  await dispatch(getUsers(userIds));
  for (const id of userIds) pending.delete(id);
};

const addLookUp = gatherFor(flushUserHydration);

/** Looks up a user whose name isn't known. Resolves when that is done; with nothing to do, gives nothing. */
export const bufferUserHydration = (store: AppStore, userId: number) => {
  if (store.getState().users.entities.get(userId)?.name) return undefined;
  const lookUp = pending.get(userId) ?? addLookUp(store, userId, true);
  pending.set(userId, lookUp);
  return lookUp;
};
