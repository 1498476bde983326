/*
 * Stacks up to three boxes in the safe area by sharing out its height: reactions keep theirs, the
 * menu is served next, and the bubble gets what is left. Widths are capped at the safe width, and
 * each box is centred across it.
 */
import type { Rect, Size } from '@/lib/geometry';
import { MENU_GAP, MENU_MIN_HEIGHT, menuWidthFor } from '@/ui/sheet/menuGeometry';

/** A long menu leaves the bubble at least this height. */
const BUBBLE_RESERVE = 120;

export interface FocusLayoutInput {
  safe: Rect;
  bubble: Size;
  menu: Size;
  reactions?: Size;
}

interface FocusLayout {
  reactions?: Rect;
  bubble: Rect;
  menu: Rect;
  menuMaxHeight: number;
}

/** Reactions, bubble and menu stand in the middle, one above the other. */
export function focusLayout({ safe, bubble, menu, reactions }: FocusLayoutInput): FocusLayout {
  const above = reactions ? reactions.height + MENU_GAP : 0;
  const room = safe.height - above - MENU_GAP;
  // The menu's minimum wins over the bubble's reserve when room is short, but a menu that wants
  // less than the minimum stays small.
  const menuHeight = Math.max(
    0,
    Math.min(menu.height, Math.max(MENU_MIN_HEIGHT, room - BUBBLE_RESERVE)),
  );
  const bubbleHeight = Math.min(bubble.height, Math.max(0, room - menuHeight));
  const total = above + bubbleHeight + MENU_GAP + menuHeight;
  // A stack taller than the area starts at its top and runs over below, so its beginning stays in
  // view.
  const top = safe.y + Math.max(0, (safe.height - total) / 2);

  const slot = (y: number, wanted: number, height: number): Rect => {
    const width = Math.min(wanted, safe.width);
    return { x: safe.x + (safe.width - width) / 2, y, width, height };
  };
  return {
    reactions: reactions && slot(top, reactions.width, reactions.height),
    bubble: slot(top + above, bubble.width, bubbleHeight),
    menu: slot(
      top + above + bubbleHeight + MENU_GAP,
      menuWidthFor(menu.width, safe.width),
      menuHeight,
    ),
    menuMaxHeight: menuHeight,
  };
}
