// @vitest-environment jsdom
/** Every new connection is one for all who wait for it, whoever began it and whatever was under way. */
import { setTimeout as sleep } from 'node:timers/promises';

import {
  ANNA,
  type App,
  dice,
  expectAllUpToDate,
  GROUP,
  ILYA,
  openThree,
  sayMuch,
  startWorld,
  VERA,
} from './apps';

const HELD = ['getGroupsAndContacts', 'getUnread', 'sync', 'getChat', 'getMutedChats', 'message'];

test('returns, cuts and late answers in any order leave nothing behind', async () => {
  const luck = dice({ seed: 1, steps: 150 });
  const { oneOf, random, steps } = luck;
  const server = await startWorld();
  const apps = await openThree(server);
  for (const { chats, keepOpen } of apps) chats.forEach(keepOpen);
  const away = new Set<App>();
  const leave = (app: App) => {
    away.add(app);
    // The phone sleeps: whatever comes is lost, and the connection seems to be there still.
    app.Messenger.socket?.io.engine.transport.off('packet');
  };
  const comeBack = (app: App) => {
    away.delete(app);
    void app.dispatch(app.api.resumeForeground());
  };
  for (let step = 0; step < steps; step++) {
    const app = oneOf(apps);
    if (random() < 0.2) (away.has(app) ? comeBack : leave)(app);
    if (!away.has(app)) app.act(luck);
    if (random() < 0.1) server.say(VERA, GROUP, `Вера ${step}`);
    if (step % 60 === 59) sayMuch(server, GROUP, luck);
    if (random() < 0.05) server.faults.cut(oneOf([ANNA, ILYA]));
    if (random() < 0.1) server.faults.holdAnswers(oneOf(HELD));
    if (random() < 0.1) server.faults.releaseAnswers(oneOf(HELD));
    if (random() < 0.5) await sleep(random() * 20);
  }
  server.faults.clear();
  for (const { waitLong } of apps) waitLong();
  apps.forEach(comeBack);
  await vi.waitFor(() => {
    for (const { api } of apps) expect(api.outbox.size).toBe(0);
  });
  // A change whose answer was lost is only known after the next connect.
  apps.forEach(comeBack);
  await expectAllUpToDate(server, apps);
});
