// @vitest-environment jsdom
import { act, useEffect, type ReactNode } from 'react';
import { Appearance } from 'react-native';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

import { cacheStorage } from '@/lib/storage';

import { ThemeProvider, useTheme, useThemeMode, type ThemeState } from './ThemeProvider';

interface Root {
  render: (node: ReactNode) => void;
  unmount: () => void;
}

/**
 * Loads the real module even where a mock is registered for it; the type argument describes just
 * the two methods used here.
 */
const { createRoot } = await vi.importActual<{ createRoot: (element: Element) => Root }>(
  'react-dom/client',
);

let root: Root;
/**
 * `Probe` writes the latest theme state here, so that tests can read it outside React.
 */
let state: Partial<ThemeState>;
let phone: 'light' | 'dark';
/**
 * The listener that the provider registered last; calling it plays the phone reporting a change.
 */
let announce: (scheme: { colorScheme: 'light' | 'dark' }) => void;

function Probe() {
  const { scheme } = useTheme();
  const current = useThemeMode();
  // Without a dependency list the effect runs after each render of the probe, so `state` keeps up
  // and both hooks are compared every time.
  useEffect(() => {
    expect(scheme).toBe(current.resolved);
    state = current;
  });
  return null;
}

const start = async () => {
  root = createRoot(document.createElement('div'));
  // Awaiting `act` lets effects and pending promises finish before a test looks at `state`.
  await act(async () =>
    root.render(
      <ThemeProvider>
        <Probe />
      </ThemeProvider>,
    ),
  );
};

beforeEach(() => {
  // React expects this flag wherever `act` is used, and warns without it.
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  localStorage.clear();
  phone = 'light';
  // Reads `phone` at the moment of the call, so a test can change the phone's scheme without
  // announcing it.
  vi.spyOn(Appearance, 'getColorScheme').mockImplementation(() => phone);
  vi.spyOn(Appearance, 'addChangeListener').mockImplementation((listener) => {
    announce = listener as typeof announce;
    return { remove() {} } as ReturnType<typeof Appearance.addChangeListener>;
  });
});

afterEach(async () => {
  await act(async () => root.unmount());
  vi.restoreAllMocks();
});

it('follows the phone until the user chooses, and remembers the choice', async () => {
  await start();
  expect(state).toMatchObject({ mode: 'system', resolved: 'light' });

  await act(async () => announce({ colorScheme: 'dark' }));
  expect(state.resolved).toBe('dark');

  await act(async () => state.setMode?.('light'));
  expect(state).toMatchObject({ mode: 'light', resolved: 'light' });

  await act(async () => root.unmount());
  // The phone is now dark, so a light result after the remount can come only from the remembered
  // choice.
  phone = 'dark';
  await start();
  expect(state).toMatchObject({ mode: 'light', resolved: 'light' });
});

it('ignores a stored text that is no mode', async () => {
  await cacheStorage.set('theme.mode', 'sepia');
  await start();
  expect(state.mode).toBe('system');
});

it('sees on the return to the app what the phone changed meanwhile', async () => {
  await start();
  phone = 'dark';
  // Nothing is announced here: the dark scheme is found only because the provider asks the phone
  // again when the app becomes active.
  await act(async () => document.dispatchEvent(new Event('visibilitychange')));
  expect(state.resolved).toBe('dark');
});
