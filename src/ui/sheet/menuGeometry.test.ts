/*
 * Checks the arithmetic that places menus and reaction bars, on plain rectangles without views.
 * `layOut` supplies a phone's safe area and other defaults, which a case overrides where it needs
 * to. The table compares the chosen placement and also what must hold on whichever side the menu
 * lands. Separate tests cover a target that leaves no room beside it and a menu that takes over an
 * earlier place.
 */
import type { Rect } from '@/lib/geometry';

import {
  calculateMenuLayout,
  MENU_GAP,
  menuSafeArea,
  pinMenu,
  type MenuLayoutInput,
} from './menuGeometry';

const phone = { width: 412, height: 915 };
const insets = { top: 24, right: 0, bottom: 24, left: 0 };
/**
 * The keyboard shortens only the viewport. Without one the safe area runs from y 32 (24 + 8) to
 * 883 (915 − 24 − 8). With 300 of keyboard it ends at 607, since the viewport's edge at 615 is
 * then above the inset's at 891.
 */
const safeWith = (keyboard: number) =>
  menuSafeArea(phone, { x: 0, y: 0, width: 412, height: 915 - keyboard }, insets);
const safe = safeWith(0);

const menu = { width: 230, height: 264 };
const reactions = { width: 300, height: 48 };
const bubble = (y: number, height: number): Rect => ({ x: 60, y, width: 250, height });

const layOut = (input: Partial<MenuLayoutInput> & { anchor: Rect }) =>
  calculateMenuLayout({ safe, menu, platform: 'mobile', stacked: false, ...input });

/**
 * Strict comparisons, so rectangles that merely touch don't count as overlapping.
 */
const overlaps = (a: Rect, b: Rect) =>
  a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;

const inside = (inner: Rect, outer: Rect) =>
  inner.x >= outer.x &&
  inner.y >= outer.y &&
  inner.x + inner.width <= outer.x + outer.width &&
  inner.y + inner.height <= outer.y + outer.height;

const tablet = menuSafeArea(
  { width: 1280, height: 800 },
  { x: 0, y: 0, width: 1280, height: 800 },
  { top: 0, right: 0, bottom: 0, left: 0 },
);

/**
 * In the third case the bubble ends at 480 and leaves 395 below and 360 above, so the bar goes
 * above it and the menu below. In the fourth only 15 is left below, so bar and menu, 48 + 8 + 264
 * = 320 high together, both go above.
 */
const cases: [string, Partial<MenuLayoutInput> & { anchor: Rect }, string][] = [
  ['at the top', { anchor: bubble(60, 40) }, 'bottom-start'],
  ['at the top, with reactions', { anchor: bubble(60, 40), reactions }, 'bottom-start'],
  ['in the middle, with reactions', { anchor: bubble(400, 80), reactions }, 'bottom-start'],
  ['at the bottom, with reactions', { anchor: bubble(820, 40), reactions }, 'top-start'],
  ['one of the own', { anchor: bubble(820, 40), reactions, outgoing: true }, 'top-end'],
  ['above the keyboard', { anchor: bubble(540, 40), safe: safeWith(300) }, 'top-start'],
  [
    'on a tablet, in a bubble',
    {
      anchor: { x: 500, y: 300, width: 0, height: 0 },
      avoid: { x: 400, y: 250, width: 300, height: 400 },
      safe: tablet,
      reactions,
      platform: 'desktop',
      stacked: true,
    },
    'right-start',
  ],
  [
    'on a tablet, in an own bubble',
    {
      anchor: { x: 1100, y: 700, width: 0, height: 0 },
      avoid: { x: 950, y: 250, width: 300, height: 500 },
      safe: tablet,
      reactions,
      outgoing: true,
      platform: 'desktop',
      stacked: true,
    },
    'left-end',
  ],
];

it.each(cases)('keeps clear of what was pressed: %s', (_, input, placement) => {
  const layout = layOut(input);
  const pressed = input.avoid ?? input.anchor;
  const area = input.safe ?? safe;
  expect(layout.placement).toBe(placement);
  expect(inside(layout.menu, area)).toBe(true);
  expect(layout.menu.height).toBe(menu.height);
  expect(overlaps(layout.menu, pressed)).toBe(false);

  expect(!!layout.reactions).toBe(!!input.reactions);
  if (layout.reactions) {
    // The layout gives only the bar's corner, so its size is added from the input.
    const bar = { ...layout.reactions, ...reactions };
    expect(inside(bar, area)).toBe(true);
    expect(overlaps(bar, pressed)).toBe(false);
    expect(overlaps(bar, layout.menu)).toBe(false);
  }
});

it('covers what was pressed when there is no room beside it, and shrinks only to the safe area', () => {
  // From 30 to 880 it leaves less than nothing above and below, and 86 and 44 at the sides. The
  // menu is pushed up to y 619, over the bubble, and keeps its height.
  const tall = bubble(30, 850);
  expect(inside(layOut({ anchor: tall }).menu, safe)).toBe(true);
  // Bar, gap and menu would need 2056, but the safe area has 851. The bar keeps its 48 and the gap
  // its 8, so the menu alone shrinks, to 795.
  const long = layOut({ anchor: tall, reactions, menu: { width: 230, height: 2000 } });
  expect(long.menu.y + long.menu.height).toBe(safe.y + safe.height);
  expect(long.menu.y).toBe(safe.y + reactions.height + MENU_GAP);
  expect(long.maxHeight).toBe(long.menu.height);
});

it.each([
  ['bottom-start', { x: 100, y: 300 }],
  ['top-end', { x: 100, y: 400 }],
  ['left-start', { x: 130, y: 300 }],
] as const)(
  'a menu that takes over a place at %s keeps the edge at the anchor',
  (placement, at) => {
    // It spans x 100 to 340 and y 300 to 500. A menu above its anchor keeps the bottom edge, so y
    // is 500 − 100 = 400; one to the left keeps the right edge, so x is 340 − 210 = 130.
    const rect = { x: 100, y: 300, width: 240, height: 200 };
    expect(pinMenu({ rect, placement }, { width: 210, height: 100 }, safe).menu).toEqual({
      ...at,
      width: 210,
      height: 100,
    });
  },
);
