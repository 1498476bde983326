export {
  ActionSheetProvider,
  useActionSheet,
  useActionSheetOpen,
  useDismissActionSheet,
  useDropQuestion,
  useKeyboardSafeSheet,
  withKeyboardDown,
} from './ActionSheetProvider';
export { AwaitedOverlay } from './AwaitedOverlay';
export { useVisualViewport } from './useVisualViewport';
export type { ActionSheetButton, SheetAnchor, SheetReactions, ShowActionSheet } from './types';
