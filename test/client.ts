import { vi } from 'vitest';

import type { LocalServer } from '../server/start';

const storageOver = (entries: Map<string, string>, prefix: string) => ({
  get: async (key: string) => entries.get(prefix + key) ?? null,
  set: async (key: string, value: string) => void entries.set(prefix + key, value),
  remove: async (key: string) => void entries.delete(prefix + key),
  keys: async () => [...entries.keys()].filter((key) => !key.startsWith('secure:')),
});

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
) => {
  vi.resetModules();
  vi.doMock('@/platform/keyValueStore', () => ({ keyValueStore: storageOver(storage, '') }));
  vi.doMock('@/platform/secureStore', () => ({ secureStore: storageOver(storage, 'secure:') }));
  const { config } = await import('@/lib/config');
  Object.assign(config, {
    socketUrl: server.url,
    clientLogUrl: `${server.url}/api/clientLog`,
    pushRegisterUrl: `${server.url}/api/push/register`,
    pushUnregisterUrl: `${server.url}/api/push/unregister`,
  });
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
