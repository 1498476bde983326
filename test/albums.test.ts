// @vitest-environment jsdom
/** Whatever happens to a line and its uploads, every album arrives once and whole, and in order. */
import { setTimeout as sleep } from 'node:timers/promises';

import {
  ANNA,
  type App,
  dice,
  expectAllUpToDate,
  GROUP,
  ILYA,
  openThree,
  startWorld,
} from './apps';
import { JPEG, MP4 } from './browserParts';

/**
 * What a user sent, as it should stand on the server in the end; media shrinks when an upload is
 * taken out before it is sent.
 */
interface Written {
  text: string;
  media: number;
  /** Who wrote it has logged out since: it may have gone before. */
  isLost?: boolean;
}

test('albums that are retried, cut down and logged out of are nowhere doubled or lost', async () => {
  // The choices come from a seeded sequence, though timers and the network still vary between
  // runs.
  const luck = dice({ seed: 5, steps: 80 });
  const { oneOf, random, steps } = luck;
  const server = await startWorld();
  const apps = await openThree(server);
  for (const { chats, keepOpen } of apps) chats.forEach(keepOpen);
  const written = new Map<App, Written[]>(apps.map((app) => [app, []]));
  const key = `group:${GROUP.chatId}` as const;
  const uploads = (app: App) => app.state().uploads.byChat[key] ?? [];

  /** Which file became what on the server. */
  const files = new Map<string | number | null | undefined, string>();
  // An upload's entry doesn't stay in the store, so the pairing of server address or video id with
  // the local file is noted at every change.
  const noteFiles = (app: App) => {
    for (const { url, videoId, localUri } of uploads(app)) files.set(url ?? videoId, localUri);
  };
  for (const app of apps) app.store.subscribe(() => noteFiles(app));

  // The media has to be in the chat's uploads before the message is sent. Only messages with text
  // are recorded, since the text is what finds them again on the server.
  const send = (app: App, text: string, media: number) => {
    const assets = Array.from({ length: media }, () => {
      const kind = random() < 0.7 ? ('image' as const) : ('video' as const);
      const [mime, bytes] = kind === 'image' ? ['image/jpeg', JPEG] : ['video/mp4', MP4];
      const uri = app.api.keepBlob(new Blob([bytes], { type: mime }));
      return { uri, kind, mime, name: kind, size: bytes.length };
    });
    app.dispatch(app.api.addMedia(key, assets));
    void app.dispatch(app.api.sendMessage(GROUP.chatId, 'group', text));
    if (text) written.get(app)!.push({ text, media });
  };
  const retry = (app: App) => {
    for (const { clientKey } of uploads(app)) app.dispatch(app.api.retryUpload(key, clientKey));
  };
  const remove = (app: App) => {
    const waiting = uploads(app).filter(({ committedTo }) => committedTo);
    if (!waiting.length) return;
    const { clientKey, committedTo = '' } = oneOf(waiting);
    // The text is read before the cancelling, which may take the message out of the outbox.
    const text = app.api.outbox.get(committedTo)?.text;
    app.dispatch(app.api.cancelPendingMedia(key, committedTo, clientKey));
    // An upload that is still there wasn't cancelled, so the expected count stays as it is.
    if (uploads(app).some((item) => item.clientKey === clientKey)) return;
    const one = written.get(app)!.find((sent) => sent.text === text);
    if (one) one.media -= 1;
  };
  const relogin = async (app: App) => {
    // Whatever this device wrote so far may have reached the server or been dropped with the
    // outbox; both are accepted later.
    for (const one of written.get(app)!) one.isLost = true;
    await app.dispatch(app.api.logout());
    expect(app.api.outbox.size).toBe(0);
    await app.dispatch(app.api.applyToken(server.tokenFor(app.userId)));
    for (const { chatId, chatType } of app.chats) {
      await app.dispatch(app.api.loadHistory(chatId, chatType));
    }
  };

  for (let step = 0; step < steps; step++) {
    const app = oneOf(apps);
    // The step number makes each text unique, so a message found twice is a real double.
    const caption = random() < 0.5 ? `Альбом ${step}` : '';
    if (random() < 0.3) send(app, caption, 1 + Math.floor(random() * 10));
    else if (random() < 0.3) send(app, `Текст ${step}`, 0);
    if (random() < 0.2) retry(app);
    if (random() < 0.2) remove(app);
    if (random() < 0.1) server.faults.breakNextUpload();
    if (random() < 0.1) server.faults.refuseNextPhoto();
    if (random() < 0.1) server.faults.cut(oneOf([ANNA, ILYA]));
    if (random() < 0.1) server.faults.dropAnswers('message', 1);
    if (random() < 0.1) server.faults.delayUploads(random() * 50);
    if (random() < 0.1) server.faults.holdVideos();
    if (random() < 0.1) server.faults.releaseVideos();
    if (step === Math.floor(steps / 2)) await relogin(apps[1]);
    if (random() < 0.5) await sleep(random() * 20);
  }
  // With no more faults and with long waits, whatever is still in an outbox can get through.
  server.faults.clear();
  for (const { waitLong } of apps) waitLong();
  await vi.waitFor(
    () => {
      // An upload that failed waits to be asked for again, so each round of waiting retries them
      // all.
      apps.forEach(retry);
      for (const { api } of apps) expect(api.outbox.size).toBe(0);
    },
    { interval: 100 },
  );

  const arrived = server.world.findChat(ANNA, GROUP)!.messages;
  for (const list of written.values()) {
    const texts = new Set(list.map(({ text }) => text));
    const own = arrived
      .filter(({ text = '' }) => texts.has(text))
      .map(({ text, attachments = [] }) => ({ text, media: attachments.length }));
    const came = new Set(own.map(({ text }) => text));
    // A message from before the logout is expected only if it came, but then with all its media.
    // The comparison covers order and number too: a doubled, missing or swapped message fails it.
    const expected = list.filter(({ text, isLost }) => !isLost || came.has(text));
    expect(own).toEqual(expected.map(({ text, media }) => ({ text, media })));
  }
  const shown = apps.flatMap(
    (app) => app.state().messages.byChat.get(key)?.entities.values() ?? [],
  );
  for (const item of shown.flatMap(({ attachments = [] }) => attachments)) {
    if (item.type !== 'image' && item.type !== 'video') continue;
    const own = files.get(item.type === 'image' ? item.url : item.id);
    // A local file may be missing, as on a device that didn't send it, but one that is shown must
    // be the very file that became this picture or video.
    expect([undefined, own]).toContain(item.localUri);
  }
  await expectAllUpToDate(server, apps);
});
