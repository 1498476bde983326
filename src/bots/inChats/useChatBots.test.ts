// @vitest-environment jsdom
import { act } from 'react';

import { pauses } from '@/lib/keepTrying';
import { connectionActions } from '@/store/connectionSlice';

import { useChatBots } from './useChatBots';
import { aMoment } from '../../../test/aMoment';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';

vi.mock('expo-router', () => ({}));
/**
 * Mock factories are lifted above the imports, so what they use has to be hoisted with them.
 */
const show = vi.hoisted(() => vi.fn());
vi.mock('@/ui/sheet', () => ({ useActionSheet: () => show }));
/** The user goes on to another screen before the answer comes. */
const goesOn = vi.hoisted(() => ({ value: false }));
// The flag is read when the check is called, not when the place is marked, so a test can leave the
// screen while a request is under way.
vi.mock('@/navigation/place', () => ({ markPlace: () => () => !goesOn.value }));

const OWNER = 8;
const GROUP = 103;
const CHANNEL = 202;

let app: Awaited<ReturnType<typeof signedIn>>;
// The same user manages both chats. The sheet's calls are cleared because the tests wait for its
// last call, and one left by an earlier test would end that wait at once.
beforeEach(async () => {
  app = await signedIn(OWNER);
  app.dispatch(connectionActions.setStatus('connected'));
  app.server.world.channels.get(CHANNEL)!.roles.set(OWNER, 'admin');
  app.server.world.groups.get(GROUP)!.owner = OWNER;
  show.mockClear();
});
afterEach(() => app.close());

/** The answers come over a real socket. */
const until = async (isSo: () => unknown) => {
  // Looks again every 5 ms, inside act so that React applies what has arrived. It has no limit of
  // its own: a condition that never comes true ends with the test's timeout.
  while (!isSo()) await act(() => new Promise((next) => setTimeout(next, 5)));
};

/** In the sheet that was shown last. */
const press = (text: string | RegExp) =>
  act(async () => {
    const buttons: { text: string; onPress?: () => void }[] = show.mock.lastCall?.[2];
    buttons.find((button) => button.text.match(text))!.onPress!();
  });

test.each([
  ['group', GROUP, 'Убрать из группы', 'Все ваши боты уже в группе'],
  ['channel', CHANNEL, 'Убрать из канала', 'Все ваши боты уже в канале'],
] as const)(
  'a bot comes to a %s and leaves it, whatever an older list says',
  async (type, chatId, removal, allAreHere) => {
    const { faults } = app.server;
    const view = await renderHook(app.store, useChatBots, type, chatId, true);
    const bots = () => view.result.current.bots?.map(({ id }) => id);
    await until(bots);
    expect(bots()).toEqual([]);

    const list = type === 'group' ? 'getGroupBots' : 'getChannelBots';
    await act(async () => view.result.current.chooseBot());
    await until(() => show.mock.lastCall);
    // From here the list that is loaded after the adding is held back, so the bot can only appear
    // because the hook appends it itself.
    faults.holdAnswers(list);
    await press(/Поливайка/);
    await until(() => bots()?.length);

    await act(async () => view.result.current.chooseBot());
    await until(() => show.mock.lastCall?.[0] === allAreHere);

    await act(async () => view.result.current.openBot(view.result.current.bots![0]));
    // Leaving the screen may silence an error, but the removal must still reach the list.
    goesOn.value = true;
    await press(removal);
    await until(() => !bots()?.length);
    goesOn.value = false;
    await act(async () => {
      // The held list was asked for before the removal, so the hook has to drop it when it comes
      // at last.
      faults.releaseAnswers(list);
      await aMoment();
    });
    expect(bots()).toEqual([]);
    await view.unmount();
  },
);

test.each([
  ['FORBIDDEN', 1],
  ['INTERNAL', 2],
])('a list that is refused with %s is asked for %i times', async (code, times) => {
  // With a first pause of 5 ms, a second attempt fits well into the 100 ms waited below. Only one
  // refusal is queued, so after INTERNAL the second request is answered as usual and the asking
  // stops at two.
  pauses.firstMs = 5;
  app.server.faults.refuseNext('getGroupBots', [code]);
  const view = await renderHook(app.store, useChatBots, 'group', GROUP, true);
  await act(() => aMoment(100));
  expect(app.sent('getGroupBots')).toHaveLength(times);
  await view.unmount();
});
