// @vitest-environment jsdom
/** Whatever happened to the connection meanwhile, an app that was open all the time knows what a newly opened one sees. */
import { setTimeout as sleep } from 'node:timers/promises';

import { ANNA, dice, expectAllUpToDate, GROUP, ILYA, openThree, startWorld, VERA } from './apps';

test('apps on a bad connection end up with what the server has', async () => {
  const luck = dice({ seed: 5, steps: 150 });
  const { oneOf, random, steps } = luck;
  const server = await startWorld();
  const apps = await openThree(server);
  for (let step = 0; step < steps; step++) {
    oneOf(apps).act(luck);
    if (random() < 0.1)
      server.say(VERA, oneOf([GROUP, { chatId: ANNA, chatType: 'user' as const }]), `Вера ${step}`);
    if (random() < 0.08) server.faults.cut(oneOf([ANNA, ILYA]));
    if (random() < 0.05) server.faults.dropAnswers('message', 1);
    if (random() < 0.5) await sleep(random() * 20);
  }
  await vi.waitFor(() => {
    for (const { api } of apps) expect(api.outbox.size).toBe(0);
  });
  // A read mark that a cut swallowed is only known to be lost after the next connect.
  server.faults.cut();
  await expectAllUpToDate(server, apps, async ({ api, chats, dispatch, look }) => {
    await dispatch(api.loadMutedChats());
    await dispatch(api.loadPinnedChats());
    for (const chat of chats) await look(chat);
  });
});
