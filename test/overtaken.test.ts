// @vitest-environment jsdom
/** An answer describes the moment in which it was asked: what has happened since then holds over it. */
import { setTimeout as sleep } from 'node:timers/promises';

import {
  ANNA,
  CHANNEL,
  dice,
  expectAllUpToDate,
  GROUP,
  ILYA,
  openApp,
  openThree,
  startWorld,
  VERA,
} from './apps';

const isMuting = ({ type }: { type?: string }) => type === 'updateChatMemberSettings';

test('answers that come late and in any order undo nothing', async () => {
  const luck = dice({ seed: 5, steps: 150 });
  const { oneOf, random, steps } = luck;
  const server = await startWorld();
  const apps = await openThree(server);
  for (const { chats, keepOpen } of apps) chats.forEach(keepOpen);
  // About half of the answers come at once and the others up to 80 ms late, so a later question
  // may well be answered before an earlier one.
  server.faults.answerDelayMs = () => (random() < 0.5 ? 0 : random() * 80);
  const say = (text: string) =>
    server.say(VERA, oneOf([GROUP, CHANNEL, { chatId: ANNA, chatType: 'user' }]), text);
  for (let step = 0; step < steps; step++) {
    oneOf(apps).act(luck);
    // Drawn anew, so the app that loads need not be the one that has just acted.
    const { api, chats, dispatch, look } = oneOf(apps);
    if (random() < 0.3) void dispatch(api.loadTimeline());
    if (random() < 0.3) void look(oneOf(chats));
    if (random() < 0.3) say(`Вера ${step}`);
    if (random() < 0.05) server.faults.cut(oneOf([ANNA, ILYA]));
    if (random() < 0.5) await sleep(random() * 20);
  }
  for (const { waitLong } of apps) waitLong();
  // A message that crosses the user's read mark is only known to be read after another question.
  await server.delivered();
  await Promise.all(apps.map(({ api, dispatch }) => dispatch(api.loadTimeline())));
  // Not awaited, unlike the round before: these questions may still be open while the last ten
  // messages come in.
  for (const { api, dispatch } of apps) void dispatch(api.loadTimeline());
  for (let last = 0; last < 10; last++) {
    await sleep(random() * 20);
    say(`Последнее ${last}`);
  }
  await expectAllUpToDate(server, apps);
});

// `lost` goes to `dropAnswers` and also chooses what the test waits for: with 0 the unmuting
// itself, with 1 a fresh load of the muted chats.
test.each([
  ['comes late', 0],
  ['gets lost', 1],
])('the badge counts a message after an unmuting whose answer %s', async (_, lost) => {
  const server = await startWorld();
  const { api, close, dispatch, state, waitLong } = await openApp(server, ANNA);
  waitLong();
  const badge = () => api.selectBadgeChatsCount(state());
  // With both chats read and the group muted the badge falls to 0, so the 1 at the end comes from
  // the group.
  dispatch(api.readChat(VERA, 'user'));
  dispatch(api.readChat(ILYA, 'user'));
  await dispatch(api.setChatMuted(50, 'group', true));
  await vi.waitFor(() => expect(badge()).toBe(0));
  server.faults.dropAnswers('updateChatMemberSettings', lost);
  server.faults.holdAnswers('updateChatMemberSettings');
  const unmuted = dispatch(api.setChatMuted(50, 'group', false));
  // The muting was the first such request and the unmuting is the second. From here on the server
  // has it, while its answer is held back.
  await vi.waitFor(() => expect(server.received.filter(isMuting)).toHaveLength(2));
  server.say(VERA, GROUP, 'Привет');
  // The message has to be in the store before the answer is released, or the order under test
  // would not arise.
  await vi.waitFor(() => expect(state().unread.byChat.get('group:50')).toHaveLength(1));
  server.faults.releaseAnswers('updateChatMemberSettings');
  if (lost) await dispatch(api.loadMutedChats());
  else await unmuted;
  await vi.waitFor(() => expect(badge()).toBe(1));
  close();
  await server.close();
});
