// @vitest-environment jsdom
/** Messages whose photos and recordings are still being uploaded. */
import type { LocalAsset } from '@/media/uploads/assets';

import { drawPhoto } from '../../../server/pictures';
import type { LocalServer } from '../../../server/start';
import { MP4 } from '../../../test/browserParts';
import { startClient } from '../../../test/client';
import { withFreshServer } from '../../../test/freshServer';

const [ANNA, ILYA] = [1, 2];
const KEY = `user:${ILYA}` as const;
const PNG = new Uint8Array(drawPhoto('tent', 40, 30));

let server: LocalServer;
const apps = withFreshServer((fresh) => {
  server = fresh;
});

/**
 * The modules are imported when this is called, not at the top of the file, so `startClient`
 * decides when they load. Tests therefore reach the outbox, the patience and the pauses through
 * `app.api`.
 */
const load = async () => ({
  ...(await import('./cancelPendingMedia')),
  ...(await import('./outbox')),
  ...(await import('./sendMessage')),
  ...(await import('../requests')),
  ...(await import('@/lib/keepTrying')),
  ...(await import('@/media/uploads/thunks')),
  ...(await import('@/platform/files/blobFiles')),
  ...(await import('@/session/connect')),
  ...(await import('@/session/logout')),
});

/** With the storage of an earlier run, the app begins without a network. */
const open = async (userId = ANNA, storage?: Map<string, string>) => {
  const app = await startClient(server, load, storage);
  apps.push(app);
  const { api, dispatch, state } = app;
  Object.assign(api.pauses, { firstMs: 5, longestMs: 50 });
  // The app opens while `authenticated` is a stub that resolves at once, so nothing can go out
  // yet. A patience of 1 ms lets the wait below end soon, when no entry has a `lead` any more.
  // Only then does the patience return to a minute, and the real connection is made.
  if (storage) {
    api.patience.uploadsMs = 1;
    const connect = vi.spyOn(app.Messenger, 'authenticated').mockResolvedValue();
    await app.open();
    await vi.waitFor(() =>
      expect([...api.outbox.values()].some((entry) => entry.lead)).toBe(false),
    );
    api.patience.uploadsMs = 60_000;
    connect.mockRestore();
    await dispatch(api.connectAuthenticated(server.tokenFor(userId)));
  } else await app.openAs(userId);
  Object.assign(api.patience, { retryMs: 5 });
  app.Messenger.socket?.io.reconnectionDelay(1).reconnectionDelayMax(5);
  const peer = userId === ANNA ? ILYA : ANNA;
  await dispatch(api.loadHistory(peer, 'user'));
  // Without `bytes` the content is the name of the kind: a voice message holds the five letters of
  // "audio", and its size is 5.
  const file = (kind: LocalAsset['kind'], mime: string, bytes: BlobPart = kind): LocalAsset => {
    const blob = new Blob([bytes]);
    const uri = api.keepBlob(blob);
    return { uri, kind, mime, name: `a.${mime.split('/')[1]}`, size: blob.size };
  };
  return {
    ...app,
    // `stage` and `send` write to Ilya's chat whoever has the app open, so they are meant for
    // Anna's apps. `shown` reads the chat with the other person and works for both.
    stage: (...assets: LocalAsset[]) => dispatch(api.addMedia(KEY, assets)),
    photo: () => file('image', 'image/png', PNG),
    video: () => file('video', 'video/mp4', MP4),
    voice: (): LocalAsset => ({ ...file('audio', 'audio/mp4'), durationMs: 900, waveform: [1] }),
    send: (text = '') => void dispatch(api.sendMessage(ILYA, 'user', text)),
    uploads: () => state().uploads.byChat[KEY] ?? [],
    shown: (count: number) => {
      const chat = state().messages.byChat.get(`user:${peer}`);
      return (chat?.ids.map((id) => chat.entities.get(id)!) ?? []).slice(-count);
    },
  };
};

type App = Awaited<ReturnType<typeof open>>;

/**
 * What the server holds at the end of the chat between Anna and Ilya, as pairs of text and number
 * of attachments, oldest first.
 */
const arrived = (count: number) =>
  server.world
    .findChat(ANNA, { chatId: ILYA, chatType: 'user' })!
    .messages.slice(-count)
    .map(({ text, attachments = [] }) => [text, attachments.length]);

const failed = (app: App) => app.uploads().filter(({ status }) => status === 'failed');

