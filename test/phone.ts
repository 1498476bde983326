import { AppRegistry, AppState } from 'react-native';

import { newProcess } from './client';
import type { LocalServer } from '../server/start';
import type { AppStore } from '../src/store/types';

/** The parts of the start in which a phone differs from the page that tests run in. */
const PHONES_OWN = ['drawFirst', 'pageBuild'];

/**
 * Runs the app's first file as Android does: for a push there is no screen until somebody opens the app. Needs a page,
 * which is the phone's front.
 */
export const startPhone = async <Api extends object>(
  server: LocalServer,
  storage: Map<string, string>,
  load: () => Promise<Api>,
) => {
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  const follow = vi.spyOn(AppState, 'addEventListener');
  await newProcess(server, storage);
  for (const name of PHONES_OWN) {
    const path = `@/platform/start/${name}`;
    vi.doMock(path, () => vi.importActual(`${path}.ts`));
  }
  vi.doMock('@expo/metro-runtime', () => ({}));
  vi.doMock('expo-router/build/qualified-entry', () => ({ App: () => null }));
  vi.doMock('@/shell/iconFonts', () => ({ loadIconFonts: async () => {} }));
  const started = new Promise<void>((resolve) => {
    vi.doMock('@/shell/screens', async () => {
      const { startSystemCalls } = await import('@/calls/system/startSystemCalls');
      return { startSystemCalls: (store: AppStore) => resolve(startSystemCalls(store)) };
    });
  });
  vi.doMock('expo', () => ({
    registerRootComponent: (App: () => null) => AppRegistry.registerComponent('main', () => App),
  }));
  const { Messenger } = await import('@/lib/messenger');
  const { store } = await import('@/store/store');
  const { deliverPush, renewToken } = await import('@/platform/push/pushMessaging.web');
  const { callScreenUser } = await import('@/platform/calls/callScreen.web');
  const { shade } = await import('@/platform/push/notifications.web');
  const api = await load();
  await import('../index');
  // A phone has all code at hand, and no push comes in between.
  await started;

  const show = (state: DocumentVisibilityState) => {
    visibility.mockReturnValue(state);
    document.dispatchEvent(new Event('visibilitychange'));
  };
  const draw = () =>
    AppRegistry.runApplication('main', {
      rootTag: document.body.appendChild(document.createElement('div')),
    });
  return {
    api,
    Messenger,
    store,
    dispatch: store.dispatch,
    state: store.getState,
    shade,
    screen: callScreenUser,
    /** Resolves once the phone need no longer let the app run for it. */
    receive: deliverPush,
    renewToken,
    /** On a new screen, as the last one may be gone. Which comes first is up to the phone. */
    open(isDrawnFirst = true) {
      if (isDrawnFirst) draw();
      show('visible');
      if (!isDrawnFirst) draw();
    },
    leave: () => show('hidden'),
    close() {
      Messenger.disconnect();
      for (const { value } of follow.mock.results) value.remove();
      follow.mockRestore();
    },
  };
};
