// @vitest-environment jsdom
import { getDeviceUuid } from '@/lib/device';
import { Messenger } from '@/lib/messenger';
import { messagesActions } from '@/messages/slice';
import { chatKey } from '@/store/chatKey';

import { handleServerEvent } from './serverEvents';
import {
  ANNA,
  CHANNEL,
  filledStore,
  GROUP,
  ILYA,
  placedCall,
  SAMPLES,
  VERA,
} from '../../test/sampleEvents';

let asked: unknown[] = [];
/**
 * Both send and emit end up here, so the tests needn't care which of them a handler uses.
 */
const note = (payload: unknown) => {
  asked.push((payload as { type?: unknown }).type);
};

beforeEach(() => {
  asked = [];
  Messenger.token = 'token';
  vi.spyOn(Messenger, 'send').mockImplementation((_, payload) => note(payload));
  // The faked emit resolves to undefined, so a handler that waits for an answer gets nothing it
  // could use.
  vi.spyOn(Messenger, 'emit').mockImplementation(async (_, payload) => note(payload));
});

// The next test makes one case of each entry, so a sample that got lost would go unnoticed without
// this count.
test('there are forty-six of them', () => expect(Object.keys(SAMPLES)).toHaveLength(46));

test.each(Object.entries(SAMPLES))('%s', async (type, { event, shows, becomes, asks }) => {
  const store = filledStore();
  // Events of a call need a call they can belong to, so one is placed before them.
  if (type.startsWith('call')) store.dispatch(placedCall);
  handleServerEvent(store, { type, ...event });
  // Some changes may come only after a promise has settled, so the state is looked at until it
  // fits. For each sample, shows picks the part of the state and becomes is what it must equal.
  await vi.waitFor(() => expect(shows(store.getState())).toEqual(becomes));
  if (asks) expect(asked).toContain(asks);
});

/**
 * The body of a chatMemberStatus event for the one group that these tests use.
 */
const status = (userId: number, isMember: boolean) => ({
  data: { chatId: GROUP, chatType: 'group', userId, status: { isMember } },
});

// Each row has a name, an event type and the other fields of the event.
test.each<[string, string, object]>([
  ['the user types on another device', 'typing', { userId: ANNA, chatId: ILYA, chatType: 'user' }],
  [
    'somebody unknown changes their name',
    'changeUserProfileHappened',
    { data: { user: { id: 9 } } },
  ],
  ['a channel event is incomplete', 'editChannelHappened', { data: { channel: { id: CHANNEL } } }],
  ['reactions are missing', 'messageWasReacted', { data: { messageId: 101 } }],
  [
    'a group is said to be deleted',
    'chatWasDeleted',
    { data: { chatId: GROUP, chatType: 'group' } },
  ],
  [
    'somebody else is muted in the call',
    'callParticipantMuted',
    { data: { callId: 'call', seq: 2, userId: VERA, by: { userId: ILYA } } },
  ],
])('nothing happens when %s', (_, type, fields) => {
  const store = filledStore();
  store.dispatch(placedCall);
  // Taken after the call is placed, as that changes the state itself.
  const before = store.getState();
  handleServerEvent(store, { type, ...fields });
  // toBe compares identity: even a new state object with equal contents would fail, so no reducer
  // may have changed anything.
  expect(store.getState()).toBe(before);
  expect(asked).toEqual([]);
});

test('people come to a group and leave it', () => {
  const store = filledStore();
  // Read anew at each call, because a state that was fetched earlier doesn't show later changes.
  const members = () => store.getState().chats.members[GROUP];
  handleServerEvent(store, { type: 'chatMemberStatus', ...status(ILYA, false) });
  expect(members()).toEqual([ANNA]);
  // The same event means more when it is about the user: ILYA's leaving only shortened the list of
  // members, ANNA's takes the whole chat away.
  handleServerEvent(store, { type: 'chatMemberStatus', ...status(ANNA, false) });
  expect(store.getState().chats.items.get(`group:${GROUP}`)).toBeUndefined();
  // Emptied so that only what ANNA's return asks for is counted.
  asked = [];
  handleServerEvent(store, { type: 'chatMemberStatus', ...status(ANNA, true) });
  expect(asked).toContain('getGroupsAndContacts');
  expect(store.getState().chatMember.byChat[`group:${GROUP}`]).toEqual({ isMember: true });
});