test('an album on a bad line arrives once and whole, with its texts after it', async () => {
  const [anna, tablet, ilya] = [await open(), await open(), await open(ILYA)];
  const before = anna.shown(Infinity).length;
  // Collects every different list of rows that the store ever showed. Rows are told apart by
  // `clientId`, not by `id`, so a temporary id that gives way to the server's makes no new look,
  // while a row that moves, goes or loses an attachment does.
  const looks = new Set<string>();
  anna.store.subscribe(() => {
    const rows = anna.shown(Infinity).slice(before);
    looks.add(
      JSON.stringify(rows.map(({ clientId, attachments }) => [clientId, attachments?.length])),
    );
  });
  server.faults.delayUploads(10);
  server.faults.breakNextUpload();
  server.faults.holdVideos();
  // Every third one is a video: 4 videos and 8 photos, which make one group of ten and one of two.
  anna.stage(...Array.from({ length: 12 }, (_, i) => (i % 3 ? anna.photo() : anna.video())));
  anna.send('Дача');
  anna.send('Как вам?');
  await vi.waitFor(() => expect(anna.uploads().some(({ progress }) => progress > 0)).toBe(true));
  server.faults.cut(ANNA);
  await vi.waitFor(() => expect(failed(anna)).toHaveLength(1));
  await vi.waitFor(() =>
    expect(anna.uploads().filter((i) => i.status === 'done')).toHaveLength(11),
  );
  const [{ clientKey }] = failed(anna);
  // The server takes the first message but its answer is lost, and the line is cut as soon as the
  // message has arrived. At that point the client can't know that it got through, and a second
  // album would show up in `arrived(3)`.
  server.faults.dropAnswers('message', 1);
  anna.dispatch(anna.api.retryUpload(KEY, clientKey));
  await vi.waitFor(() => expect(arrived(1)[0]).toEqual(['Дача', 10]));
  server.faults.cut(ANNA);
  await vi.waitFor(() => expect(anna.api.outbox.size).toBe(0));
  const album = [
    ['Дача', 10],
    ['', 2],
    ['Как вам?', 0],
  ];
  expect(arrived(3)).toEqual(album);
  server.faults.releaseVideos();

  for (const app of [anna, tablet, ilya]) {
    await vi.waitFor(() => {
      const attachments = app.shown(3).map((message) => message.attachments ?? []);
      expect(attachments.map(({ length }) => length)).toEqual([10, 2, 0]);
      for (const item of attachments.flat()) expect(item).toMatchObject({ url: /./ });
    });
  }
  // One for each row that was added, and nothing ever moved or went.
  expect(looks.size).toBe(1 + 3);
});

test('photos and texts that were not sent when the app ended go out in order with the next start', async () => {
  const first = await open();
  server.faults.delayUploads(20);
  first.stage(first.photo(), first.video());
  await vi.waitFor(() =>
    expect(first.uploads().map(({ status }) => status)).toEqual(['done', 'done']),
  );
  const { url } = first.uploads()[0];
  // The third photo gets stuck on its way, so the first run ends with two finished uploads and one
  // unfinished.
  server.faults.delayUploads(60_000);
  first.stage(first.photo());
  await vi.waitFor(() => expect(first.uploads()[2].progress).toBeGreaterThan(0));
  first.send('Дача');
  first.send('Как вам?');
  // The app may be closed only when the last text is in the storage; otherwise the second run
  // would have nothing to restore it from.
  await vi.waitFor(() =>
    expect([...first.storage.values()].some((text) => text.includes('Как вам?'))).toBe(true),
  );
  first.close();
  const storage = new Map(first.storage);
  // The spy comes after the uploads of the first run, so it counts those of the second alone. One
  // call at the end means that only the third photo was uploaded again.
  const uploaded = vi.spyOn(XMLHttpRequest.prototype, 'open');

  const second = await open(ANNA, storage);
  const files = first.shown(2)[0].attachments;
  expect(second.shown(2)[0].attachments).toMatchObject([{ url }, {}, {}]);
  expect(second.shown(2)[0].attachments).toMatchObject(
    files!.map(({ type }) => ({ type, localUri: expect.any(String) })),
  );
  server.faults.delayUploads(0);
  await vi.waitFor(() => expect(second.api.outbox.size).toBe(0));
  expect(arrived(2)).toEqual([
    ['Дача', 3],
    ['Как вам?', 0],
  ]);
  expect(uploaded.mock.calls).toHaveLength(1);
});

test.each([
  ['is there', true],
  ['is gone', false],
])('a voice message whose recording %s after a broken upload', async (_, isThere) => {
  const anna = await open();
  const voice = anna.voice();
  server.faults.breakNextUpload();
  let failures = 0;
  // Counts the store's changes while an upload is marked as failed, not the failures themselves,
  // so the test asks only for more than zero. Letting go of the file here takes it away before
  // another try can read it.
  anna.store.subscribe(() => {
    if (!failed(anna).length) return;
    failures += 1;
    if (!isThere) anna.api.letGoOf(voice.uri);
  });
  anna.dispatch(anna.api.addRecording(KEY, voice));
  anna.send();
  anna.send('Слышно?');
  await vi.waitFor(() => expect(anna.api.outbox.size).toBe(0));
  expect(failures).toBeGreaterThan(0);
  expect(anna.shown(2).filter((message) => message.failed)).toHaveLength(isThere ? 0 : 1);
  // When the recording is gone, its message never reaches the server. The last but one there is
  // then an earlier message, without attachments.
  expect(arrived(2)[0][1]).toBe(isThere ? 1 : 0);
  expect(arrived(1)).toEqual([['Слышно?', 0]]);
});
