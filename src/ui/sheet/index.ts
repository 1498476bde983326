export {
  ActionSheetProvider,
  useActionSheet,
  useActionSheetOpen,
  useDismissActionSheet,
  useDropQuestion,
  useKeyboardSafeSheet,
  withKeyboardDown,
} from './ActionSheetProvider';
export { useVisualViewport } from './useVisualViewport';
export type { ActionSheetButton, SheetAnchor, SheetReactions, ShowActionSheet } from './types';
