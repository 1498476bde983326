export {
  ActionSheetProvider,
  useActionSheet,
  useActionSheetOpen,
  useDismissActionSheet,
  useKeyboardSafeSheet,
  withKeyboardDown,
} from './ActionSheetProvider';
export { useVisualViewport } from './useVisualViewport';
export type {
  ActionSheetButton,
  SheetAnchor,
  SheetReaction,
  SheetReactions,
  ShowActionSheet,
} from './types';
