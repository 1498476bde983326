// @vitest-environment jsdom
import { act } from 'react';

import { chatsActions } from '@/chats/slice';
import { createStore } from '@/store/store';

import { useCloseOnChatDeleted } from './useCloseOnChatDeleted';
import { renderHook } from '../../../test/renderHook';

/**
 * `vi.mock` calls are moved above the imports, so what their factories use must be hoisted with
 * them. The tests change `isFocused` on this one object.
 */
const screen = vi.hoisted(() => ({ isFocused: true, router: { dismissTo: vi.fn() } }));
vi.mock('expo-router', () => ({
  useIsFocused: () => screen.isFocused,
  useRouter: () => screen.router,
}));

const select = vi.hoisted(() => vi.fn());
vi.mock('@/navigation/paneSelection', () => ({ useChatSelection: () => ({ select }) }));

const dropQuestion = vi.hoisted(() => vi.fn());
vi.mock('@/ui/sheet', () => ({ useDropQuestion: () => dropQuestion }));

const setUp = async (embedded: boolean) => {
  const store = createStore();
  const remove = (id: number, origin: 'here' | 'elsewhere') =>
    act(async () => {
      store.dispatch(chatsActions.removeDialog({ id, type: 'user', origin }));
      await vi.runAllTimersAsync();
    });
  // The chat has been deleted before, and then begun anew.
  await remove(2, 'here');
  // The hook mounts with a deletion of `user:2` already in the store. It has to take that one as
  // seen, or every chat that was begun anew would close at once.
  const hook = await renderHook(store, useCloseOnChatDeleted, 'user:2', embedded);
  return { ...hook, remove };
};

beforeEach(() => {
  vi.useFakeTimers();
  screen.isFocused = true;
  vi.clearAllMocks();
});

test('a screen closes with its open question when its chat is deleted here, and once', async () => {
  const { remove } = await setUp(false);
  await remove(2, 'elsewhere');
  // Neither a deletion elsewhere nor that of another chat may close the screen.
  await remove(3, 'here');
  expect(screen.router.dismissTo).not.toHaveBeenCalled();
  await remove(2, 'here');
  expect(screen.router.dismissTo.mock.calls).toEqual([['/(app)/(tabs)']]);
  expect(dropQuestion).toHaveBeenCalledOnce();
});

test('a covered screen waits until it is in front', async () => {
  screen.isFocused = false;
  const { remove, render } = await setUp(false);
  await remove(2, 'here');
  expect(screen.router.dismissTo).not.toHaveBeenCalled();
  screen.isFocused = true;
  // React doesn't notice a change to the mocked object, so the hook reads the new focus only when
  // it is rendered again.
  await render('user:2', false);
  // Closing sits behind a `setTimeout`, which stands still under fake timers.
  vi.runAllTimers();
  expect(screen.router.dismissTo).toHaveBeenCalledOnce();
});

test('the pane is cleared, unless it has gone on to another chat', async () => {
  const { remove, render } = await setUp(true);
  await render('user:3', true);
  await remove(2, 'here');
  // Coming back to `user:2` counts its deletion so far as seen, so only the next one clears the
  // pane.
  await render('user:2', true);
  expect(select).not.toHaveBeenCalled();
  await remove(2, 'here');
  expect(select.mock.calls).toEqual([[null]]);
});
