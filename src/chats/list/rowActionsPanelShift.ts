import { clamp } from '@/lib/numbers';

/** How far the actions stand to the right of their place, so that they come in with the row's edge. */
export function rowActionsPanelShift(translation: number, panelWidth: number) {
  'worklet';
  return panelWidth <= 0 ? 0 : clamp(panelWidth + translation, 0, panelWidth);
}
