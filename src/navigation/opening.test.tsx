// @vitest-environment jsdom
// Where the open functions show things, with a router that only takes notes.
import { act, Fragment, type ElementType, type ReactNode } from 'react';

import { openChatFromAbove, openPushedChat } from './openFromAbove';
import { useOpenChannelFeed, useOpenProfile } from './openFunctions';
import { ChatSelectionProvider, requestPaneSelection, useChatSelection } from './paneSelection';
import type { PaneSelection } from './types';
import { useOpenFromModal } from './useOpenFromModal';
import { useReturnToChat } from './useReturnToChat';
import { aMoment } from '../../test/aMoment';

/**
 * Hoisted because the mock factories below run before the rest of the module and close over this
 * object. Tests must change its fields and never replace it, or the mocks would go on reading the
 * old one.
 */
const screen = vi.hoisted(() => ({
  isTablet: false,
  isUpright: false,
  isFocused: true,
  depth: 2,
  /** The ids of the groups whose chats lie between the tabs and the screen in front. */
  chats: [] as string[],
  moves: [] as unknown[][],
}));

vi.mock('@/ui/layout/breakpoint', () => ({
  isTabletNow: () => screen.isTablet,
  // A tablet that stands upright has a pane but isn't expanded. That is the case in which
  // asNextPlace adds a way back instead of just replacing what was shown.
  isExpandedNow: () => screen.isTablet && !screen.isUpright,
}));
vi.mock('expo-router', () => {
  const names = ['push', 'replace', 'navigate', 'back', 'dismiss', 'dismissAll'];
  // Each call is noted as its name followed by its arguments, and nothing really navigates. The
  // stack a test describes therefore stays the same after a move.
  const router = Object.fromEntries(
    names.map((name) => [name, (...args: unknown[]) => void screen.moves.push([name, ...args])]),
  );
  // Put over the noted methods because its answer matters: with false, openAboveTabs calls
  // dismissAll only when the tabs are mounted.
  Object.assign(router, { canDismiss: () => false });
  const navigation = {
    isFocused: () => screen.isFocused,
    getState: () => {
      const chats = screen.chats.map((id) => ({
        name: 'chat/[type]/[id]',
        params: { type: 'group', id },
      }));
      // With no chats, depth is the length of the whole stack, tabs included: 1 means the tabs
      // alone, 3 means two screens above them.
      const others = Array.from({ length: screen.depth - 1 }, () => ({ name: 'user/[id]' }));
      return { routes: [{ name: '(tabs)' }, ...chats, ...others] };
    },
  };
  return { router, useRouter: () => router, useNavigation: () => navigation };
});

const unmounts: (() => Promise<void>)[] = [];

/**
 * Renders the hook in a root of its own. The returned object stays the same while its current
 * follows each render. Without a provider around it, the hook sees the default context, as a
 * screen above the tabs does.
 */
const mount = async <Result,>(useHook: () => Result, Around: ElementType = Fragment) => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const { createRoot } = await vi.importActual<{
    createRoot(element: Element): { render(node: ReactNode): void; unmount(): void };
  }>('react-dom/client');
  const root = createRoot(document.createElement('div'));
  const result = {} as { current: Result };
  function Host() {
    const current = useHook();
    Object.assign(result, { current });
    return null;
  }
  await act(async () =>
    root.render(
      <Around>
        <Host />
      </Around>,
    ),
  );
  unmounts.push(() => act(async () => root.unmount()));
  return result;
};

const mountTabs = () =>
  mount(
    () => ({
      ...useChatSelection(),
      openProfile: useOpenProfile(),
      openFeed: useOpenChannelFeed(),
    }),
    ChatSelectionProvider,
  );

const chat: PaneSelection = { kind: 'chat', chatId: 9, chatType: 'group' };
const chatScreen = { pathname: '/(app)/chat/[type]/[id]', params: { type: 'group', id: '9' } };
const user = (userId: number): PaneSelection => ({ kind: 'user', userId });

beforeEach(() => {
  Object.assign(screen, {
    isTablet: false,
    isUpright: false,
    isFocused: true,
    depth: 2,
    chats: [],
    moves: [],
  });
});
afterEach(async () => {
  vi.useRealTimers();
  // The splice empties the list while handing over its entries, so no root is unmounted twice.
  // Unmounting matters for the next test, since the provider's cleanup takes its select out of the
  // module's set and resets what is shown.
  for (const unmount of unmounts.splice(0)) await unmount();
});

