// @vitest-environment jsdom
import { act } from 'react';

import { createStore } from '@/store/store';

import { CONTROLS_AUTOHIDE_MS, useControlsAutohide } from './useControlsAutohide';
import { renderHook } from '../../../../test/renderHook';
import { callsActions } from '../../slice';

// The action sheet counts as closed throughout, so here it is the list of people that stops the
// countdown.
vi.mock('@/ui/sheet', () => ({ useActionSheetOpen: () => false }));

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Inside `act`, so that the state a timer sets is rendered before the next check.
 */
const pass = (ms: number) => act(async () => vi.advanceTimersByTime(ms));
const ALMOST = CONTROLS_AUTOHIDE_MS - 1;

test('controls go when nobody has touched the call for a while, but never while the list of people is open', async () => {
  const store = createStore();
  const call = { callId: 'a', seq: 1, media: 'video', chatId: 1, chatType: 'group' } as const;
  store.dispatch(callsActions.outgoingStarted({ ...call, alreadyActive: true, grant: null }));
  const showPeople = (open: boolean) =>
    act(async () => store.dispatch(callsActions.setParticipantPanelOpen({ callId: 'a', open })));
  const options = { enabled: true, callId: 'a' };
  const { result, render, unmount } = await renderHook(store, useControlsAutohide, options);
  const isHidden = () => result.current.hidden;

  // The touch after 2999 ms starts the count again: 5998 ms have passed in all and the controls
  // still show, until one more millisecond completes the second 3000.
  await pass(ALMOST);
  await act(async () => result.current.reveal());
  await pass(ALMOST);
  expect(isHidden()).toBe(false);
  await pass(1);
  expect(isHidden()).toBe(true);

  await showPeople(true);
  expect(isHidden()).toBe(false);
  // A touch while the list is open must not start a countdown, hence twice the usual wait.
  await act(async () => result.current.reveal());
  await pass(2 * CONTROLS_AUTOHIDE_MS);
  expect(isHidden()).toBe(false);
  // Closing the list begins a full new count.
  await showPeople(false);
  await pass(CONTROLS_AUTOHIDE_MS);
  expect(isHidden()).toBe(true);

  // Another call shows its controls at once, though those of the last one were hidden.
  await render({ enabled: true, callId: 'b' });
  expect(isHidden()).toBe(false);
  // The countdown for 'b' is still running here, so the hook has to clear it when it goes.
  await unmount();
  expect(vi.getTimerCount()).toBe(0);
});
