// @vitest-environment jsdom
import { act } from 'react';

import { createStore } from '@/store/store';

import { useInviteKey } from './useInviteKey';
import { renderHook } from '../../../test/renderHook';
import { consumePendingInviteKey, setPendingInviteKey } from '../invitations/pendingKey';

test('a key from a link fills the field, also of an open screen, and stays when it is used up', async () => {
  // Set before the first render, so this one arrives through the initial state.
  setPendingInviteKey('AAAA2222');
  const { result, unmount } = await renderHook(createStore(), useInviteKey, 'register');
  expect(result.current[0]).toBe('AAAA2222');
  await act(async () => result.current[1]('typed'));
  // Arrives through the subscription and replaces even text that the user has typed.
  await act(async () => setPendingInviteKey('BBBB3333'));
  expect(result.current[0]).toBe('BBBB3333');
  // Subscribers now find null, which the hook ignores instead of emptying the field.
  await act(async () => void consumePendingInviteKey());
  expect(result.current[0]).toBe('BBBB3333');
  await unmount();
});
