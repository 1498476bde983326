// @vitest-environment jsdom
import { act, type ReactNode, useLayoutEffect } from 'react';

import { dismissKeyboard } from '@/platform/typing/keyboard';
import { endSession } from '@/store/sameSession';

import { ActionSheetProvider, useActionSheet, useKeyboardSafeSheet } from './ActionSheetProvider';
import type { SheetOverlay } from './SheetOverlay';
import type { ShowActionSheet } from './types';

vi.mock('@/platform/typing/keyboard', () => ({ dismissKeyboard: vi.fn() }));
// React warns about updates wrapped in `act` unless this flag is set.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

const { createRoot } = await vi.importActual<{
  createRoot(element: Element): { render(node: ReactNode): void };
}>('react-dom/client');

/**
 * It draws the title alone, so the element's text tells which sheet is open and is empty when
 * there is none.
 */
const Overlay: typeof SheetOverlay = ({ request }) => <p>{request.title}</p>;

test.each([
  ['a menu', useActionSheet],
  ['a notice', useKeyboardSafeSheet],
])('%s of a user who has left shows to nobody', async (_, useShow) => {
  const element = document.createElement('div');
  const root = createRoot(element);
  const screen = {} as { show: ShowActionSheet };
  function Screen() {
    const show = useShow();
    // Without a dependency list this runs after each render of the screen, so `screen.show`
    // belongs to the latest one mounted.
    useLayoutEffect(() => {
      screen.show = show;
    });
    return null;
  }
  // The key mounts the screen anew for another user, while the provider around it stays.
  const open = (user: string) =>
    act(async () =>
      root.render(
        <ActionSheetProvider Overlay={Overlay}>
          <Screen key={user} />
        </ActionSheetProvider>,
      ),
    );
  await open('Анна');
  // Kept from before the change of user, as an unfinished task would keep it.
  const { show } = screen;
  endSession();
  await open('Илья');
  await act(async () => show('Не получилось'));
  expect(element.textContent).toBe('');
  expect(dismissKeyboard).not.toHaveBeenCalled();
  await act(async () => screen.show('Готово'));
  expect(element.textContent).toBe('Готово');
  // The cases share this mock, so calls left over from one could fail the other's check that there
  // were none.
  vi.mocked(dismissKeyboard).mockClear();
});