test('whoever comes back to a group misses nothing that was written meanwhile', () => {
  const store = filledStore();
  const key = chatKey(GROUP, 'group');
  // An empty history is enough to set the loaded flag, which is all this test follows.
  store.dispatch(messagesActions.historyLoaded({ chatKey: key, messages: [], hasMore: false }));
  const isLoaded = () => store.getState().messages.byChat.get(key)?.loaded;
  // The steps build on each other. Hearing that she is a member while she is one keeps the
  // history, and so does leaving. Only the step from outside to inside clears the loaded flag,
  // since messages may have been written in between.
  for (const [isMember, isStillLoaded] of [
    [true, true],
    [false, true],
    [true, false],
  ]) {
    handleServerEvent(store, { type: 'chatMemberStatus', ...status(ANNA, isMember) });
    expect(isLoaded()).toBe(isStillLoaded);
  }
});

test('a device that was signed out elsewhere forgets its user', async () => {
  const store = filledStore();
  // The event carries this device's own uuid; the handler has to find out that it is the one
  // meant, so the phase may change only later.
  handleServerEvent(store, { type: 'sessionRevoked', data: { uuid: await getDeviceUuid() } });
  await vi.waitFor(() => expect(store.getState().auth.phase).toBe('loggedOut'));
  expect(store.getState().messages.byChat.size).toBe(0);
});

// An edit without the field keeps the one row of buttons, while null and an empty list both remove
// it. Absent and null must therefore not be treated alike.
test.each([
  [{}, 1],
  [{ inlineKeyboard: null }, 0],
  [{ inlineKeyboard: [] }, 0],
])('an edit with %j leaves %i rows of buttons', (fields, count) => {
  const store = filledStore();
  const chat = { chatId: ILYA, chatType: 'user' };
  const inlineKeyboard = [[{ text: 'Да', callbackData: 'yes' }]];
  const message = { id: 900, date: 1, from: ILYA, text: 'Да?', inlineKeyboard };
  const keyboard = () => store.getState().messages.byChat.get(`user:${ILYA}`)?.entities.get(900);
  handleServerEvent(store, { type: 'message', data: { ...chat, message, users: {} } });
  const edit = { ...chat, messageId: 900, text: 'Да!', ...fields };
  handleServerEvent(store, { type: 'messageWasEdited', data: edit });
  // Proves that the edit was applied at all; otherwise the row left by the first case could come
  // from an edit that was ignored.
  expect(keyboard()).toMatchObject({ text: 'Да!' });
  // A missing keyboard and an empty one both count as 0 rows.
  expect(keyboard()?.inlineKeyboard ?? []).toHaveLength(count);
});

test('a message that comes as deleted goes, if it was there', () => {
  const store = filledStore();
  const message = { id: 900, date: 1, from: ILYA, text: 'Ой' };
  const chat = { chatId: ILYA, chatType: 'user' };
  const ids = () => store.getState().messages.byChat.get(`user:${ILYA}`)?.ids ?? [];
  // The store has its own messages in this chat or none; either way the list must end up as it was
  // here.
  const before = ids();
  handleServerEvent(store, { type: 'message', data: { ...chat, message } });
  expect(ids()).toContain(900);
  const deleted = { ...message, deletedAt: 2 };
  // The same id comes a second time, now with deletedAt, through the ordinary message event and
  // not through one for deletions.
  handleServerEvent(store, { type: 'message', data: { ...chat, message: deleted } });
  expect(ids()).toEqual(before);
  // The id must leave the unread ones too, or the chat would go on counting a message that nobody
  // can open.
  expect(store.getState().unread.byChat.get(`user:${ILYA}`) ?? []).not.toContain(900);
});
