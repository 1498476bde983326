// @vitest-environment jsdom
/** What an open chat needs is asked for again, until the answer comes. */
import { setTimeout as sleep } from 'node:timers/promises';

import {
  ANNA,
  dice,
  expectAllUpToDate,
  GROUP,
  ILYA,
  openApp,
  openThree,
  sayMuch,
  startWorld,
  VERA,
} from './apps';

test('nothing is missing for long when answers get lost', async () => {
  const luck = dice({ seed: 1, steps: 100 });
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
    // True in steps 39 and 79 of the hundred.
    const isLong = step % 40 === 39;
    if (isLong || random() < 0.1) server.faults.cut(ANNA);
    // While Anna is away, she hears of nothing.
    if (isLong) sayMuch(server, oneOf(chats), luck);
    // The limit is drawn again before each pass, so short runs are far more common than ones near
    // the maximum; the same goes for the loop below.
    for (let i = 0; i < random() * 5; i++) oneOf(apps).act(luck);
    for (let i = 0; i < random() * 10; i++) say(VERA, `Вера ${step} ${i}`);
    await sleep(random() * 20);
  }
  // Now no further connection helps.
  for (const type of ['getChatHistory', 'sync']) server.faults.dropAnswers(type);
  server.faults.cut();
  for (let i = 0; i < 60; i++) say(VERA, `Последнее ${i}`);
  // Time for the apps to reconnect and lose their answers. What follows must come from asking
  // again, not from a new connection.
  await sleep(400);
  server.faults.clear();
  for (const { waitLong } of apps) waitLong();
  // A message that crosses the user's read mark is only known to be read after a question.
  await server.delivered();
  for (const { api, dispatch } of apps) await dispatch(api.loadTimeline());
  await expectAllUpToDate(server, apps);
});

test('a message that was deleted before its sender heard of its arrival does not come back', async () => {
  const server = await startWorld();
  server.say(VERA, GROUP, 'Привет');
  const apps = await openThree(server);
  const [phone, tablet] = apps;
  tablet.waitLong();
  phone.keepOpen(GROUP);
  const texts = (app = phone) => app.shown(false).chats[0].messages.map(({ text }) => text);

  // The answer and the echo are lost, and so is the news of the deletion.
  phone.Messenger.socket?.io.engine.transport.off('packet');
  void phone.dispatch(phone.api.sendMessage(GROUP.chatId, GROUP.chatType, 'Ой'));
  await vi.waitFor(() => expect(texts(tablet)).toEqual(['Привет', 'Ой']));
  const { id } = tablet.shown(false).chats[0].messages[1];
  // Read before the deletion, while the message can still be found; the prepared answer below
  // needs it.
  const { order } = server.world.messages.get(id)!;
  expect(await tablet.dispatch(tablet.api.deleteMessage(id))).toBe(true);

  server.faults.holdAnswers('message');
  // Emptied so that asked sees only what the phone requests after coming back.
  server.received.length = 0;
  void phone.dispatch(phone.api.resumeForeground());
  // The phone sends its message again, and the answer names the one already deleted, as if it had
  // arrived just now.
  server.faults.answerNext('message', { status: true, id, order });
  const asked = (type: string) => server.received.some((request) => request.type === type);
  await vi.waitFor(() => expect(asked('getChatHistory') && asked('message')).toBe(true));
  // The order matters: the phone first catches up with a chat that lacks the message, and only
  // then hears that it was sent. Adding it on that answer would bring it back.
  await phone.dispatch(phone.api.catchUpChat(GROUP.chatId, GROUP.chatType));
  server.faults.releaseAnswers('message');
  await vi.waitFor(() => expect(phone.api.outbox.size).toBe(0));
  await vi.waitFor(() => expect(texts()).toEqual(['Привет']));
  await expectAllUpToDate(server, apps);
});
