// @vitest-environment jsdom
import { act, type ReactNode } from 'react';
import { Provider } from 'react-redux';

import { endSession } from '@/store/sameSession';
import { createStore } from '@/store/store';

import { PanePlace } from './keptEditors';
import { ChatSelectionProvider, useChatSelection } from '../paneSelection';
import { selectionKey } from '../selectionKey';
import type { PaneSelection } from '../types';
import { useKept } from './useKept';

const profile: PaneSelection = { kind: 'settings', screen: 'editProfile' };
const username: PaneSelection = { kind: 'editor', editor: { screen: 'editUsername' } };
const chat: PaneSelection = { kind: 'chat', chatId: 2, chatType: 'user' };

/**
 * Filled anew by Object.assign on each render, so the tests read the latest pane and field from it
 * and never keep a stale result by accident.
 */
const shown = {} as {
  pane: ReturnType<typeof useChatSelection>;
  field: readonly [string, (next: string) => void];
};

function Editor({ name }: { name: string }) {
  Object.assign(shown, { field: useKept(name, 'text', '') });
  return null;
}

/**
 * The key of the selection serves three ends: as React key it makes a change of place unmount the
 * old Editor and mount a new one, as context value it tells useKept the place, and as name it
 * gives each selection values of its own.
 */
function Pane() {
  const pane = useChatSelection();
  Object.assign(shown, { pane });
  const place = pane.selected && selectionKey(pane.selected);
  if (!place) return null;
  return (
    <PanePlace key={place} value={place}>
      <Editor name={place} />
    </PanePlace>
  );
}

const open = (selection: PaneSelection | null) => act(async () => shown.pane.select(selection));
/**
 * Reads shown.field at the moment of the call, so the text goes to whichever editor was rendered
 * last.
 */
const type = (text: string) => act(async () => shown.field[1](text));

let unmount: () => Promise<void>;
beforeEach(async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const { createRoot } = await vi.importActual<{
    createRoot(element: Element): { render(node: ReactNode): void; unmount(): void };
  }>('react-dom/client');
  const root = createRoot(document.createElement('div'));
  unmount = () => act(async () => root.unmount());
  await act(async () =>
    root.render(
      <Provider store={createStore()}>
        <ChatSelectionProvider>
          <Pane />
        </ChatSelectionProvider>
      </Provider>,
    ),
  );
  await open(profile);
  await type('Аня');
});
afterEach(() => unmount());

test('an editor to which a way leads back comes back as it was', async () => {
  // Taken while the profile is shown, this function stays bound to that editor's values. Called
  // later, it writes there and not into the username editor, which is the one on the screen by
  // then.
  const late = shown.field[1];
  await open({ ...username, backTo: profile });
  expect(shown.field[0]).toBe('');
  // An answer that comes meanwhile, say from an upload.
  await act(async () => late('Анна'));
  await open(profile);
  expect(shown.field[0]).toBe('Анна');
});

test.each([
  ['closed it', () => open(null)],
  ['went elsewhere', () => open(chat)],
  ['signed out', async () => endSession()],
])('whoever %s finds it fresh', async (_, leave) => {
  await leave();
  // Signing out leaves the selection as it is, and selecting the same profile again would mount
  // nothing new. Emptying the pane first makes the last step build the editor anew in all three
  // cases.
  await open(null);
  await open(profile);
  expect(shown.field[0]).toBe('');
});
