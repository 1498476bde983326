import type { View } from 'react-native';

import type { Rect } from '@/lib/geometry';
import type { ReactionKey } from '@/messages/reactions/available';
import type { Message } from '@/messages/types';

// A screen gives its rows one object of each kind, which stays the same for the screen's life: rows are drawn
// again only when something given to them changes.

/** What a row asks of its screen. */
export interface RowActions {
  openFocusMenu: (message: Message, bubble: Rect, link?: string) => void;
  /** For a bubble that can't be measured. */
  onLongPressMessage: (message: Message, link?: string) => void;
  onReact: (message: Message, reaction: ReactionKey) => void;
  onOpenReactions: (message: Message, reaction: ReactionKey) => void;
  onLike: (message: Message) => void;
  onToggleSelect: (messageId: number) => void;
  onStartReply: (message: Message) => void;
  onJumpToQuoted: (messageId: number) => void;
}

/** The bubbles that are drawn, by message id. */
export interface BubbleViews {
  /** To measure them. */
  bubbleNodes: Map<number, View>;
  /** To take their pictures. */
  bubbleSnapNodes: Map<number, View>;
}

/** What the message list does for the rest of the screen. */
export interface MessageListHandle {
  /** Scrolls the message into the middle. False when it isn't loaded. */
  jumpTo: (messageId: number, isAnimated?: boolean) => boolean;
  scrollToNewest: () => void;
  /** Call it when a delete is confirmed: one chosen near the newest message ends there. */
  rememberOffset: () => void;
  /** For a delete that the server refused. */
  forgetOffset: () => void;
}

/** A playing video note grows in its place. */
export interface PlayingNote {
  isLastRow: boolean;
  /** It has grown already, and the window has changed since. */
  isGrown: boolean;
  /** Nobody is taken back to it who reads elsewhere. */
  isSeen: boolean;
}

export interface GrowthHandlers {
  /** Scrolls to where the whole circle fits, while `grow` lets it get as wide as it is told. */
  onPlayStart: (
    circle: View,
    note: PlayingNote,
    grow: (size: number, isSmooth: boolean) => void,
  ) => void;
  /** Before it shrinks to this size. */
  onPlayEnd: (circle: View, size: number, shrink: (isSmooth: boolean) => void) => void;
}
