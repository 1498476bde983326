import type { View } from 'react-native';

import type { WheelTurn } from './wheelTurns';

export const onWheelTurn = (view: View | null, listener: (turn: WheelTurn) => void) => {
  const element = view as unknown as HTMLElement | null;
  const onWheel = (event: WheelEvent) => {
    const { clientX, clientY, deltaX, deltaY, ctrlKey } = event;
    // That enlarges the page.
    if (ctrlKey) return;
    // A browser would take a way to the side for a way back.
    event.preventDefault();
    const { left, top } = element!.getBoundingClientRect();
    const by = Math.abs(deltaX) > Math.abs(deltaY) ? deltaX : deltaY;
    listener({ x: clientX - left, y: clientY - top, by });
  };
  element?.addEventListener('wheel', onWheel, { passive: false });
  return () => element?.removeEventListener('wheel', onWheel);
};
