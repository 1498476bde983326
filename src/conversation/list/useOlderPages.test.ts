// @vitest-environment jsdom
import { act } from 'react';

import { loadHistory } from '@/messages/requests';
import { messagesActions } from '@/messages/slice';
import type { ChatRef } from '@/store/chatKey';
import { connectionActions } from '@/store/connectionSlice';

import { useOlderPages } from './useOlderPages';
import { aMoment } from '../../../test/aMoment';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';

const CHAT: ChatRef = { chatId: 2, chatType: 'user' };
const KEY = 'user:2';

let client: Awaited<ReturnType<typeof signedIn>>;
// Each test starts connected, with the first page of 120 messages loaded.
beforeEach(async () => {
  client = await signedIn(1);
  const { world } = client.server;
  const chat = world.openChat(1, CHAT)!;
  for (let i = 0; i < 120; i++) world.write(chat, { from: 2, text: `${i}`, date: 1e9 + i });
  client.dispatch(connectionActions.setStatus('connected'));
  await client.dispatch(loadHistory(2, 'user'));
  // Drops the request for the first page, so that `asked` counts from here.
  client.server.received.length = 0;
});
afterEach(() => client.close());

const begin = async () => {
  const { result } = await renderHook(client.store, useOlderPages, CHAT);
  const loadOlder = () => act(async () => result.current());
  return { loadOlder };
};
const setStatus = (status: 'connected' | 'disconnected') =>
  act(async () => {
    client.dispatch(connectionActions.setStatus(status));
  });
const count = () => client.state().messages.byChat.get(KEY)!.ids.length;
/**
 * The message before which each page was asked for, in the order of the requests.
 */
const asked = () => client.sent('getChatHistory').map(({ fromMessageId }) => fromMessageId);

test('one page at a time is asked for, before the oldest message that the server knows', async () => {
  // Taken before the unsent message is added, which will stand first in the list.
  const [oldest] = client.state().messages.byChat.get(KEY)!.ids;
  // Its date of 1 makes it the oldest, but its negative id means nothing to the server, so the
  // hook must skip it.
  const unsent = { id: -1, from: 1, date: 1, text: 'Не ушло', failed: true };
  client.dispatch(messagesActions.optimisticAdd({ chatKey: KEY, message: unsent }));
  const { loadOlder } = await begin();
  // Holding the answer keeps the first request open while the second call comes, which then has to
  // return without asking.
  client.server.faults.holdAnswers('getChatHistory');
  await loadOlder();
  await loadOlder();
  client.server.faults.releaseAnswers('getChatHistory');
  // Two pages of 50 and the unsent message make 101.
  await vi.waitFor(() => expect(count()).toBe(101));
  expect(asked()).toEqual([oldest]);
});

test('a page that got lost comes all the same', async () => {
  const { loadOlder } = await begin();
  const before = count();
  // Refuses one request, so a later attempt of the same call can succeed without another scroll.
  client.server.faults.refuseNext('getChatHistory', []);
  await loadOlder();
  await vi.waitFor(() => expect(count()).toBeGreaterThan(before));
});

test('a page that failed is asked for again, at the next scroll or with the next connection', async () => {
  const { loadOlder } = await begin();
  // Losing the connection stops the attempts, but the page is still awaited, so the hook asks
  // again once connected.
  const reconnect = async () => {
    await setStatus('disconnected');
    await setStatus('connected');
  };
  // Both ways run in one chat: of the 120 messages 50 are there, the first round brings 50 more
  // and the second the last 20.
  for (const again of [loadOlder, reconnect]) {
    const before = count();
    client.server.faults.refuseNext('getChatHistory', []);
    await loadOlder();
    await vi.waitFor(() => expect(asked().length).toBe(1));
    // Gives the refusal time to arrive, so that the unchanged count below means a failed page and
    // not a slow one.
    await act(() => aMoment());
    expect(count()).toBe(before);
    await again();
    await vi.waitFor(() => expect(count()).toBeGreaterThan(before));
    // Cleared so that the next round again waits for exactly one request.
    client.server.received.length = 0;
  }
});
