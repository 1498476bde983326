// @vitest-environment jsdom
import { act } from 'react';

import { createStore } from '@/store/store';
import { audioPlaybackActions } from '@/voice/playback/slice';

import { useVoiceJump } from './useVoiceJump';
import { renderHook } from '../../../test/renderHook';

/**
 * Hoisted because vi.mock is moved above the imports, and its factory needs this object. The test
 * changes the flag between renders to cover and uncover the screen.
 */
const screen = vi.hoisted(() => ({ isFocused: true }));
vi.mock('expo-router', () => ({ useIsFocused: () => screen.isFocused }));

test('a wish waits for its chat in front and for the history, and is tried once', async () => {
  const store = createStore();
  const wish = () => store.getState().audioPlayback.jumpRequest;
  const ask = (chatKey: 'group:1' | 'group:2', messageId: number) =>
    act(async () => store.dispatch(audioPlaybackActions.requestJump({ chatKey, messageId })));
  // Returns false, as for a message that is not loaded, so the test also shows that a failed jump
  // uses up the wish.
  const jump = vi.fn(() => false);
  const { render } = await renderHook(store, useVoiceJump, 'group:1', false, jump);

  // The chat matches, but its history is not ready yet.
  await ask('group:1', 5);
  expect(jump).not.toHaveBeenCalled();
  screen.isFocused = false;
  await render('group:1', true, jump);
  expect(jump).not.toHaveBeenCalled();
  screen.isFocused = true;
  await render('group:1', true, jump);
  expect(jump.mock.calls).toEqual([[5]]);
  expect(wish()).toBeNull();

  // A wish for another chat is neither tried nor cleared, so that chat can still answer it.
  await ask('group:2', 6);
  expect(jump).toHaveBeenCalledTimes(1);
  expect(wish()).toMatchObject({ messageId: 6 });
});
