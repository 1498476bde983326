// @vitest-environment jsdom
import { act } from 'react';

import { useAppSelector } from '@/store/hooks';

import { useChannelEditor } from './useChannelEditor';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';
import { loadMyChannels } from '../requests';
import { selectChannelById } from '../selectors';

vi.mock('expo-router', () => ({}));
/**
 * Vitest hoists vi.mock above the imports, so the spy that its factory uses has to be created with
 * vi.hoisted to exist by then.
 */
const show = vi.hoisted(() => vi.fn());
vi.mock('@/ui/sheet', () => ({ useKeyboardSafeSheet: () => show }));

const OWNER = 9;
const CHANNEL = 202;

let app: Awaited<ReturnType<typeof signedIn>>;
let view: Awaited<ReturnType<typeof open>>;
const onDone = vi.fn();

/**
 * Selects the channel from the store on each render, so a reload reaches the hook as a changed
 * channel, without mounting it anew.
 */
const useEditor = () =>
  useChannelEditor({
    channelId: CHANNEL,
    channel: useAppSelector(selectChannelById(CHANNEL)),
    onDone,
  });
const open = () => renderHook(app.store, useEditor);
/**
 * Must be called afresh for each use: a result kept in a variable would hold the form and
 * callbacks of an older render.
 */
const editor = () => view.result.current;
/**
 * The test server's own record, not the store's copy. Assertions on it show what was really saved.
 */
const stored = () => app.server.world.channels.get(CHANNEL)!;
const enter = (fields: Parameters<ReturnType<typeof editor>['enter']>[0]) =>
  act(async () => editor().enter(fields));

/** Somebody else has changed the channel. */
const change = async (fields: Partial<ReturnType<typeof stored>>) => {
  Object.assign(stored(), fields);
  // The record above is changed behind the app's back; only this reload brings the new values into
  // the store and so to the editor.
  await act(() => app.dispatch(loadMyChannels()));
};

beforeEach(async () => {
  app = await signedIn(OWNER);
  await app.dispatch(loadMyChannels());
  onDone.mockClear();
  view = await open();
});
afterEach(async () => {
  await view.unmount();
  await app.close();
});

test('what the user has left alone, or changed back, follows the channel and is never sent', async () => {
  const { title } = stored();
  await enter({ title: 'Кактусы', commentsAllowed: false });
  // The title is back at its stored value and so no longer counts as a change, while
  // commentsAllowed from the first call stays entered.
  await enter({ title, description: ' О цветах ' });
  await change({ title: 'Плющ', handle: 'plusch_news' });
  expect(editor().form.title).toBe('Плющ');
  expect(editor().handle.value).toBe('plusch_news');
  await act(async () => editor().save());
  // The title is absent although it was typed in once, and the description arrives without its
  // outer spaces.
  expect(app.sent('editChannel')).toEqual([
    { channelId: CHANNEL, description: 'О цветах', commentsAllowed: false },
  ]);
  expect(onDone).toHaveBeenCalledOnce();
});

test('a refused save leaves everything as it was entered', async () => {
  await enter({ title: 'Кактусы' });
  app.server.faults.refuseNext('editChannel', ['FORBIDDEN']);
  await act(async () => editor().save());
  expect(onDone).not.toHaveBeenCalled();
  expect(editor()).toMatchObject({ isSaving: false, canSave: true, form: { title: 'Кактусы' } });
});

test('a typed handle is saved with the rest, and the editor stays until both are', async () => {
  await enter({ title: 'Кактусы' });
  await act(async () => editor().handle.onChange('cactus'));
  // Text and handle go out side by side and only the handle is refused, so the title gets through
  // but onDone must wait.
  app.server.faults.refuseNext('setChannelHandle', ['TAKEN']);
  await act(async () => editor().save());
  expect(show).toHaveBeenCalledWith('Не удалось сохранить имя', 'Имя уже занято');
  expect(onDone).not.toHaveBeenCalled();
  await act(async () => editor().handle.onChange('cactus_fans'));
  await act(async () => editor().save());
  expect(stored()).toMatchObject({ title: 'Кактусы', handle: 'cactus_fans' });
  expect(onDone).toHaveBeenCalledOnce();
});

test('a handle that was taken meanwhile is told and stays in its field', async () => {
  await act(async () => editor().handle.onChange('cactus_club'));
  // The question waits until the typing pauses.
  while (!editor().handle.canSave) await act(() => new Promise((next) => setTimeout(next, 5)));
  app.server.faults.refuseNext('setChannelHandle', ['CONFLICT']);
  // beforeEach clears onDone but not show, so messages from an earlier test would otherwise be
  // counted below.
  show.mockClear();
  // Its own button, then the one for everything.
  await act(() => Promise.all([editor().handle.save(), editor().save()]));
  expect(show.mock.calls).toEqual([
    ['Не удалось сохранить имя', 'Имя только что заняли — попробуйте другое'],
  ]);
  // Both saves started in the same tick and shared one promise: one request, and one message
  // above.
  expect(app.sent('setChannelHandle')).toHaveLength(1);
  expect(editor().handle.value).toBe('cactus_club');
  // The refusal was meant for one request, so the same handle now goes through without being typed
  // again.
  await act(async () => editor().handle.save());
  expect(stored().handle).toBe('cactus_club');
});
