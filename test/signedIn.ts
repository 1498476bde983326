import { config } from '@/lib/config';
import { Messenger } from '@/lib/messenger';
import { Unheard } from '@/lib/requestsUnderWay';
import { twice } from '@/lib/twice';
import { authActions } from '@/session/slice';
import { createStore } from '@/store/store';

import { startServer, type ReceivedRequest, type ServerOptions } from '../server/start';

const fieldsOf = ({ payload }: ReceivedRequest) => {
  const { type, ...fields } = payload as Record<string, unknown>;
  return fields;
};

/**
 * A store whose user is signed in at a local server of its own, for tests of requests. Events don't
 * reach the store; a whole app is in `client.ts`.
 */
export const signedIn = async (userId: number, options?: ServerOptions) => {
  const server = await startServer({ quiet: true, ...options });
  Object.assign(config, { socketUrl: server.url });
  const store = createStore();
  const jwt = server.tokenFor(userId);
  store.dispatch(authActions.tokenReceived({ jwt, userId }));
  await Messenger.authenticated(jwt);

  return {
    server,
    store,
    dispatch: store.dispatch,
    state: store.getState,
    /** The fields of each request of the type that the server got. */
    sent: (type: string) =>
      server.received.filter((received) => received.type === type).map(fieldsOf),
    /**
     * The next request of the type is carried out, but its answer never comes, however often it is sent; `once`: until it
     * is sent again.
     */
    loseAnswer(type: string, { once = false } = {}) {
      const emit = Messenger.emit.bind(Messenger);
      const isSentAgain = type === 'callStart' || ['same', 'ends'].includes(twice(type) ?? '');
      let losses = isSentAgain && !once ? 2 : 1;
      const spy = vi
        .spyOn(Messenger, 'emit')
        .mockImplementation(async (event, payload, ...rest) => {
          const isLost = (payload as { type?: string }).type === type;
          if (isLost && !--losses) spy.mockRestore();
          const answer = await emit(event, payload, ...rest);
          if (isLost) throw new Unheard('operation has timed out');
          return answer;
        });
    },
    /** Fails when the server has complained: then a request was malformed. */
    async close() {
      Messenger.logout();
      await server.close();
      expect(server.complaints).toEqual([]);
    },
  };
};
