/*
 * Feeds the window size store with made-up layouts and display changes, and records the height
 * that can be read at each call back.
 */
import type { LayoutChangeEvent } from 'react-native';

import { noteWindowSize, onResize, windowSize } from './windowSize.ts';

/**
 * Hoisted because the mock below, which moves above the imports, needs it.
 */
const turned = vi.hoisted(() => ({ tell: () => {} }));
vi.mock('react-native-safe-area-context', () => ({ initialWindowMetrics: null }));
vi.mock('react-native', () => ({
  Dimensions: {
    get: () => ({ width: 412, height: 820 }),
    addEventListener: (_: string, tell: () => void) => {
      turned.tell = tell;
      return { remove: () => (turned.tell = () => {}) };
    },
  },
}));

const layOut = (width: number, height: number) =>
  noteWindowSize({ nativeEvent: { layout: { x: 0, y: 0, width, height } } } as LayoutChangeEvent);

test('the window is as large as the view that fills it, system bars included', () => {
  const heard: number[] = [];
  const stop = onResize(() => heard.push(windowSize().height));
  expect(windowSize().height).toBe(820);
  layOut(412, 915);
  // The size is the same, so nobody is called.
  layOut(412, 915);
  // React Native tells of the new screen, still with the old window.
  turned.tell();
  layOut(915, 412);
  stop();
  layOut(412, 915);
  turned.tell();
  // First the layout, then the display's change, then the turned layout; nothing after `stop`.
  expect(heard).toEqual([915, 915, 412]);
});
