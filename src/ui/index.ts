/** The controls that screens are built from. Theme, text sizes and wording have modules of their own. */
export {
  ActionTiles,
  BAND_BLUR,
  Badge,
  Divider,
  Expandable,
  FrostedButton,
  FrostedSurface,
  Icon,
  IconButton,
  Ionicon,
  SegmentedTabs,
} from './controls';
export type { ActionTileItem, IconName, IoniconName, SegmentedTab } from './controls';
export { Screen, useContentCap } from './layout/Screen';
export { useAboveSlotPad, useAboveSlotPadStyle, useBottomSlotPad } from './layout/slotPads';
export {
  ActionSheetProvider,
  useActionSheet,
  useActionSheetOpen,
  useKeyboardSafeSheet,
} from './sheet';
export type { ActionSheetButton, SheetAnchor, SheetReactions } from './sheet';
export { Text } from './text';
export type { TextVariant } from './text';
