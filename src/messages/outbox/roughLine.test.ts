// @vitest-environment jsdom
import { setTimeout as sleep } from 'node:timers/promises';

import { startServer } from '../../../server/start';
import { TestClient } from '../../../server/testClient';
import { startClient } from '../../../test/client';
import { splitMessage } from '../splitMessage';

const [ANNA, ILYA] = [1, 2];

/**
 * The chat starts out empty, so what the server has of it at the end must be exactly what was
 * sent.
 */
const content = {
  people: [
    { id: ANNA, phone: '+70000000001', name: 'Анна', seenMinutesAgo: 5 },
    { id: ILYA, phone: '+70000000002', name: 'Илья', seenMinutesAgo: 5 },
  ],
  groups: [],
  channels: [],
  bots: [],
  conversations: [],
};

/**
 * Gives the same row of numbers between 0 and 1 at every run. Seed 7 gives about 0.00016, then
 * 0.595: the first message brings a cut, the second no fault.
 */
const seeded = (seed: number) => () => (seed = (seed * 48271) % 2147483647) / 2147483647;

const textOf = (i: number) => {
  // Ten texts, from 50 to 950, are long enough to be split. Ninety others are the same «Ок», so
  // messages can't be told apart by their text.
  if (i % 100 === 50) return `${i} `.padEnd(10_000, 'да ');
  return i % 10 ? `Сообщение ${i}` : 'Ок';
};

test('1,000 messages over a rough line arrive once each, in the order of sending', async () => {
  const server = await startServer({ quiet: true, content });
  const anna = await startClient(server, async () => ({
    ...(await import('@/sync/catchUp/catchUpChat')),
    ...(await import('../requests')),
    ...(await import('./outbox')),
    ...(await import('./sendMessage')),
  }));
  const { catchUpChat, loadHistory, outbox, patience, sendMessage } = anna.api;
  // An answer that takes longer on a busy machine counts as lost, and too many of those would never end.
  Object.assign(patience, { answerMs: 250, retryMs: 2 });
  await anna.openAs(ANNA);
  await anna.dispatch(loadHistory(ILYA, 'user'));
  // The many cuts would otherwise cost far more time in waiting than the sending itself.
  anna.Messenger.socket!.io.reconnectionDelay(1).reconnectionDelayMax(5);

  const random = seeded(7);
  const ilya = new TestClient(server, server.tokenFor(ILYA));
  await ilya.next('start');
  ilya.socket.on('message', ({ type }) => {
    if (type !== 'message') return;
    // Each message that reaches ILYA may bring on the next fault: 4% cut the line within 4 ms, 1%
    // lose an answer and 5% cause a refusal that may be retried.
    const fate = random();
    if (fate < 0.04) setTimeout(() => server.faults.cut(ANNA), fate * 100);
    else if (fate < 0.05) server.faults.dropAnswers('message', 1);
    else if (fate < 0.1) server.faults.refuseNext('message', ['BUSY'], { retryable: true });
  });

  const texts = Array.from({ length: 1000 }, (_, i) => textOf(i));
  for (const [i, text] of texts.entries()) {
    // Not awaited, so that new messages pile up behind those being retried. They are queued before
    // the first wait inside, hence in the order of this loop.
    void anna.dispatch(sendMessage(ILYA, 'user', text));
    if (i % 20 === 0) await sleep(10);
  }
  await vi.waitFor(() => expect(outbox.size).toBe(0), 200_000);

  const expected = texts.flatMap((text) => splitMessage(text)).map(({ text }) => text);
  const taken = [...server.world.findChat(ANNA, { chatId: ILYA, chatType: 'user' })!.messages];
  // One comparison finds losses, doubles and changes of order alike.
  expect(taken.map(({ text }) => text)).toEqual(expected);
  // What a long gap makes the client load afresh begins later.
  await anna.dispatch(catchUpChat(ILYA, 'user'));
  const chat = anna.state().messages.byChat.get(`user:${ILYA}`)!;
  const shown = chat.ids.map((id) => chat.entities.get(id)!);
  expect(shown.filter(({ id, pending }) => pending || id < 0)).toEqual([]);
  // The client may hold just the end of the chat. If it showed nothing, `slice(-0)` would give the
  // whole list and the test would fail.
  expect(shown.map(({ text }) => text)).toEqual(expected.slice(-shown.length));
  expect(server.complaints).toEqual([]);
  ilya.close();
  anna.close();
  await server.close();
});