describe('a selection requested without the tabs', () => {
  // The age limit is inclusive: 5000 ms still runs the request, 5001 ms drops it. Of the two
  // requests the later one replaces the first, hence user 7. The second mount finds nothing,
  // because the first has already taken the request.
  test.each([
    [5000, user(7)],
    [5001, null],
  ])('after %i ms', async (wait, selected) => {
    // Only Date is faked, which is all the age check reads; real timers stay in place for the rest
    // of the test.
    vi.useFakeTimers({ toFake: ['Date'] });
    requestPaneSelection(user(5));
    requestPaneSelection(user(7));
    vi.advanceTimersByTime(wait);
    expect((await mountTabs()).current.selected).toEqual(selected);
    expect((await mountTabs()).current.selected).toBeNull();
  });
});

// The profile goes through aboveShown and gets the chat as backTo. The feed asks for no way back,
// and on an expanded layout asNextPlace then returns the bare selection, so the chain of user and
// chat is gone.
test('tablet, in the tabs: the pane shows it and remembers the way back, which a feed never has', async () => {
  screen.isTablet = true;
  const tabs = await mountTabs();
  await act(async () => tabs.current.select(chat));
  await act(async () => tabs.current.openProfile(5, { handle: 'anna' }));
  expect(tabs.current.selected).toEqual({ ...user(5), handle: 'anna', backTo: chat });
  await act(async () => tabs.current.openFeed(201));
  expect(tabs.current.selected).toEqual({ kind: 'channel', channelId: 201 });
  expect(screen.moves).toEqual([]);
});

test('phone, or on a screen above the tabs: a screen is pushed', async () => {
  const tabs = await mountTabs();
  tabs.current.openProfile(5);
  screen.isTablet = true;
  // Mounted without a provider, so hasProvider is false and the profile is pushed although a
  // tablet has a pane.
  const above = await mount(useOpenProfile);
  above.current(6, { handle: 'anna' });
  expect(screen.moves).toEqual([
    ['push', { pathname: '/(app)/user/[id]', params: { id: '5' } }],
    ['push', { pathname: '/(app)/user/[id]', params: { id: '6', handle: 'anna' } }],
  ]);
  expect(tabs.current.selected).toBeNull();
  screen.isFocused = false;
  above.current(6);
  expect(screen.moves).toHaveLength(2);
});

describe('a profile leads to the chat', () => {
  const group9 = { chatId: 9, chatType: 'group' } as const;

  test('that the pane came from, or to a new one', async () => {
    screen.isTablet = true;
    const tabs = await mount(
      () => ({ ...useChatSelection(), returnTo: useReturnToChat(true) }),
      ChatSelectionProvider,
    );
    // The wanted chat lies two steps behind the shown profile, after user 6. Checking with toBe
    // proves that this very object comes back, with its own way to channel 201, and not a new chat
    // built from the same ids.
    const held: PaneSelection = { ...chat, backTo: { kind: 'channel', channelId: 201 } };
    await act(async () =>
      tabs.current.select({ ...user(5), backTo: { ...user(6), backTo: held } }),
    );
    await act(async () => tabs.current.returnTo(group9));
    expect(tabs.current.selected).toBe(held);
    // This profile has no way back, so there is no chat to find and a new selection without backTo
    // is expected.
    await act(async () => tabs.current.select(user(5)));
    await act(async () => tabs.current.returnTo(group9));
    expect(tabs.current.selected).toEqual(chat);
  });

  // For the first row the stack is tabs, chat 9, chat 8, profile: dismissing 2 takes away the
  // profile and chat 8 and leaves chat 9 in front. In the second, chat 9 is nowhere, so it is
  // pushed.
  test.each([
    [['9', '8'], null, [['dismiss', 2]]],
    [['8'], null, [['push', chatScreen]]],
    // The tabs have it beside them.
    [['8'], chat, [['dismissAll']]],
  ])('over the screens of %j', async (chats, beneath, moves) => {
    const tabs = await mountTabs();
    await act(async () => tabs.current.select(beneath));
    const above = await mount(useReturnToChat);
    screen.chats = chats;
    await act(async () => above.current(group9));
    expect(screen.moves).toEqual(moves);
    // The same call from a covered screen must add no move, which is how a second quick press
    // arrives.
    screen.isFocused = false;
    above.current(group9);
    expect(screen.moves).toEqual(moves);
  });
});

