/*
 * Checks the geometry of the focus menu mostly through relations between the slots, not fixed
 * positions. layOut supplies a safe area, a 60-point bubble and a 400-point menu, and each test
 * overrides only the sizes it is about. The gap and the minimum menu height come from the same
 * constants that the layout uses.
 */
import type { Rect } from '@/lib/geometry';
import { MENU_GAP, MENU_MIN_HEIGHT } from '@/ui/sheet/menuGeometry';

import { focusLayout, type FocusLayoutInput } from './focusLayout';

const safe: Rect = { x: 8, y: 40, width: 396, height: 800 };
const reactions = { width: 300, height: 48 };

const layOut = (input: Partial<FocusLayoutInput>) =>
  focusLayout({
    safe,
    bubble: { width: 250, height: 60 },
    menu: { width: 230, height: 400 },
    ...input,
  });

const bottom = ({ y, height }: Rect) => y + height;

it.each<[string, Partial<FocusLayoutInput>]>([
  ['with reactions', { reactions }],
  ['without', {}],
  ['with a tall bubble', { reactions, bubble: { width: 300, height: 2000 } }],
  ['with a long menu', { reactions, menu: { width: 500, height: 2000 } }],
  ['with both', { bubble: { width: 300, height: 2000 }, menu: { width: 230, height: 2000 } }],
])('%s everything stands in the middle and within the safe area', (_, input) => {
  const { reactions: bar, bubble, menu, menuMaxHeight } = layOut(input);
  // Without reactions the bubble is the topmost slot, so the centring is measured from it.
  const first = bar ?? bubble;
  expect(!!bar).toBe(!!input.reactions);
  if (bar) expect(bubble.y).toBe(bottom(bar) + MENU_GAP);
  expect(menu.y).toBe(bottom(bubble) + MENU_GAP);
  expect(menuMaxHeight).toBe(menu.height);
  // Equal space above and below means the stack is centred.
  expect(first.y - safe.y).toBeCloseTo(bottom(safe) - bottom(menu));
  expect(first.y).toBeGreaterThanOrEqual(safe.y);
  for (const slot of [first, bubble, menu]) {
    expect(slot.x - safe.x).toBeCloseTo(safe.x + safe.width - slot.x - slot.width);
  }
});

// With no reactions the room is 800 less one gap. The 400-point menu fits whole and the bubble
// gets the rest, while a 2000-point menu is cut to that room less 120.
it('cuts a tall bubble before the menu, and leaves it 120 points beside a long one', () => {
  const tall = { width: 300, height: 2000 };
  expect(layOut({ bubble: tall }).menu.height).toBe(400);
  expect(layOut({ bubble: tall }).bubble.height).toBe(800 - MENU_GAP - 400);
  expect(layOut({ bubble: tall, menu: tall }).bubble.height).toBe(120);
});

it('in too little room begins at its top with a menu that can still be read', () => {
  // Reactions of 48 and two gaps leave no more than 102 of the 150 points, less than the bubble's
  // reserve, so the menu falls back to its minimum.
  const low = { ...safe, height: 150 };
  const { reactions: bar, menu } = layOut({ safe: low, reactions });
  expect(bar?.y).toBe(low.y);
  expect(menu.height).toBe(MENU_MIN_HEIGHT);
});
