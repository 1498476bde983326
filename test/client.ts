import { vi } from 'vitest';

import type { LocalServer } from '../server/start';

/** Comes before each step of a storage, and may fail or hang. */
export type StorageAccess = (store: 'plain' | 'secure') => Promise<void>;

const storageOver = (
  entries: Map<string, string>,
  store: 'plain' | 'secure',
  access?: StorageAccess,
) => {
  const prefix = store === 'secure' ? 'secure:' : '';
  const after = async <Result>(step: () => Result) => {
    if (access) await access(store);
    return step();
  };
  return {
    get: (key: string) => after(() => entries.get(prefix + key) ?? null),
    set: (key: string, value: string) => after(() => void entries.set(prefix + key, value)),
    remove: (key: string) => after(() => void entries.delete(prefix + key)),
    keys: () => after(() => [...entries.keys()].filter((key) => !key.startsWith('secure:'))),
  };
};

/** The modules that are imported next are those of a newly started app on this device. */
export const newProcess = async (
  server: LocalServer,
  storage: Map<string, string>,
  access?: StorageAccess,
) => {
  vi.resetModules();
  vi.doMock('@/platform/storage/keyValueStore', () => ({
    keyValueStore: storageOver(storage, 'plain', access),
  }));
  vi.doMock('@/platform/storage/secureStore', () => ({
    secureStore: storageOver(storage, 'secure', access),
  }));
  const { config } = await import('@/lib/config');
  Object.assign(config, {
    socketUrl: server.url,
    clientLogUrl: `${server.url}/api/clientLog`,
    dorarPhotoUrl: `${server.url}/dorar/main/v1`,
    dorarVideoUrl: `${server.url}/dorar/video/v1`,
    pushRegisterUrl: `${server.url}/api/push/register`,
    pushUnregisterUrl: `${server.url}/api/push/unregister`,
  });
};

/**
 * A whole app without a screen. Each has modules of its own, so that several can run side by side
 * in one test: `load` imports what the test calls, for example
 * `startClient(server, async () => ({ ...(await import('@/messages/requests')) }))`.
 * Hand over the `storage` of an earlier one to start the app anew on the same phone.
 */
export const startClient = async <Api extends object = object>(
  server: LocalServer,
  load: () => Promise<Api> = async () => ({}) as Api,
  storage = new Map<string, string>(),
  access?: StorageAccess,
) => {
  await newProcess(server, storage, access);
  const { Messenger } = await import('@/lib/messenger');
  const { store } = await import('@/store/store');
  const { startUp } = await import('@/shell/startUp');
  const { bootstrap } = await import('@/session/bootstrap');
  const { saveToken } = await import('@/session/token');
  const api = await load();
  startUp(store);

  return {
    api,
    Messenger,
    storage,
    store,
    dispatch: store.dispatch,
    state: store.getState,
    /** What the app does when it is opened. */
    open: () => store.dispatch(bootstrap()),
    /** Opens the app as one of the server's people, signed in before, with the chat list there. */
    async openAs(userId: number) {
      await saveToken(server.tokenFor(userId));
      await store.dispatch(bootstrap());
      await vi.waitFor(() => {
        const { auth, chats } = store.getState();
        if (auth.phase !== 'authenticated' || !chats.loaded) throw new Error('not there yet');
      });
    },
    close: () => Messenger.disconnect(),
  };
};
