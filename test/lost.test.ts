// @vitest-environment jsdom
/** What an open chat needs is asked for again, until the answer comes. */
import { setTimeout as sleep } from 'node:timers/promises';

import { ANNA, dice, expectAllUpToDate, GROUP, ILYA, openApp, startWorld, VERA } from './apps';

test('nothing is missing for long when answers get lost', async () => {
  const luck = dice({ seed: 5, steps: 100 });
  const { oneOf, random, steps } = luck;
  const server = await startWorld();
  const chats = [GROUP, { chatId: ANNA, chatType: 'user' as const }];
  const say = (from: number, text: string) => server.say(from, oneOf(chats), text);
  for (let i = 0; i < 250; i++) say(oneOf([ILYA, VERA]), `Раньше ${i}`);
  const apps = [await openApp(server, ANNA), await openApp(server, ILYA)];
  for (const app of apps) {
    for (const chat of app.chats) {
      await app.readAll(chat);
      app.keepOpen(chat);
    }
  }
  for (let step = 0; step < steps; step++) {
    if (random() < 0.3) server.faults.dropAnswers(oneOf(['getChatHistory', 'sync']), 1);
    if (random() < 0.1) server.faults.cut(ANNA);
    // While Anna is away, she hears of nothing.
    for (let i = 0; i < random() * 5; i++) oneOf(apps).act(luck);
    for (let i = 0; i < random() * 10; i++) say(VERA, `Вера ${step} ${i}`);
    await sleep(random() * 20);
  }
  // Now no further connection helps.
  for (const type of ['getChatHistory', 'sync']) server.faults.dropAnswers(type);
  server.faults.cut();
  for (let i = 0; i < 60; i++) say(VERA, `Последнее ${i}`);
  await sleep(400);
  server.faults.clear();
  // A message that crosses the user's read mark is only known to be read after a question.
  for (const { api, dispatch } of apps) await dispatch(api.loadTimeline());
  await expectAllUpToDate(server, apps);
}, 60_000);
