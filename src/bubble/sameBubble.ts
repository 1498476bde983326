import { isEqual } from '@/lib/isEqual';

import type { MessageBubbleProps } from './MessageBubble';

const SAME = [
  'message',
  'mine',
  'selfChat',
  'columnWidth',
  'senderName',
  'active',
  'isLastRow',
] as const satisfies (keyof MessageBubbleProps)[];

/** Handlers close over the message and call what never changes, so it only counts whether they are there. */
const PRESENT = [
  'onPressQuoted',
  'onLongPress',
  'onReact',
  'onOpenReactions',
  'getGrowBounds',
  'onPlayStart',
  'onPlayEnd',
] as const satisfies (keyof MessageBubbleProps)[];

/** Whether a bubble may stay as it is drawn. */
export const sameBubble = (previous: MessageBubbleProps, next: MessageBubbleProps) =>
  SAME.every((name) => previous[name] === next[name]) &&
  PRESENT.every((name) => !previous[name] === !next[name]) &&
  isEqual(previous.avatar, next.avatar) &&
  isEqual(previous.quoted, next.quoted);
