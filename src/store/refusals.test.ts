// @vitest-environment jsdom
import { act } from 'react';

import { askForChannelInfo } from '@/channels/requests';
import { chatsActions } from '@/chats/slice';
import { keepTrying } from '@/lib/keepTrying';
import { Messenger } from '@/lib/messenger';
import { authActions } from '@/session/slice';
import { useInviteKeys } from '@/settings/invites/useInviteKeys';
import { useProfileEditor } from '@/settings/profile/useProfileEditor';
import { attachSocketBridge } from '@/sync/socketBridge';

import { connectionActions } from './connectionSlice';
import { createStore, store } from './store';
import { renderHook } from '../../test/renderHook';

// Lets the hooks run without a navigator, as though their screen were always in focus.
vi.mock('expo-router', () => ({ useIsFocused: () => true }));

const HOUR_MS = 3_600_000;

test('a server that refuses everything is asked ever more rarely, whatever asks anew', async () => {
  vi.useFakeTimers();
  vi.spyOn(Messenger, 'getConnectedToken').mockReturnValue('token');
  const emit = vi.spyOn(Messenger, 'emit').mockResolvedValue({ status: false, errors: ['E_1042'] });
  // Counts what is sent during one hour of the fake clock. Clearing the mock drops the calls so
  // far but keeps its refusing answer.
  const askedInAnHour = async () => {
    emit.mockClear();
    await vi.advanceTimersByTimeAsync(HOUR_MS);
    return emit.mock.calls.length;
  };
  store.dispatch(authActions.tokenReceived({ jwt: 'token', userId: 1 }));
  attachSocketBridge(store);
  // No socket connects here, so the listeners for `connect` are called by hand, after the bridge
  // has been attached.
  for (const hear of Messenger.listeners.get('connect') ?? []) hear();
  expect(await askedInAnHour()).toBeLessThan(100);
  // The first hour includes the questions at the start and their short pauses. By the second the
  // pauses have grown, hence the lower limit.
  expect(await askedInAnHour()).toBeLessThan(50);

  const channels = { 5: { id: 5, title: 'Новости', avatar: '', unread: 0 } };
  const items = [{ id: 5, type: 'channel' as const, order: 1 }];
  store.dispatch(chatsActions.addTimeline({ items, rooms: {}, channels }));
  const stop = keepTrying(() => store.dispatch(askForChannelInfo(5)));
  // Allows about one question every five seconds, all types taken together.
  expect(await askedInAnHour()).toBeLessThan(700);
  stop();
  vi.useRealTimers();
});

test('an open screen asks once for what the server will not tell, and goes on while it may', async () => {
  // A store of its own, free of what the first test left in the shared one.
  const own = createStore();
  own.dispatch(authActions.tokenReceived({ jwt: 'token', userId: 1 }));
  own.dispatch(authActions.setPhase('authenticated'));
  own.dispatch(connectionActions.setStatus('connected'));
  vi.useFakeTimers();
  const emit = vi.spyOn(Messenger, 'emit');
  const nothing = { onDone() {}, onError() {} };
  const ask = async (errors: string[]) => {
    emit.mockClear().mockResolvedValue({ status: false, errors });
    const views = [
      await renderHook(own, useInviteKeys),
      await renderHook(own, useProfileEditor, nothing),
    ];
    await act(() => vi.advanceTimersByTimeAsync(HOUR_MS));
    // A screen left mounted would go on asking and be counted in the next round.
    for (const view of views) await view.unmount();
    const types = emit.mock.calls.map(([, payload]) => (payload as { type: string }).type);
    return ['getInviteKeys', 'getProfileForEdit'].map(
      (type) => types.filter((asked) => asked === type).length,
    );
  };
  // `FORBIDDEN` is a decision, so each screen asks once in the whole hour. `INTERNAL` may pass, so
  // even the rarer of the two questions must come more than 50 times, which is at least every 72
  // seconds on average.
  expect(await ask(['FORBIDDEN'])).toEqual([1, 1]);
  expect(Math.min(...(await ask(['INTERNAL'])))).toBeGreaterThan(50);
  vi.useRealTimers();
});
