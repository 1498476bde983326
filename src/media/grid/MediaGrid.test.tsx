// @vitest-environment jsdom
import { act, type ReactNode } from 'react';
import { Provider } from 'react-redux';

import { registerAsset } from '@/media/uploads/assets';
import { uploadsActions } from '@/media/uploads/slice';
import type { UploadItem } from '@/media/uploads/types';
import { messagesActions } from '@/messages/slice';
import { createStore } from '@/store/store';

import type { MediaItem } from '../mediaItem';
import { MediaGrid } from './MediaGrid';

/**
 * Calls of vi.mock are moved to the top of the module, before ordinary constants get their values;
 * vi.hoisted moves show up there as well.
 */
const show = vi.hoisted(() => vi.fn());
vi.mock('@/ui/sheet', () => ({ useKeyboardSafeSheet: () => show }));

interface Root {
  render(node: ReactNode): void;
}

// Tells React that updates are wrapped in act; without it React warns about the test environment.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
const { createRoot } = await vi.importActual<{ createRoot(element: Element): Root }>(
  'react-dom/client',
);

const CHAT = 'user:2';
/**
 * One id ties three things together: the message, the uploads committed to it and the grid that
 * shows them.
 */
const CLIENT_ID = 'message';

/**
 * A null url means that the video has no address to be played from yet, only a local poster.
 */
const video: MediaItem = { type: 'video', url: null, localPosterUri: 'blob:poster' };
/**
 * The given fields come last and win over the defaults, so a test names only what differs from a
 * queued upload at 0.
 */
const upload = (fields: Partial<UploadItem>): UploadItem => ({
  ...{ clientKey: 'a', kind: 'video', localUri: 'blob:a', status: 'queued', progress: 0 },
  committedTo: CLIENT_ID,
  ...fields,
});

const start = async (...items: MediaItem[]) => {
  const store = createStore();
  const element = document.createElement('div');
  const root = createRoot(element);
  // The pending keys are read from the store at the moment of drawing and aren't followed
  // afterwards. A test that adds uploads therefore has to draw again before the grid can know of
  // them.
  const draw = (...items: MediaItem[]) =>
    act(async () =>
      root.render(
        <Provider store={store}>
          <MediaGrid
            items={items}
            chatKey={CHAT}
            clientId={CLIENT_ID}
            pendingClientKeys={store.getState().uploads.byChat[CHAT]?.map((item) => item.clientKey)}
          />
        </Provider>,
      ),
    );
  const labels = () =>
    Array.from(element.querySelectorAll('[role=button]')).map((one) =>
      one.getAttribute('aria-label'),
    );
  // A label that isn't there makes the click throw, so a missing button fails the test.
  const press = (label: string) =>
    act(async () => element.querySelector<HTMLElement>(`[aria-label="${label}"]`)!.click());
  const pictures = () => Array.from(element.querySelectorAll('img'));
  await draw(...items);
  return { store, element, draw, labels, press, pictures };
};

test('a video shows how its upload goes, and then whether it can be played', async () => {
  const { store, element, draw, labels } = await start(video);
  const dispatch = (action: Parameters<typeof store.dispatch>[0]) =>
    act(async () => store.dispatch(action));
  const item = { chatKey: CHAT, clientKey: 'a' };
  /** Without the signs on the buttons. */
  const caption = () => element.textContent.replace(/[^\d% а-я]/gi, '');
  const isWorking = () => element.querySelector('[role=progressbar]') !== null;
  // No upload is in the store yet and the url is null, so all that can be shown is a bar without a
  // percentage.
  expect(isWorking()).toBe(true);

  await dispatch(uploadsActions.addItems({ chatKey: CHAT, items: [upload({})] }));
  await draw({ ...video });
  expect([caption(), isWorking()]).toEqual(['0%', false]);
  await dispatch(uploadsActions.setUploading(item));
  // The share is rounded: 0.995 is 99.5 percent and reads as 100%, although the upload still runs
  // and can be cancelled.
  await dispatch(uploadsActions.setProgress({ ...item, progress: 0.995 }));
  expect(caption()).toBe('100%');
  expect(labels()).toEqual(['Открыть видео', 'Отменить загрузку']);

  await dispatch(uploadsActions.setFailed({ ...item, error: '' }));
  expect(caption()).toBe('Не загрузилось');
  // The first button, which opens the video, is skipped here; the other two replace the one that
  // cancelled.
  expect(labels().slice(1)).toEqual(['Повторить загрузку', 'Убрать не загруженное']);

  await dispatch(uploadsActions.setDone(item));
  // The upload's own buttons are gone, but the work isn't over: the bar stays until the item gets
  // its url, as the next drawing shows.
  expect([labels().length, isWorking()]).toEqual([1, true]);
  await draw({ ...video, url: '/media/a.mp4' });
  expect(isWorking()).toBe(false);
});

test('removing what failed takes away the message that held nothing else', async () => {
  const { store, draw, press } = await start(video);
  // The message has no attachments of its own, so the failed upload committed to its clientId is
  // all that it holds.
  const message = { id: -1, clientId: CLIENT_ID, date: 1, pending: true, attachments: [] };
  store.dispatch(messagesActions.optimisticAdd({ chatKey: CHAT, message }));
  const items = [upload({ status: 'failed' })];
  store.dispatch(uploadsActions.addItems({ chatKey: CHAT, items }));
  await draw({ ...video });
  await press('Убрать не загруженное');
  // An empty list is expected, not a missing chat: undefined wouldn't equal it.
  expect(store.getState().messages.byChat.get(CHAT)?.ids).toEqual([]);
});

test('a file that is too large says so instead of failing again', async () => {
  const { store, draw, press } = await start(video);
  // One megabyte above the 200 that the text names, so the size check has to refuse it.
  const size = 201 * 1024 * 1024;
  // Registered under the upload's clientKey, which is how a retry of that item gets to the file's
  // size.
  registerAsset('a', { uri: 'blob:a', kind: 'video', name: 'a.mp4', mime: 'video/mp4', size });
  const items = [upload({ status: 'failed' })];
  store.dispatch(uploadsActions.addItems({ chatKey: CHAT, items }));
  await draw({ ...video });
  await press('Повторить загрузку');
  expect(show).toHaveBeenCalledWith('Не загрузилось', 'Файл слишком большой (максимум 200 МБ)');
  // The item is as it was added, still failed: the retry was refused before it changed the upload.
  expect(store.getState().uploads.byChat[CHAT]).toEqual(items);
});

test("the sender's own file stands for its own photo alone, and only while it can be read", async () => {
  const photo = (name: string): MediaItem => ({
    type: 'image',
    url: `/media/${name}.jpg`,
    localUri: `blob:${name}`,
  });
  const { draw, pictures } = await start(photo('a'), photo('b'));
  const addresses = () => pictures().map((picture) => picture.getAttribute('src'));
  expect(addresses()).toEqual(['blob:a', 'blob:b']);
  // The browser reports an unreadable file by an error event on the picture. Only the first photo
  // may turn to its url; the second still reads its own file.
  await act(async () => pictures()[0].dispatchEvent(new Event('error')));
  expect(addresses()).toEqual(['/media/a.jpg', 'blob:b']);

  const [, second] = pictures();
  // Photo b moves into the first place. Were the failed read remembered by position, b would now
  // show its url instead of its own file.
  await draw(photo('b'));
  expect(pictures()).toEqual([second]);
  // Without a localUri the url is shown, and nothing of b's file may linger in the same place.
  await draw({ type: 'image', url: '/media/c.jpg' });
  expect(addresses()).toEqual(['/media/c.jpg']);
});
