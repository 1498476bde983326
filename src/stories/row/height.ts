import type { CSSTransitionProperties } from 'react-native-reanimated';

/** Also for the largest text. */
export const ROW_HEIGHT = 114;
export const ROW_MOVE_MS = 180;

/** The row and the room that it leaves in the list change in step, or the chats would jump. */
export const rowMoves = {
  transitionProperty: ['height', 'opacity'],
  transitionDuration: ROW_MOVE_MS,
  transitionTimingFunction: 'linear',
} satisfies CSSTransitionProperties;
