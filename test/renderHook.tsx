/*
 * Draws a component that only calls the hook, inside a Provider with the given store. The hook's
 * value leaves through `result`, one object for all draws, whose `current` is replaced. Callers
 * must therefore read `result.current` again after each awaited `render`.
 */
import { act, type ReactNode, useLayoutEffect } from 'react';
import { Provider } from 'react-redux';

import type { createStore } from '@/store/store';

interface Root {
  render(node: ReactNode): void;
  unmount(): void;
}

/** `result.current` is what the hook returned last; `render` draws again with other arguments. */
export const renderHook = async <Args extends unknown[], Result>(
  store: ReturnType<typeof createStore>,
  useHook: (...args: Args) => Result,
  ...args: Args
) => {
  // React warns about updates in `act` unless this is set.
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const { createRoot } = await vi.importActual<{ createRoot(element: Element): Root }>(
    'react-dom/client',
  );
  const root = createRoot(document.createElement('div'));
  const result = {} as { current: Result };

  function Host({ args }: { args: Args }) {
    const current = useHook(...args);
    // Runs on commit, so a draw that React discards leaves no value behind.
    useLayoutEffect(() => {
      result.current = current;
    });
    return null;
  }

  const render = (...args: Args) =>
    act(async () =>
      root.render(
        <Provider store={store}>
          <Host args={args} />
        </Provider>,
      ),
    );
  await render(...args);
  return { result, render, unmount: () => act(async () => root.unmount()) };
};
