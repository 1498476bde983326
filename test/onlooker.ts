import { startClient } from './client';
import type { LocalServer } from '../server/start';

/** An app whose user looks at something, and may put the phone to sleep meanwhile. */
export const openOnlooker = async <Api extends object>(
  server: LocalServer,
  userId: number,
  load: () => Promise<Api>,
) => {
  const client = await startClient(server, async () => ({
    ...(await load()),
    ...(await import('@/lib/keepTrying')),
    ...(await import('@/lib/keepTrying')),
    ...(await import('@/sync/catchUp/resumeForeground')),
  }));
  const { api, dispatch, Messenger, state, store } = client;
  Object.assign(api.pauses, { firstMs: 5, longestMs: 50, rarestMs: 50 });
  Object.assign(api.pauses, { firstMs: 5, longestMs: 50, rarestMs: 50 });
  await client.openAs(userId);

  return {
    ...client,
    /** Does so now and whenever it becomes possible again, as a screen does with each connection. */
    whenever(isPossible: () => boolean, act: () => void) {
      let wasPossible = false;
      const follow = () => {
        const isConnected = state().connection.status === 'connected';
        const isNow = isConnected && isPossible();
        const isNews = isNow && !wasPossible;
        wasPossible = isNow;
        if (isNews) act();
      };
      store.subscribe(follow);
      follow();
    },
    /** Whatever comes is lost, and the connection seems to be there still. */
    sleep: () => void Messenger.socket?.io.engine.transport.off('packet'),
    wake: () => void dispatch(api.resumeForeground()),
  };
};
