/** Where floating menus go: the action sheet's anchored menus and the focus menu of messages. */
import type { Point, Rect, Size } from '@/lib/geometry';
import { clamp } from '@/lib/numbers';

interface Insets {
  top: number;
  right: number;
  bottom: number;
  left: number;
}

type Side = 'top' | 'right' | 'bottom' | 'left';

/** The side of the anchor that the menu is on, and which of their edges are in line. */
type Placement = `${Side}-${'start' | 'end'}`;

export interface MenuPlace {
  rect: Rect;
  placement: Placement;
}

export interface MenuLayout {
  placement: Placement;
  menu: Rect;
  /** The reaction bar's top-left corner. */
  reactions?: Point;
  maxHeight: number;
  /** Fractions of the menu box. */
  transformOrigin: Point;
}

export const MENU_MIN_WIDTH = 208;
export const MENU_MAX_WIDTH = 296;
export const MENU_GAP = 8;
/** Three rows: enough to see that there is a list. */
export const MENU_MIN_HEIGHT = 132;
const EDGE = 8;

const right = (rect: Rect) => rect.x + rect.width;
const bottom = (rect: Rect) => rect.y + rect.height;

export function menuSafeArea(window: Size, viewport: Rect, insets: Insets): Rect {
  const x = Math.max(viewport.x, insets.left) + EDGE;
  const y = Math.max(viewport.y, insets.top) + EDGE;
  return {
    x,
    y,
    width: Math.max(0, Math.min(right(viewport), window.width - insets.right) - EDGE - x),
    height: Math.max(0, Math.min(bottom(viewport), window.height - insets.bottom) - EDGE - y),
  };
}

export const menuWidthFor = (measured: number, safeWidth: number) =>
  Math.min(clamp(Math.ceil(measured), MENU_MIN_WIDTH, MENU_MAX_WIDTH), safeWidth);

function clampRect(rect: Rect, safe: Rect): Rect {
  const width = Math.min(rect.width, safe.width);
  const height = Math.min(rect.height, safe.height);
  return {
    x: clamp(rect.x, safe.x, right(safe) - width),
    y: clamp(rect.y, safe.y, bottom(safe) - height),
    width,
    height,
  };
}

export interface MenuLayoutInput {
  anchor: Rect;
  avoid?: Rect;
  safe: Rect;
  menu: Size;
  reactions?: Size;
  outgoing?: boolean;
  platform: 'mobile' | 'desktop';
  /** The bar always sits on the menu; otherwise the two may hold the anchor between them. */
  stacked: boolean;
}

export function calculateMenuLayout(input: MenuLayoutInput): MenuLayout {
  const { anchor, safe, reactions: bar, outgoing = false, platform, stacked } = input;
  const target = input.avoid ?? anchor;
  const menu = { width: menuWidthFor(input.menu.width, safe.width), height: input.menu.height };
  const room: Record<Side, number> = {
    top: target.y - MENU_GAP - safe.y,
    right: right(safe) - right(target) - MENU_GAP,
    bottom: bottom(safe) - bottom(target) - MENU_GAP,
    left: target.x - MENU_GAP - safe.x,
  };

  const between = !!bar && !stacked && room.top >= bar.height && room.bottom >= menu.height;
  const above = bar && !between ? bar.height + MENU_GAP : 0;
  const block = {
    width: above && bar ? Math.max(menu.width, bar.width) : menu.width,
    height: above + menu.height,
  };

  const beside: Side[] = outgoing ? ['left', 'right'] : ['right', 'left'];
  const sides: Side[] =
    platform === 'desktop' && input.avoid
      ? [...beside, 'bottom', 'top']
      : ['bottom', 'top', ...beside];
  const fits = (side: Side) =>
    room[side] >= (side === 'top' || side === 'bottom' ? block.height : block.width);
  // Without room on any side the menu covers part of the target rather than of itself.
  const side = sides.find(fits) ?? (room.bottom >= room.top ? 'bottom' : 'top');

  const alignX = (width: number) => (outgoing ? right(target) - width : target.x);
  const corner = {
    top: { x: alignX(block.width), y: target.y - MENU_GAP - block.height },
    right: { x: right(target) + MENU_GAP, y: anchor.y },
    bottom: { x: alignX(block.width), y: bottom(target) + MENU_GAP },
    left: { x: target.x - MENU_GAP - block.width, y: anchor.y },
  }[side];
  const box = clampRect({ ...corner, ...block }, safe);
  // The narrower of bar and menu keeps to the edge that faces the target.
  const toRight = side === 'left' || (side !== 'right' && outgoing);
  const inBox = (width: number) => (toRight ? right(box) - width : box.x);

  const rect = {
    x: inBox(menu.width),
    y: box.y + above,
    width: menu.width,
    height: Math.max(0, box.height - above),
  };
  let reactions: Point | undefined;
  if (bar && between) {
    const { x, y } = clampRect(
      { x: alignX(bar.width), y: target.y - MENU_GAP - bar.height, ...bar },
      safe,
    );
    reactions = { x, y };
  } else if (bar) {
    reactions = { x: inBox(Math.min(bar.width, box.width)), y: box.y };
  }

  return {
    placement: `${side}-${outgoing ? 'end' : 'start'}`,
    menu: rect,
    reactions,
    maxHeight: rect.height,
    transformOrigin: originIn(rect, anchor),
  };
}

/** A menu grows out of the place that was pressed. */
const originIn = (menu: Rect, anchor: Rect): Point => ({
  x: fraction(anchor.x + anchor.width / 2 - menu.x, menu.width),
  y: fraction(anchor.y + anchor.height / 2 - menu.y, menu.height),
});

const fraction = (part: number, whole: number) => (whole > 0 ? clamp(part / whole, 0, 1) : 0);

/** The layout of a menu that takes over the place of another: the edges at the anchor stay. */
export function pinMenu({ rect, placement }: MenuPlace, size: Size, safe: Rect): MenuLayout {
  const side = placement.split('-')[0];
  const menu = clampRect(
    {
      x: side === 'left' ? right(rect) - size.width : rect.x,
      y: side === 'top' ? bottom(rect) - size.height : rect.y,
      ...size,
    },
    safe,
  );
  return { placement, menu, maxHeight: menu.height, transformOrigin: { x: 0, y: 0 } };
}
