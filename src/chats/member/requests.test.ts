// @vitest-environment jsdom
import { signedIn } from '../../../test/signedIn';
import { loadTimeline } from '../timeline';
import {
  blockUser,
  loadChatMemberStatus,
  loadChatMuted,
  loadMutedChats,
  loadPinnedChats,
  setChatMuted,
  setChatPinned,
  unblockUser,
} from './requests';
import { chatMemberActions } from './slice';

/**
 * One client serves all the tests, so their order matters: each starts from the marks and chats
 * the earlier ones left.
 */
let client: Awaited<ReturnType<typeof signedIn>>;
beforeAll(async () => {
  client = await signedIn(1);
});
afterAll(() => client.close());

const marks = () => {
  const { muted, pinned } = client.state().chatMember;
  return { muted: Object.keys(muted), pinned: Object.keys(pinned) };
};

// Has to come first, while the timeline isn't loaded and the list is still empty.
test('an empty chat list asks for no marks', async () => {
  const { dispatch, sent } = client;
  await dispatch(loadMutedChats());
  await dispatch(loadPinnedChats());
  expect([...sent('getMutedChats'), ...sent('getPinnedChats')]).toEqual([]);
});

test('mutes and pins last, those of bots too, and a refusal takes none away', async () => {
  const { dispatch, server } = client;
  await dispatch(loadTimeline());
  await dispatch(setChatMuted(301, 'bot', true));
  await dispatch(setChatPinned(101, 'group', true));
  const marked = { muted: ['bot:301'], pinned: ['group:101'] };
  expect(marks()).toEqual(marked);

  // Falsifies the marks held here, so that only the server's lists can put them right.
  dispatch(chatMemberActions.setMutedKeys([]));
  dispatch(chatMemberActions.setPinnedKeys(['user:2']));
  const reload = () => Promise.all([dispatch(loadMutedChats()), dispatch(loadPinnedChats())]);
  await reload();
  expect(marks()).toEqual(marked);

  // One refusal, and one reply that succeeds without being a list: neither may replace the marks.
  server.faults.refuseNext('getMutedChats', ['BUSY']);
  server.faults.answerNext('getPinnedChats', {});
  await reload();
  expect(marks()).toEqual(marked);

  // The bot's mute is now restored from the settings of that single chat.
  dispatch(chatMemberActions.setMutedKeys([]));
  await dispatch(loadChatMuted(301, 'bot'));
  expect(marks()).toEqual(marked);
  // Settings that don't mention notifications leave the mute as it was.
  server.faults.answerNext('getChatMemberSettings', {});
  await dispatch(loadChatMuted(301, 'bot'));
  expect(marks()).toEqual(marked);
});

test('a mute or a pin that the server refuses or never hears of is not shown', async () => {
  const { dispatch, loseAnswer, server } = client;
  const before = marks();
  // The mute is refused and the answer about the pin is lost. Marks change only on a good answer,
  // so there is nothing to roll back.
  server.faults.refuseNext('updateChatMemberSettings', []);
  await dispatch(setChatMuted(2, 'user', true));
  loseAnswer('updateChatMemberSettings');
  await dispatch(setChatPinned(2, 'user', true));
  expect(marks()).toEqual(before);
});

test('a group that was left elsewhere goes, unless the user has come back since', async () => {
  const { dispatch, server, state } = client;
  const isListed = () => !!state().chats.items.get('group:101');
  const chat = server.world.findChat(1, { chatId: 101, chatType: 'group' })!;
  // Changes the server's world alone; the client still lists the group.
  server.world.leave(chat, 1);
  // Holding the answer opens a gap between the request and its reply, in which the user can come
  // back.
  server.faults.holdAnswers('getChatMemberStatus');
  const loading = dispatch(loadChatMemberStatus(101, 'group'));
  // The request must be on its way before the status below is set, or that wouldn't count as
  // having happened since.
  await vi.waitFor(() => expect(server.received.at(-1)?.type).toBe('getChatMemberStatus'));
  dispatch(chatMemberActions.setStatus({ chatKey: 'group:101', status: { isMember: true } }));
  server.faults.releaseAnswers('getChatMemberStatus');
  await loading;
  expect(isListed()).toBe(true);
  // Nobody has joined during this second request, so the same answer now takes the group off.
  await dispatch(loadChatMemberStatus(101, 'group'));
  expect(isListed()).toBe(false);
});

test('whoever is blocked cannot be written to, until they are not', async () => {
  const { dispatch, server, state } = client;
  // Loads the status and then reads what the store holds, which after a failed load is the earlier
  // status.
  const canSend = async () => {
    await dispatch(loadChatMemberStatus(2, 'user'));
    const { canSendMessages, errors = [] } = state().chatMember.byChat['user:2'] ?? {};
    return [canSendMessages, errors];
  };
  expect(await canSend()).toEqual([true, []]);
  await dispatch(blockUser(2));
  const blocked = [false, ['BLOCKED_BY_CURRENT_USER']];
  expect(await canSend()).toEqual(blocked);
  await dispatch(unblockUser(2));
  // The refused load leaves the block showing although it has been lifted; the next load clears
  // it.
  server.faults.refuseNext('getChatMemberStatus', ['BUSY']);
  expect(await canSend()).toEqual(blocked);
  expect(await canSend()).toEqual([true, []]);
});
