// @vitest-environment jsdom
import { startServer, type LocalServer } from '../../server/start';
import { startClient } from '../../test/client';

/**
 * The modules are merged into one object, which the tests reach as app.api.
 */
const load = async () => ({
  ...(await import('@/lib/keepTrying')),
  ...(await import('@/lib/requestsUnderWay')),
  ...(await import('@/messages/requests')),
  ...(await import('@/messages/slice')),
  ...(await import('@/people/profile/requests')),
});

const [ANNA, MAXIM] = [1, 2];

let server: LocalServer;
let app: Awaited<ReturnType<typeof startClient<Awaited<ReturnType<typeof load>>>>>;
beforeEach(async () => {
  server = await startServer({ quiet: true });
  app = await startClient(server, load);
  await app.openAs(ANNA);
  // Shortens the first pause between attempts to 5 ms, so the repeated request comes almost at
  // once.
  app.api.pauses.firstMs = 5;
});
afterEach(async () => {
  app.close();
  await server.close();
});

/** The server carries the next such request out, but nobody hears of it; then `meanwhile` happens. */
const loseAnswer = (lost: string, meanwhile = () => {}) => {
  const { Messenger, api } = app;
  // Bound before it is replaced, so that the wrapper below reaches the real method and not itself.
  const emit = Messenger.emit.bind(Messenger);
  let isLost = false;
  Messenger.emit = async (event, payload, ...rest) => {
    // The real request is awaited first, so the server has already carried it out when the error
    // is thrown.
    const reply = await emit(event, payload, ...rest);
    // Only the first request of this type loses its answer; the flag lets its repetition through.
    if (isLost || (payload as { type: string }).type !== lost) return reply;
    isLost = true;
    meanwhile();
    throw new api.Unheard('operation has timed out');
  };
};

test.each([
  [{ birthday: '1990-03-07' }, { birthday: '7.3.1990' }],
  [{ logo: 'https://photos.test/a.png' }, { logo: '//photos.test/a.png' }],
  [{ career: 'Пекарь & кондитер' }, { career: 'Пекарь &amp; кондитер' }],
])('%j is known to be made when the server puts it as %j', async (wanted, profile) => {
  const { api, dispatch } = app;
  loseAnswer('setProfile');
  // The look gets the value in the server's spelling. A profile has no earlier state to compare
  // with, so only a match with the wanted value can succeed.
  server.faults.answerNext('getProfileForEdit', { status: true, profile });
  expect(await dispatch(api.setProfile(wanted))).toMatchObject({ ok: true });
});

test("somebody's newer edit stands, even if the message after it is deleted during the look", async () => {
  const { api, dispatch } = app;
  const chat = { chatId: MAXIM, chatType: 'user' } as const;
  // The second message matters because its id marks where the page of history for the look ends.
  const [{ id }, next] = ['В шесть', 'Хорошо?'].map((text) => server.say(ANNA, chat, text));
  await dispatch(api.loadHistory(MAXIM, 'user'));
  loseAnswer('messageEdit', () => {
    // Somebody else's edit lands after the lost one. Holding the history then stops the look
    // halfway, which leaves time for the deletion.
    server.world.messages.get(id)!.text = 'В семь';
    server.faults.holdAnswers('getChatHistory');
  });
  server.received.length = 0;
  const edited = dispatch(api.editMessage(id, 'В пять'));
  await vi.waitFor(() =>
    expect(server.received).toContainEqual(expect.objectContaining({ type: 'getChatHistory' })),
  );
  dispatch(api.messagesActions.deleted({ chatKey: `user:${MAXIM}`, messageId: next.id }));
  server.faults.releaseAnswers('getChatHistory');
  // The server has 'В семь', which is neither the wanted 'В пять' nor the earlier 'В шесть', so
  // the edit must not go out again.
  expect(await edited).toBe(false);
  expect(server.world.messages.get(id)?.text).toBe('В семь');
});
