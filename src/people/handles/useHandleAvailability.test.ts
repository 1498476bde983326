// @vitest-environment jsdom
import { act } from 'react';

import { Messenger } from '@/lib/messenger';
import { createStore } from '@/store/store';

import { useHandleAvailability } from './useHandleAvailability';
import { renderHook } from '../../../test/renderHook';

type Answer = (reply: unknown) => void;

/**
 * The questions in the order they were asked, each with the functions that settle it, so a test
 * chooses when and how the server replies.
 */
let asked: { handle: string; answer: Answer; fail: Answer }[];
let field: Awaited<
  ReturnType<typeof renderHook<['user', string], ReturnType<typeof useHandleAvailability>>>
>;

beforeEach(async () => {
  asked = [];
  // The promise stays pending until a test calls answer or fail on its entry.
  vi.spyOn(Messenger, 'emit').mockImplementation(
    (_event, payload) =>
      new Promise((answer, fail) => {
        asked.push({ handle: (payload as { handle: string }).handle, answer, fail });
      }),
  );
  field = await renderHook(createStore(), useHandleAvailability, 'user', 'annaa');
  vi.useFakeTimers();
});
afterEach(async () => {
  vi.useRealTimers();
  await field.unmount();
  vi.restoreAllMocks();
});

const type = (...texts: string[]) =>
  act(async () => {
    // No time passes between the texts, so each one replaces the timer of the one before.
    for (const text of texts) field.result.current.onChange(text);
  });
/**
 * As long as the hook's own typing pause; with less, its timer wouldn't fire.
 */
const pause = () => act(async () => vi.advanceTimersByTime(400));
const answer = (index: number, reply: object) =>
  act(async () => asked[index].answer({ status: true, ...reply }));
const shown = () => field.result.current;

test('the server is asked once the typing pauses, about the last text', async () => {
  await type('Bella', 'bella1', 'bella2');
  expect(shown()).toMatchObject({ value: 'bella2', status: 'checking', canSave: false });
  await pause();
  expect(asked.map(({ handle }) => handle)).toEqual(['bella2']);
  await answer(0, { available: true });
  expect(shown()).toMatchObject({ status: 'available', canSave: true });
});

test('an answer about an earlier text is dropped', async () => {
  await type('bella');
  await pause();
  await type('bella1');
  // The field holds "bella1" by now, so the reply about "bella" must leave the status alone.
  await answer(0, { available: true });
  expect(shown().status).toBe('checking');
  await pause();
  await answer(1, { available: false });
  // A refusal without a reason counts as "INVALID".
  expect(shown().status).toBe('INVALID');
});

test('nobody answered: the field can be saved', async () => {
  await type('bella');
  await pause();
  await act(async () => asked[0].fail(new Error('timeout')));
  expect(shown()).toMatchObject({ status: 'unchecked', canSave: true });
});

test('nothing is asked about the starting text, a broken one, or once the field is reset or gone', async () => {
  // Going back to the starting text must also cancel the check that "bella" had planned.
  await type('bella', 'annaa');
  await pause();
  await type('bella', 'bel');
  await pause();
  expect(shown()).toMatchObject({ status: 'idle', localError: 'Минимум 5 символов' });
  await type('bella');
  // A reset skips the sanitizing, so the capital in "Late" stays.
  await act(async () => shown().reset('Late'));
  await pause();
  expect(shown()).toMatchObject({ value: 'Late', status: 'idle' });
  await field.render('user', 'Late');
  // Only the new starting value makes the field clean again; the reset alone changes just the
  // value.
  expect(shown().dirty).toBe(false);
  await type('bella');
  // Unmounting clears the timer that is still running.
  await field.unmount();
  await pause();
  expect(asked).toEqual([]);
});
