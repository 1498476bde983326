// @vitest-environment jsdom
import { act } from 'react';

import { createStore } from '@/store/store';

import { useEntries } from './useEntries';
import { renderHook } from '../../test/renderHook';

/**
 * One mock serves both tests; the first never calls `finish`, so the second can count its calls.
 */
const onDone = vi.fn();
const open = async (saved: { name: string; about: string }) => {
  const { result, render } = await renderHook(createStore(), useEntries, saved, onDone);
  // Each render returns a new object, so the current one is fetched at every use; a kept one would
  // show old entries.
  const editor = () => result.current;
  return {
    editor,
    enter: (fields: Partial<typeof saved>) => act(async () => editor().enter(fields)),
    /** The server has it otherwise, whoever has changed it. */
    follow: (now: typeof saved) => render(now, onDone),
  };
};

test('what the user hasn’t changed, or has changed back, follows the server', async () => {
  const { editor, enter, follow } = await open({ name: 'Эхо', about: 'Повторяет' });
  // The name differs even when trimmed, so it is a change; the space after the second text is not.
  // The form keeps the spaces as typed, while `changes` has them trimmed.
  await enter({ name: ' Ау ', about: 'Повторяет ' });
  expect(editor()).toMatchObject({ changes: { name: 'Ау' }, form: { name: ' Ау ' } });
  // The entered name survives the new server values; the unchanged description gives way to them.
  await follow({ name: 'Попугай', about: 'Болтает' });
  expect(editor()).toMatchObject({ changes: { name: 'Ау' }, form: { about: 'Болтает' } });
  await act(async () => editor().revert());
  expect(editor()).toMatchObject({ isDirty: false, form: { name: 'Попугай' } });
});

test('what is saved follows the server from then on; what is entered meanwhile is to be saved', async () => {
  const { editor, enter, follow } = await open({ name: 'Эхо', about: '' });
  await enter({ name: 'Ау', about: 'Кричит' });
  let answer = (_: { ok: boolean }) => {};
  let saving: Promise<unknown>;
  await act(async () => {
    // The promise stays open until `answer` is called. Only its start happens inside this `act`,
    // so the next steps run while the save is under way.
    saving = editor().save(() => new Promise<{ ok: boolean }>((resolve) => (answer = resolve)));
  });
  // Back to the first name, but the request already carries the other one, so this must count as a
  // new change once the save succeeds.
  await enter({ name: 'Эхо' });
  await follow({ name: 'Ау', about: 'Кричит' });
  await act(async () => {
    answer({ ok: true });
    await saving;
    // One change is left at this point, so finishing must not report that everything is done.
    editor().finish();
  });
  expect(editor().changes).toEqual({ name: 'Эхо' });
  expect(onDone).not.toHaveBeenCalled();

  // The saved description was dropped from the entries, so the server's newer text shows; the
  // unsaved name remains.
  await follow({ name: 'Ау', about: 'Молчит' });
  expect(editor()).toMatchObject({ changes: { name: 'Эхо' }, form: { about: 'Молчит' } });
  // Equal to the server's name again, so nothing is left to save and `finish` may call `onDone`.
  await enter({ name: 'Ау' });
  await act(async () => editor().finish());
  expect(onDone).toHaveBeenCalledOnce();
});
