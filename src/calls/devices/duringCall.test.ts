// @vitest-environment jsdom
import { createStore } from '@/store/store';

import { useKeepAwakeDuringCall, useKeyboardDownDuringCall } from './duringCall';
import { renderHook } from '../../../test/renderHook';
import type { CallRecord } from '../types';

const phone = vi.hoisted(() => ({ isAwake: false, isTyping: false, openKeyboard: () => {} }));
vi.mock('@/platform/keepAwake', () => ({
  // Gives a promise, as the hook chains a catch to it.
  keepAwake: async (_: string, isOn: boolean) => void (phone.isAwake = isOn),
}));
vi.mock('@/platform/typing/keyboard', () => ({
  dismissKeyboard: () => (phone.isTyping = false),
  isKeyboardOpen: () => phone.isTyping,
  onKeyboardShown(listener: () => void) {
    // Marks the keyboard open before telling the listener, so the hook can put it away within the
    // same call; once unsubscribed, it stays open.
    phone.openKeyboard = () => {
      phone.isTyping = true;
      listener();
    };
    return () => (phone.openKeyboard = () => (phone.isTyping = true));
  },
}));

test('the screen stays lit until the call is over', async () => {
  const useCall = (phase: CallRecord['phase']) => useKeepAwakeDuringCall(phase);
  const { render, unmount } = await renderHook(createStore(), useCall, 'incoming');
  // These phases leave the effect's dependency true, so it is not run anew; ended, or unmounting
  // during a call, runs the cleanup that lets the screen go.
  for (const phase of ['incoming', 'outgoing', 'active'] as const) {
    await render(phase);
    expect(phone.isAwake).toBe(true);
  }
  await render('ended');
  expect(phone.isAwake).toBe(false);
  await render('active');
  await unmount();
  expect(phone.isAwake).toBe(false);
});

test('no keyboard lies over a call, and one comes again when it is minimised', async () => {
  phone.isTyping = true;
  const useCall = (isCovering: boolean) => useKeyboardDownDuringCall('active', isCovering);
  const { render } = await renderHook(createStore(), useCall, true);
  expect(phone.isTyping).toBe(false);
  phone.openKeyboard();
  expect(phone.isTyping).toBe(false);
  // Once the call no longer covers the app, the effect's cleanup has unsubscribed and nothing puts
  // the keyboard away.
  await render(false);
  phone.openKeyboard();
  expect(phone.isTyping).toBe(true);
});
