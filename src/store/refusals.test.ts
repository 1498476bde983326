// @vitest-environment jsdom
import { askForChannelInfo } from '@/channels/requests';
import { chatsActions } from '@/chats/slice';
import { keepTrying } from '@/lib/keepTrying';
import { Messenger } from '@/lib/messenger';
import { authActions } from '@/session/slice';
import { attachSocketBridge } from '@/sync/socketBridge';

import { store } from './store';

const HOUR_MS = 3_600_000;

test('a server that refuses everything is asked ever more rarely, whatever asks anew', async () => {
  vi.useFakeTimers();
  vi.spyOn(Messenger, 'getConnectedToken').mockReturnValue('token');
  const emit = vi.spyOn(Messenger, 'emit').mockResolvedValue({ status: false, errors: ['E_1042'] });
  const askedInAnHour = async () => {
    emit.mockClear();
    await vi.advanceTimersByTimeAsync(HOUR_MS);
    return emit.mock.calls.length;
  };
  store.dispatch(authActions.tokenReceived({ jwt: 'token', userId: 1 }));
  attachSocketBridge(store);
  for (const hear of Messenger.listeners.get('connect') ?? []) hear();
  expect(await askedInAnHour()).toBeLessThan(100);
  expect(await askedInAnHour()).toBeLessThan(50);

  const channels = { 5: { id: 5, title: 'Новости', avatar: '', unread: 0 } };
  const items = [{ id: 5, type: 'channel' as const, order: 1 }];
  store.dispatch(chatsActions.addTimeline({ items, rooms: {}, channels }));
  const stop = keepTrying(() => store.dispatch(askForChannelInfo(5)));
  expect(await askedInAnHour()).toBeLessThan(700);
  stop();
  vi.useRealTimers();
});
