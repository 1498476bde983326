// @vitest-environment jsdom
import { act, useEffect } from 'react';

import { createStore } from '@/store/store';

import { useChatFocusClaim } from './useChatFocusClaim';
import { renderHook } from '../../../test/renderHook';

/** Runs the effects of the screen that comes to the front. */
const focusing = vi.hoisted(() => ({ effects: [] as (() => void)[] }));
vi.mock('expo-router', () => ({
  useFocusEffect: (effect: () => void) =>
    useEffect(() => {
      // Kept so that a test can run it once more, as when a screen comes back to the front without
      // a new mount.
      focusing.effects.push(effect);
      effect();
    }, [effect]),
}));

test('the chat that came to the front last is the open one, until its screen goes', async () => {
  const store = createStore();
  const focused = () => store.getState().chats.focused?.key;
  const first = await renderHook(store, useChatFocusClaim, 'user:2');
  // The first effect belongs to the first screen while it showed 'user:2', so it claims that chat
  // under that screen's token.
  const [comeBack] = focusing.effects;
  expect(focused()).toBe('user:2');
  await first.render('user:3');
  expect(focused()).toBe('user:3');
  await first.render('user:2');

  const second = await renderHook(store, useChatFocusClaim, 'group:5');
  expect(focused()).toBe('group:5');
  await act(async () => comeBack());
  // The first screen has just claimed the focus again, so the second one's clean-up, which names
  // its own token, must leave it alone.
  await second.unmount();
  expect(focused()).toBe('user:2');
  await first.unmount();
  expect(focused()).toBeUndefined();
});
