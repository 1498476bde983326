/*
 * Checks how a chat's status is merged with the next one, and which replies count as a list of
 * chats.
 */
import { chatKeysFromList } from './readers';
import { chatMemberActions, chatMemberReducer, type ChatMemberStatus } from './slice';

// A status that doesn't mention writing keeps the refusal and its errors. One that does replaces
// both, so the old 'X' goes even when no new errors are given.
test.each<[ChatMemberStatus, ChatMemberStatus]>([
  [{ canDeleteMessages: true }, { canSendMessages: false, errors: ['X'], canDeleteMessages: true }],
  [{ canSendMessages: true }, { canSendMessages: true }],
  [
    { canSendMessages: true, errors: ['Y'] },
    { canSendMessages: true, errors: ['Y'] },
  ],
])('a refusal to write, followed by %j', (status, merged) => {
  const refusal = { canSendMessages: false, errors: ['X'] };
  // Applies the refusal and then the tested status to the reducer's initial state.
  const state = [refusal, status].reduce(
    (held, next) =>
      chatMemberReducer(held, chatMemberActions.setStatus({ chatKey: 'user:1', status: next })),
    chatMemberReducer(undefined, { type: 'start' }),
  );
  expect(state.byChat['user:1']).toEqual(merged);
});

test('only a list tells which chats are muted', () => {
  // Only the first two entries are whole: the others have a text for an id, an unknown type, or
  // are null, and are dropped singly.
  const reply = [
    { chatId: 5, chatType: 'user' },
    { chatId: 9, chatType: 'bot' },
    { chatId: '7', chatType: 'group' },
    { chatId: 7, chatType: 'planet' },
    null,
  ];
  expect(chatKeysFromList(reply)).toEqual(['user:5', 'bot:9']);
  // An empty list is an answer, that no chat is marked; undefined is none.
  expect(chatKeysFromList([])).toEqual([]);
  expect(chatKeysFromList({ status: false })).toBeUndefined();
});