describe('from a modal', () => {
  const TABS = '/(app)/(tabs)';

  test.each([
    // device, screens in the stack, the caller stays: steps, and whether the pane shows it
    ['phone', 2, false, [['dismissAll'], ['navigate', chatScreen]], false],
    ['phone', 1, false, [['replace', chatScreen]], false],
    ['phone', 2, true, [['replace', chatScreen]], false],
    ['phone', 1, true, [['replace', chatScreen]], false],
    ['tablet', 3, false, [['dismissAll']], true],
    ['tablet', 1, false, [['replace', TABS]], true],
    ['tablet', 1, true, [['replace', TABS]], true],
    ['tablet', 2, true, [['back']], true],
    ['tablet', 3, true, [['replace', chatScreen]], false],
  ])('%s, %i in the stack, caller stays: %s', async (device, depth, keepCaller, moves, inPane) => {
    Object.assign(screen, { isTablet: device === 'tablet', depth });
    const tabs = await mountTabs();
    // It has no provider of its own, so a selection can reach the pane only by way of the tabs
    // mounted just before.
    const modal = await mount(useOpenFromModal);
    await act(async () => modal.current(chat, { keepCaller }));
    expect(screen.moves).toEqual(moves);
    expect(tabs.current.selected).toEqual(inPane ? chat : null);
  });

  // User 5 is put above the chat and leads back to it. The chat itself is already shown, so it
  // must stay as it is and not become its own way back.
  test.each([
    [user(5), { ...user(5), backTo: chat }],
    [chat, chat],
  ])('of a caller in the pane, which %j leads back to', async (wanted, selected) => {
    screen.isTablet = true;
    const tabs = await mountTabs();
    await act(async () => tabs.current.select(chat));
    const modal = await mount(useOpenFromModal);
    await act(async () => modal.current(wanted, { keepCaller: true }));
    expect(tabs.current.selected).toEqual(selected);
  });

  test('nothing, once something else is in front', async () => {
    screen.isFocused = false;
    const modal = await mount(useOpenFromModal);
    modal.current(chat);
    expect(screen.moves).toEqual([]);
  });
});

describe('a banner or a push opens a chat', () => {
  const TABS = '/(app)/(tabs)';
  // The router steps are started from setTimeout and so come after the act in openAt has ended.
  // Without this wait the list of moves would be compared too early.
  const settle = () => act(() => aMoment(5));
  const openAt = (path: string) =>
    act(async () => openChatFromAbove(path, { chatId: 9, chatType: 'group' }));

  // Only a tab path lets the pane show the chat, so /user/5 on a tablet navigates instead. It
  // isn't taken for a link's notice either, as that needs a slash right after the u, as in
  // /u/nobody.
  test.each([
    ['phone', '/', [['navigate', chatScreen]], false],
    ['tablet', '/settings', [], true],
    ['tablet', '/user/5', [['navigate', chatScreen]], false],
    // A link's notice closes, so that nobody comes back to it.
    ['phone', '/u/nobody', [['dismissAll'], ['push', chatScreen]], false],
  ])('%s, on %s', async (device, path, moves, inPane) => {
    screen.isTablet = device === 'tablet';
    const tabs = await mountTabs();
    await openAt(path);
    await settle();
    expect(screen.moves).toEqual(moves);
    expect(tabs.current.selected).toEqual(inPane ? chat : null);
  });

  // Lying, the new chat replaces user 5 and has no backTo; toEqual treats the undefined one here
  // as absent. Upright, the pane covers the list, so user 5 has to stay reachable behind the chat.
  test.each([
    ['which lies: the list leads back', false, undefined],
    ['which stands: back leads to what was covered', true, user(5)],
  ])('on a tablet %s', async (_, isUpright, backTo) => {
    Object.assign(screen, { isTablet: true, isUpright });
    const tabs = await mountTabs();
    await act(async () => tabs.current.select(user(5)));
    await openAt('/');
    expect(tabs.current.selected).toEqual({ ...chat, backTo });
  });

  // Chat 1 leads back to user 5. The banner for chat 9 puts it above chat 1, and the next one for
  // chat 1 finds it in that chain and returns to it. The push for chat 9 then takes the place of
  // chat 1, as both are chats, and inherits its way back to user 5.
  test('on a tablet that stands, chats don’t pile up', async () => {
    Object.assign(screen, { isTablet: true, isUpright: true });
    const tabs = await mountTabs();
    const first: PaneSelection = { ...chat, chatId: 1, backTo: user(5) };
    await act(async () => tabs.current.select(first));
    await openAt('/');
    await act(async () => openChatFromAbove('/', { chatId: 1, chatType: 'group' }));
    expect(tabs.current.selected, 'a banner of one that is open').toEqual(first);
    await act(async () => openPushedChat('/', { chatId: 9, chatType: 'group' }));
    expect(tabs.current.selected, 'a push').toEqual({ ...chat, backTo: user(5) });
  });

  // No tabs are mounted at first, so the opening of the chat is parked. On a link's notice the
  // router is sent to the tabs at once; on /code it makes no move until they mount.
  test.each([
    ['/s/dead', [['replace', TABS]], 'push'],
    // Sign-in leads to the tabs by itself.
    ['/code', [], 'navigate'],
  ])('on %s, once the tabs are there', async (path, moves, open) => {
    await openAt(path);
    await settle();
    expect(screen.moves).toEqual(moves);
    // Mounting the provider runs the parked step, which sets a timer of its own before it moves,
    // hence the second wait.
    await mountTabs();
    await settle();
    expect(screen.moves).toEqual([...moves, [open, chatScreen]]);
  });
});
