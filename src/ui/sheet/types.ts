import type { Rect } from '@/lib/geometry';

import type { MenuPlace } from './menuGeometry';
import type { IconName } from '../controls/Icon';

export interface ActionSheetButton {
  text: string;
  style?: 'cancel' | 'destructive';
  /** A button with an icon is a menu row. */
  icon?: IconName;
  /** A second line; a button that has one, and no icon, is a card. */
  description?: string;
  onPress?: () => void;
}

/** Where a menu opens, in window coordinates. */
export interface SheetAnchor {
  x: number;
  y: number;
  width?: number;
  height?: number;
  /** One of the user's own messages: the menu keeps to its right edge. */
  outgoing?: boolean;
  /** What the menu keeps clear of. */
  avoid?: Rect;
}

interface SheetReaction {
  key: string;
  emoji: string;
  label: string;
}

export interface SheetReactions {
  items: readonly SheetReaction[];
  /** Keys that the user has already set. */
  active?: readonly string[];
  limitReached?: boolean;
  onReact: (key: string) => void;
}

export interface SheetRequest {
  title?: string;
  message?: string;
  buttons: readonly ActionSheetButton[];
  anchor?: SheetAnchor;
  reactions?: SheetReactions;
  onDismiss?: () => void;
  /** The menu whose place this one takes over. */
  pinAt?: MenuPlace;
}

export type ShowActionSheet = (
  title?: string,
  message?: string,
  buttons?: readonly ActionSheetButton[],
  anchor?: SheetAnchor,
  reactions?: SheetReactions,
  onDismiss?: () => void,
) => void;
