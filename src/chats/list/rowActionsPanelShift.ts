/** How far the actions stand to the right of their place, so that they come in with the row's edge. */
export function rowActionsPanelShift(translation: number, panelWidth: number) {
  'worklet';
  return panelWidth <= 0 ? 0 : Math.min(Math.max(panelWidth + translation, 0), panelWidth);
}
