/*
 * Each case starts a server of its own, so a setting such as `7:late,older` colours one run only.
 * `listen` connects user 1, lets user 2 write, and returns the id, the event that came and the
 * history answer, for the tests to compare.
 */
import { startServer } from '../start';
import { TestClient } from '../testClient';

const content = {
  people: [
    { id: 1, phone: '+70000000001', name: 'Анна', seenMinutesAgo: 5 },
    { id: 2, phone: '+70000000002', name: 'Илья', seenMinutesAgo: 5 },
  ],
  groups: [],
  channels: [],
  bots: [],
  conversations: [],
};

/** What a device hears when Илья writes to Анна, and how her history is answered. */
const listen = async (habits?: string) => {
  const server = await startServer({ content, quiet: true, habits });
  const client = new TestClient(server, server.tokenFor(1));
  // The message is said only after `start` has come, when the client is known to be connected.
  await client.next('start');
  const { id } = server.say(2, { chatId: 1, chatType: 'user' }, 'Привет');
  const event = await client.next<{ message: object; users: object }>('message');
  const page = { fromMessageId: 0, limit: 50, withoutDeleted: true, reactions: true };
  const history = await client.ask<object>('getChatHistory', {
    chatId: 2,
    chatType: 'user',
    ...page,
  });
  client.close();
  await server.close();
  return { id, event, history };
};

test('without a setting, the server has no habits', async () => {
  const { id, event, history } = await listen('');
  expect(event.data).toMatchObject({ message: { id, text: 'Привет' }, users: { 2: {} } });
  expect(history).toMatchObject([{ id }]);
});

test('with one, it says the same in other ways', async () => {
  const { id, event, history } = await listen('7:late,older,unnamed,bigIds');
  // The habit `bigIds` must give ids beyond 1,099,511,627,776, far more than 32 bits hold.
  expect(id).toBeGreaterThan(2 ** 40);
  expect(event.data).toMatchObject({ message: { id, text: 'Привет' }, users: {} });
  // The older form wraps the list in `messages`; above, the history was the bare list.
  expect(history).toMatchObject({ messages: [{ id }] });
});

test('a misspelt habit is told', async () => {
  await expect(startServer({ habits: '7:laet' })).rejects.toThrow('HABITS knows no laet');
});
