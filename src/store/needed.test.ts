// @vitest-environment jsdom
import type { LocalServer } from '../../server/start';
import { startServer } from '../../server/start';
import { aMoment } from '../../test/aMoment';
import { startClient } from '../../test/client';

const ANNA = 1;
const MAXIM = 2;

const open = async (server: LocalServer) => {
  const client = await startClient(server, async () => ({
    ...(await import('@/chats/member/requests')),
    ...(await import('@/chats/requests')),
    ...(await import('@/people/groups/requests')),
    ...(await import('@/lib/keepTrying')),
    ...(await import('@/shell/support/requests')),
  }));
  // Has to come before `openAs`, since the questions at the start take their first pause from
  // here. Pauses then go 5, 10, 20, 40 and 50 ms, short enough for several refusals to pass while
  // `waitFor` is still waiting.
  Object.assign(client.api.pauses, { firstMs: 5, longestMs: 50, rarestMs: 50 });
  await client.openAs(ANNA);
  return client;
};

/** What comes of each question, from those at the start to those of an open chat. */
const LEARNT: [
  string,
  (state: ReturnType<Awaited<ReturnType<typeof open>>['state']>) => unknown,
][] = [
  ['getGroupsAndContacts', ({ chats }) => chats.items.toArray().length],
  ['getUnread', ({ unread }) => [unread.live, unread.byChat.entries()]],
  ['getMutedChats', ({ chatMember }) => chatMember.muted],
  ['getPinnedChats', ({ chatMember }) => chatMember.pinned],
  ['getDrafts', ({ drafts }) => drafts.byChat],
  ['getScheduledMessages', ({ scheduled }) => scheduled],
  ['getMyChannels', ({ channels }) => channels.channels],
  ['getSupportInfo', ({ support }) => support],
  ['getChat', ({ chats }) => chats.sticky],
  ['getChatMemberStatus', ({ chatMember }) => chatMember.byChat],
  ['getChatMemberCount', ({ chats }) => chats.memberCounts],
  ['getRoomRoles', ({ chats }) => chats.roomRoles],
];

/**
 * Asks what an open chat would ask. Nobody awaits the answers here, as the tests watch the state
 * instead.
 */
const learn = ({ api, dispatch }: Awaited<ReturnType<typeof open>>) => {
  void dispatch(api.fetchSupportInfo());
  void dispatch(api.loadChat(101, 'group'));
  void dispatch(api.loadChatMemberStatus(101, 'group'));
  void dispatch(api.loadChatMemberCount(101, 'group'));
  void dispatch(api.loadRoomRoles(101));
};

test.each([{ errors: ['OVERLOADED'], retryable: true }, { errors: ['E_1042'] }, {}])(
  'what is refused with %j is asked for again until it comes',
  async (refusal) => {
    const server = await startServer({ quiet: true });
    const anna = server.world.people.get(ANNA)!;
    // Gives the server something to tell, so that a client which never got its answers differs
    // from one that did.
    anna.muted.add('group:101');
    anna.pinned.add(`user:${MAXIM}`);
    anna.drafts.set(`user:${MAXIM}`, { text: 'Привет', date: 5 });
    server.say(MAXIM, { chatId: ANNA, chatType: 'user' }, 'Ты где?');

    // This client is refused nothing, and its state is the measure for the other one.
    const calm = await open(server);
    learn(calm);
    // The room roles are asked for last in `learn`. The refusals are set only after they have
    // come, so that they meet the second client's questions.
    await vi.waitFor(() => expect(calm.state().chats.roomRoles[101]).toBeDefined());
    for (const [type] of LEARNT) {
      // With three refusals each, a question has to be asked at least four times before it is
      // answered.
      for (let i = 0; i < 3; i++) server.faults.answerNext(type, { status: false, ...refusal });
    }
    const refused = await open(server);
    learn(refused);
    for (const [type, learnt] of LEARNT) {
      // The type stands beside the value so that a failure names the question which never came
      // through.
      const expected = [type, learnt(calm.state())];
      await vi.waitFor(() => expect([type, learnt(refused.state())]).toEqual(expected));
    }
    calm.close();
    refused.close();
    await server.close();
  },
);

test('a refusal that will hold is not questioned, any other only by whoever asked last', async () => {
  const server = await startServer({ quiet: true });
  const { api, close, dispatch } = await open(server);
  const ask = () => dispatch(api.loadRoomRoles(101));
  // Waits a little before counting, so that a repeat that shouldn't happen would have time to
  // show.
  const asked = async () => {
    await aMoment();
    return server.received.filter(({ type }) => type === 'getRoomRoles').length;
  };
  server.faults.refuseNext('getRoomRoles', ['FORBIDDEN']);
  expect(await ask()).toBe(true);
  expect(await asked()).toBe(1);
  for (let i = 0; i < 3; i++) server.faults.refuseNext('getRoomRoles', ['BUSY']);
  expect(await Promise.all([ask(), ask()])).toEqual([true, true]);
  // Both calls send once and are refused. The second has taken over from the first, so it alone
  // repeats: one more refusal, then the answer. That makes 2 + 2 = 4, on top of the 1 from before,
  // and the first call resolves with the second.
  expect(await asked()).toBe(1 + 4);
  close();
  await server.close();
});
