export { CallControlsRow } from './CallControlsRow';
export { RoundToggle } from './RoundToggle';
export {
  CONTROL_GAP,
  CONTROL_ROW_PADDING,
  CONTROL_SIZE,
  controlCapacity,
  controlInventory,
  resolveControlRow,
} from './row';
export type { ControlId, ControlSpec } from './row';
export {
  CONTROLS_AUTOHIDE_MS,
  CONTROLS_FADE_MS,
  CONTROLS_HIDE_SHIFT_PX,
  useControlsAutohide,
} from './useControlsAutohide';
export { usualControls } from './usualControls';
