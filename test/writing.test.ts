// @vitest-environment jsdom
/** Whatever becomes of the connection and the app, each text is sent once, in order, and drafts agree. */
import { setTimeout as sleep } from 'node:timers/promises';

import { aMoment } from './aMoment';
import { ANNA, dice, ILYA, startWorld } from './apps';
import { startClient } from './client';
import type { LocalServer } from '../server/start';

const KEY = `user:${ILYA}` as const;
/**
 * Steps, devices and pauses are all drawn from these dice.
 */
const { steps: count, random, oneOf } = dice({ seed: 3, steps: 80 });

/** Of two drafts with the same millisecond, which no two people write, each device would keep its own. */
const newMoment = () => sleep(2);

/**
 * Given the storage of an earlier app, the new one continues as the same device; without it, it
 * starts as a new one.
 */
const start = async (server: LocalServer, storage?: Map<string, string>) => {
  const app = await startClient(
    server,
    async () => ({
      ...(await import('@/messages/drafts/requests')),
      ...(await import('@/messages/outbox/outbox')),
      ...(await import('@/messages/outbox/sendMessage')),
      ...(await import('@/session/connect')),
    }),
    storage,
  );
  // Short waits, in milliseconds, let lost answers and retries play out within the test.
  Object.assign(app.api.patience, { answerMs: 100, retryMs: 5 });
  await app.openAs(ANNA);
  // The socket has to exist by now, so this follows `openAs`. Socket.IO would otherwise wait about
  // a second before it reconnects.
  app.Messenger.socket!.io.reconnectionDelay(1).reconnectionDelayMax(20);
  return app;
};

test('two devices write in one chat while apps end and lines are cut', async () => {
  const server = await startWorld();
  const apps = [await start(server), await start(server)];
  const sent: string[][] = [[], []];
  // Shared by both devices, drafts and messages, and kept across restarts, so no two texts are
  // alike.
  let written = 0;

  const steps: ((device: number) => unknown)[] = [
    async (device) => {
      await newMoment();
      apps[device].dispatch(apps[device].api.draftEdited(KEY, `Черновик ${written++}`));
    },
    (device) => apps[device].api.flushDraftSave(KEY),
    async (device) => {
      await newMoment();
      const { api, dispatch } = apps[device];
      // The leading digit tells the final check which device wrote the text, as in `1:14`.
      const text = `${device}:${written++}`;
      sent[device].push(text);
      // Not awaited, since the line may be down; the following steps go on while it is being sent.
      void dispatch(api.sendMessage(ILYA, 'user', text));
      dispatch(api.draftCleared(KEY));
    },
    () => server.faults.cut(),
    () => server.faults.dropAnswers(oneOf(['message', 'getDrafts']), 1),
    (device) => apps[device].close(),
    (device) =>
      void apps[device].dispatch(apps[device].api.connectAuthenticated(server.tokenFor(ANNA))),
    async (device) => {
      apps[device].close();
      // What was written a moment ago is on its way to the storage.
      await aMoment(5);
      // The old storage is handed over, so texts not yet sent can survive the restart.
      apps[device] = await start(server, apps[device].storage);
    },
  ];
  for (let step = 0; step < count; step++) {
    await oneOf(steps)(oneOf([0, 1]));
    // About half the steps follow at once, so they meet requests still under way.
    if (random() < 0.5) await sleep(random() * 20);
  }

  // Faults end before the last connection, or they could still spoil it.
  server.faults.clear();
  for (const { api, dispatch } of apps) {
    await dispatch(api.connectAuthenticated(server.tokenFor(ANNA)));
  }
  const { messages } = server.world.findChat(ANNA, { chatId: ILYA, chatType: 'user' })!;
  await vi.waitFor(() => {
    for (const device of [0, 1]) {
      // Only the order within one device is checked; the two may interleave freely.
      const arrived = messages.map(({ text }) => text).filter((text) => text[0] === `${device}`);
      expect(arrived).toEqual(sent[device]);
      expect(apps[device].api.outbox.size).toBe(0);
    }
    // A missing draft counts as an empty one.
    const drafts = apps.map(({ state }) => state().drafts.byChat[KEY]?.text ?? '');
    expect(drafts).toEqual([drafts[0], drafts[0]]);
    expect(server.world.people.get(ANNA)!.drafts.get(KEY)?.text ?? '').toBe(drafts[0]);
  });

  // Each text is unique, so a repeated one means that a message shows under two ids.
  for (const { state } of apps) {
    const chat = state().messages.byChat.get(KEY);
    const texts = chat?.ids.map((id) => chat.entities.get(id)!.text) ?? [];
    expect(new Set(texts).size, 'messages that show once').toBe(texts.length);
  }
  for (const app of apps) app.close();
  await server.close();
  expect(server.complaints).toEqual([]);
});
