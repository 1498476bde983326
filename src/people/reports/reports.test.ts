// @vitest-environment jsdom
import { loadTimeline } from '@/chats/timeline';
import { loadHistory } from '@/messages/requests';

import { reportOn } from './reportOn';
import { reportPost } from './requests';
import { signedIn } from '../../../test/signedIn';

const MAXIM = 2;
const CHAT = { chatId: MAXIM, chatType: 'user' } as const;
/**
 * The same chat as `CHAT`, in the form under which the store keeps it.
 */
const KEY = `user:${MAXIM}`;

let app: Awaited<ReturnType<typeof signedIn>>;
beforeAll(async () => {
  // One client serves all tests here, so the requests it has sent add up from test to test.
  app = await signedIn(1);
});
afterAll(() => app.close());

/**
 * Does what the screen does, and keeps its two failures apart: null when the parameters name
 * nothing, false when the report was sent but not taken.
 */
const report = async (...args: Parameters<typeof reportOn>) => {
  const request = reportOn(...args);
  return request && (await app.dispatch(request)).ok;
};

test('a message that the server hides goes, and the chat list shows the one before it', async () => {
  const { dispatch, state, server, sent } = app;
  // User 2 writes to user 1, the one signed in, which is why the chat id here is 1 while the store
  // has the chat under 2.
  const say = (text: string) => server.say(MAXIM, { chatId: 1, chatType: 'user' }, text).id;
  const [earlier, insult] = [say('Привет'), say('Грубость')];
  // Both loads are needed: the checks look at the preview in the chat list and at the messages
  // held for the chat.
  await dispatch(loadTimeline());
  await dispatch(loadHistory(CHAT.chatId, CHAT.chatType));
  const preview = () => state().chats.previews.get(KEY)?.text;
  const isHeld = (id: number) => state().messages.byChat.get(KEY)?.entities.has(id);
  const target = { kind: 'message', chatKey: KEY, messageId: String(insult) };

  // A report can be taken without the message being hidden; it then stays in the chat and in the
  // preview.
  expect(await report(target, 'spam')).toBe(true);
  expect([isHeld(insult), preview()]).toEqual([true, 'Грубость']);
  expect(await report(target, 'violence')).toBe(true);
  // The preview may change only after the report has resolved, hence the wait.
  await vi.waitFor(() => expect(preview()).toBe('Привет'));
  expect([isHeld(insult), isHeld(earlier)]).toEqual([false, true]);
  expect(sent('messageReport').at(-1)).toEqual({ messageId: insult, reason: 'violence' });

  // It stays away when the chat is loaded anew.
  await dispatch(loadTimeline());
  await dispatch(loadHistory(CHAT.chatId, CHAT.chatType));
  expect([isHeld(insult), preview()]).toEqual([false, 'Привет']);
});

test.each([
  [{ kind: 'user', userId: '2' }, 'reportUser', { userId: 2 }],
  [{ kind: 'chat', chatId: '101', chatType: 'group' }, 'reportChat', { chatId: 101 }],
  [{ kind: 'message', chatKey: KEY }, null, null],
  [{ kind: 'message', chatKey: 'cat:5', messageId: '7' }, null, null],
  [{ kind: 'chat', chatId: '101', chatType: 'user' }, null, null],
  [{ kind: 'user', userId: 'x' }, null, null],
  [{}, null, null],
])('%j is reported', async (params, type, fields) => {
  // The client is shared, so the check for silence compares with the count before the call instead
  // of with zero.
  const before = app.server.received.length;
  // For a null `type` this expects null, which means that no request was made; otherwise true.
  expect(await report(params, 'other', ' Мешает спать ')).toBe(type && true);
  if (!type) return expect(app.server.received).toHaveLength(before);
  // An array in `toMatchObject` must match in length too, so exactly one such request has gone out
  // by now. The comment arrives trimmed.
  expect(app.sent(type)).toMatchObject([{ ...fields, reason: 'other', comment: 'Мешает спать' }]);
  // An empty object has a body but no status, and these two kinds of report need the status.
  app.server.faults.answerNext(type, {});
  expect(await report(params, 'spam'), 'an answer without a status').toBe(false);
});

test('a story is reported without a comment; no answer is no success', async () => {
  // The same empty object is enough for a story, where any body that is a record counts.
  app.server.faults.answerNext('reportPost', {});
  expect(await app.dispatch(reportPost(5, 'spam'))).toMatchObject({ ok: true });
  app.loseAnswer('reportPost');
  // The blank comment is left out of the request, so both tries carry the same fields.
  expect(await app.dispatch(reportPost(5, 'spam', ' '))).toMatchObject({ ok: false });
  const tries = app.sent('reportPost');
  for (const fields of tries) expect(fields).toEqual({ postId: 5, reason: 'spam' });
});
